import { Pipe, type PipeTransform } from '@angular/core';
import type { Written } from './values';

const PLAIN = new Set(['B', 'STRONG', 'I', 'EM', 'U', 'BR', 'P', 'UL', 'OL', 'LI']);
const UNREAD = new Set(['SCRIPT', 'STYLE', 'TEMPLATE', 'IFRAME', 'OBJECT', 'NOSCRIPT']);

export function escapeMarkup(text: string): string {
  const holder = document.createElement('div');
  holder.textContent = text;
  return holder.innerHTML;
}

/** What a server has made ready for a web page, as plain text: "&amp;" stands for "&". Tags stay as they are. */
export function readReferences(text: string): string {
  const page = new DOMParser().parseFromString(`<textarea>${text}`, 'text/html');
  return page.querySelector('textarea')?.textContent ?? text;
}

/** Comments and the like, whole tags with whatever is quoted in them, and any other "<". */
const TAGS = new RegExp(
  [
    /<!--[^]*?-->/,
    /<(?:!doctype|!\[|\?xml)[^<>]*>/,
    /<\/?([a-z]\w*(?:[:-]\w+)*)(?=\s|\/?\s*>)(?:[^<>=]|=\s*"[^"]*"|=\s*'[^']*'|=(?!\s*["']))*>/,
    /</,
  ]
    .map(({ source }) => source)
    .join('|'),
  'gi',
);

/** Elements that often have no end. */
const OPEN = /^([bh]r|wbr|p|li|d[dt]|t[dhr])$/i;

/** "<customer>" is none, and "<time>" without an end is a word, too. */
function isElement(name: string, tag: string, markup: string): boolean {
  // Office programs have elements of their own, such as "<o:p>", and so have other pages.
  const isKnown =
    /[:-]/.test(name) || !(document.createElement(name) instanceof HTMLUnknownElement);
  const isMeant = /=|\/>$/.test(tag) || OPEN.test(name);
  return isKnown && (isMeant || new RegExp(`</${name}\\b`, 'i').test(markup));
}

/** Markup that shows every word: people write in angle brackets, too, which a browser takes for tags. */
export function keepWords(written: Written): string {
  const markup = String(written ?? '');
  return markup.replace(TAGS, (tag, name?: string) => {
    const isMarkup = name ? isElement(name, tag, markup) : tag !== '<';
    return isMarkup ? tag : tag.replaceAll('<', '&lt;');
  });
}

/** Meant for the page that a text was written for. Here they would take over looks, focus or loudspeaker. */
const FOREIGN = ['accesskey', 'autoplay', 'bgcolor', 'class', 'color', 'tabindex'];

/**
 * What people wrote, customers among them, as markup. Links open beside the app, whose place they would take. What
 * names no host, such as "#top", leads nowhere but out of the screen.
 */
@Pipe({ name: 'written' })
export class WrittenPipe implements PipeTransform {
  transform(markup: Written): string {
    const text = keepWords(markup);
    if (!text.includes('<')) return text;
    // Nothing in a template loads or runs.
    const holder = document.createElement('template');
    holder.innerHTML = text;
    for (const element of holder.content.querySelectorAll('*')) {
      for (const name of FOREIGN) element.removeAttribute(name);
      const address = element.getAttribute('href')?.trim() ?? '';
      if (!/^([a-z][a-z\d+.-]*:|\/\/)/i.test(address)) element.removeAttribute('href');
      else if (/^(https?:|\/\/)/i.test(address)) {
        element.setAttribute('href', address);
        element.setAttribute('target', '_blank');
        element.setAttribute('rel', 'noopener');
      }
    }
    return holder.innerHTML;
  }
}

/** Leaves bold, lists and line breaks of somebody else's markup, without attributes; the rest is text. */
export function plainFormatting(markup: string): DocumentFragment {
  const copy = (from: Node, to: Node): void => {
    for (const node of from.childNodes) {
      if (node.nodeType === Node.TEXT_NODE) to.appendChild(new Text(node.textContent ?? ''));
      if (!(node instanceof Element) || UNREAD.has(node.tagName)) continue;
      const isPlain = PLAIN.has(node.tagName);
      copy(node, isPlain ? to.appendChild(document.createElement(node.tagName)) : to);
    }
  };
  const fragment = document.createDocumentFragment();
  copy(new DOMParser().parseFromString(markup, 'text/html').body, fragment);
  return fragment;
}

/**
 * What was copied from another page, without what would run where the text is read: the CRM shows it to colleagues
 * and customers.
 */
export function withoutScripts(markup: string): string {
  const holder = document.createElement('template');
  holder.innerHTML = markup;
  for (const element of holder.content.querySelectorAll('*')) {
    if (element.matches('script, template')) element.remove();
    for (const { name, value } of [...element.attributes]) {
      // Browsers overlook what doesn't show in an address.
      const isScript = /^(javascript|vbscript):/i.test(value.replace(/[^!-~]/g, ''));
      if (isScript || /^(on|srcdoc$)/i.test(name)) element.removeAttribute(name);
    }
  }
  return holder.innerHTML;
}
