/*
 * Checks which picture getMimeIcon picks, also where several patterns fit or none does.
 */
import { CommonHelper } from './common-helper';

// The spreadsheet type contains both "sheet" and "document" and gives excel, whose row comes
// before word's. "x-gzip" misses the anchored gzip pattern and stays a file.
it.each([
  ['application/pdf', 'pdf'],
  ['application/x-7z-compressed', 'zip'],
  ['application/x-tar', 'zip'],
  ['application/x-gzip', 'file'],
  ['application/vnd.openxmlformats-officedocument.spreadsheetml.sheet', 'excel'],
  ['application/vnd.openxmlformats-officedocument.presentationml.presentation', 'powerpoint'],
  ['application/vnd.openxmlformats-officedocument.wordprocessingml.document', 'word'],
  ['application/rtf', 'word'],
  ['image/png', 'image'],
  ['IMAGE/PNG', 'file'],
  ['text/csv', 'file'],
  [undefined, 'file'],
])('draws %s as %s', (type, picture) => {
  expect(new CommonHelper().getMimeIcon(type)).toBe(`/assets/icon/mime/${picture}.png`);
});
