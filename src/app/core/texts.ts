import { inject, Injectable, Pipe, PipeTransform } from '@angular/core';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import type english from '../../assets/i18n/en.json';

/** These have no entry in the translation files and show as written. */
type ShownAsWritten =
  | 'QR Code Scan'
  | 'Scan QR Code To Login'
  | 'CRM'
  | '[Status Not Found]'
  | 'No Activity'
  | 'customer'
  | 'Delete'
  | 'Billed'
  | 'Not Billed'
  | 'Call Logs'
  | 'Call Details'
  | 'Transcripts'
  | 'to';

/** A text of the translation files: a screen that asks for one that isn't there doesn't compile. */
export type TextKey = keyof typeof english | ShownAsWritten;

@Pipe({ name: 'text', pure: false })
export class TextPipe extends TranslatePipe implements PipeTransform {
  override transform(key: TextKey, values?: object): string {
    return super.transform(key, values);
  }
}

/** Texts for what is built in code: alerts, toasts, sheets. */
@Injectable({ providedIn: 'root' })
export class Texts {
  private readonly translate = inject(TranslateService);

  of(key: TextKey, values?: Record<string, unknown>): string {
    return this.translate.instant(key, values) as string;
  }
}
