import { Injectable } from '@angular/core';

/** The first row that fits decides: spreadsheets and presentations have "document" in their names, too. */
const APPLICATION_PICTURES: [RegExp, string][] = [
  [/^pdf$/, 'pdf'],
  [/^(zip|gzip)$|tar|compressed/, 'zip'],
  [/powerpoint|presentation/, 'powerpoint'],
  [/excel|sheet/, 'excel'],
  [/^(msword|rtf)$|document/, 'word'],
];

@Injectable({ providedIn: 'root' })
export class CommonHelper {
  getMimeIcon(mime?: string | null): string {
    const [type = '', subtype = ''] = (mime ?? '').split('/');
    let picture = 'file';
    if (['image', 'audio', 'video'].includes(type)) picture = type;
    if (type === 'application') {
      picture = APPLICATION_PICTURES.find(([test]) => test.test(subtype))?.[1] ?? 'file';
    }
    return `/assets/icon/mime/${picture}.png`;
  }
}
