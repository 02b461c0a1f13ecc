/*
 * Sends Enter to a focused input and looks where the focus is afterwards. `endField` gives it up
 * for text and numbers, but not for files, colours or unfinished words.
 */
import { endField } from './end-field';

it.each<[string, KeyboardEventInit, string]>([
  ['ends a text', {}, 'BODY'],
  ['ends a number', {}, 'BODY'],
  ['opens a file', {}, 'INPUT'],
  ['opens a color', {}, 'INPUT'],
  ['ends only a word of a text', { isComposing: true }, 'INPUT'],
  ['ends only a word on an iPhone, in a text', { keyCode: 229 }, 'INPUT'],
])('"Go" %s', (does, how, focused) => {
  const field = document.createElement('input');
  // The title's last word is the input's type: "ends a number" gives "number".
  field.type = does.split(' ').at(-1)!;
  document.body.append(field);
  field.focus();
  // Unless it is cancelable, `defaultPrevented` would stay false.
  const event = new KeyboardEvent('keydown', { key: 'Enter', cancelable: true, ...how });
  field.addEventListener('keydown', endField);
  field.dispatchEvent(event);
  expect(document.activeElement?.tagName).toBe(focused);
  expect(event.defaultPrevented).toBe(focused === 'BODY');
  field.remove();
});
