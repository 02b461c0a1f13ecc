import { inject, Injectable } from '@angular/core';
import { firstValueFrom, type Observable } from 'rxjs';
import { Texts } from '../core/texts';
import { Files } from '../phone/files';
import { Menus } from '../records/menus';

/** A document as the server prints it: base64 text. */
export interface PdfAnswer {
  status?: boolean;
  pdf?: string;
}

/** The printed form of any sales document, kept among the phone's documents and opened there. */
@Injectable({ providedIn: 'root' })
export class DocumentPdf {
  private readonly menus = inject(Menus);
  private readonly texts = inject(Texts);
  private readonly files = inject(Files);

  /** The phone shows what it has saved, so both entries lead to the same file. */
  offer(request: Observable<PdfAnswer>, name: string): void {
    const choose = () => this.open(request, name);
    void this.menus.open([
      { text: this.texts.of('view_pdf'), choose },
      { text: this.texts.of('download_pdf'), choose },
    ]);
  }

  private async open(request: Observable<PdfAnswer>, name: string): Promise<void> {
    const answer = await firstValueFrom(request).catch(() => undefined);
    if (!answer?.status || !answer.pdf) return;
    try {
      const bytes = Uint8Array.from(atob(answer.pdf), (letter) => letter.charCodeAt(0));
      await this.files.saveAndOpen(new Blob([bytes], { type: 'application/pdf' }), name);
    } catch (error) {
      console.error(`Could not open ${name}`, error);
    }
  }
}
