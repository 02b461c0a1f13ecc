/** The assistant's light markup as HTML: line breaks, **bold** and ### headings. */
export const formatInvoiceSummary = (text: string): string =>
  text
    .replaceAll('\n', '<br>')
    .replace(/\*\*(.*?)\*\*/g, '<strong>$1</strong>')
    .replace(/### (.*?)<br>/g, '<h3>$1</h3>');
