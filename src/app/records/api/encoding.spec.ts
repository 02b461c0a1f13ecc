import { toLineBreaks } from './encoding';

it.each([
  ['Oak &amp; Sons<br />\r\n7 Wharf Lane', 'Oak & Sons\n7 Wharf Lane'],
  // What would become markup stays as it is, and so does what stands among some.
  ['a &lt; b<br>c', 'a &lt; b\nc'],
  ['<b>Oak &amp; Sons</b><br />7 Wharf Lane', '<b>Oak &amp; Sons</b>\n7 Wharf Lane'],
  // Without line breaks, it was read as it arrived.
  ['&amp; is written &amp;amp;', '&amp; is written &amp;amp;'],
  [null, ''],
])('shows %j in a text area as %j', (stored, shown) => {
  expect(toLineBreaks(stored)).toBe(shown);
});
