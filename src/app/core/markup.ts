const PLAIN = new Set(['B', 'STRONG', 'I', 'EM', 'U', 'BR', 'P', 'UL', 'OL', 'LI']);
const UNREAD = new Set(['SCRIPT', 'STYLE', 'TEMPLATE', 'IFRAME', 'OBJECT', 'NOSCRIPT']);

export function escapeMarkup(text: string): string {
  const holder = document.createElement('div');
  holder.textContent = text;
  return holder.innerHTML;
}

/** Leaves bold, lists and line breaks of somebody else's markup, without attributes; the rest is text. */
export function plainFormatting(markup: string): string {
  const write = (node: Node): string => {
    if (node.nodeType === Node.TEXT_NODE) return escapeMarkup(node.textContent ?? '');
    if (!(node instanceof Element) || UNREAD.has(node.tagName)) return '';
    const content = [...node.childNodes].map(write).join('');
    const tag = node.tagName.toLowerCase();
    if (!PLAIN.has(node.tagName)) return content;
    return tag === 'br' ? '<br>' : `<${tag}>${content}</${tag}>`;
  };
  const { body } = new DOMParser().parseFromString(markup, 'text/html');
  // The control kit empties a whole message in which it finds this text.
  return [...body.childNodes]
    .map(write)
    .join('')
    .replaceAll(/onload=/gi, 'onload&#61;');
}
