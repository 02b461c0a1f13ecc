/*
 * Pins down the order of the replacements: line breaks become <br> first, so bold can span lines
 * and a heading needs a line end to count.
 */
import { formatInvoiceSummary } from './message-markup';

it.each([
  ['one\ntwo', 'one<br>two'],
  ['**a\nb** and **c**', '<strong>a<br>b</strong> and <strong>c</strong>'],
  ['a ** b', 'a ** b'],
  ['### Open\nnone', '<h3>Open</h3>none'],
  ['#### Open\n', '#<h3>Open</h3>'],
  ['### Last line', '### Last line'],
  ['### **Due**\n- 5', '<h3><strong>Due</strong></h3>- 5'],
])('formats %j', (text, html) => {
  expect(formatInvoiceSummary(text)).toBe(html);
});
