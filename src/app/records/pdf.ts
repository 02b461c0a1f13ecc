import { inject, Injectable, signal } from '@angular/core';
import type { Observable } from 'rxjs';
import type { Answer } from '../core/values';
import { Files } from '../phone/files';
import { answerTo } from './answers';
import { Menus } from './menus';
import { isAccepted, Requests } from './requests';

/** A record as the server prints it: base64 text. */
export interface PdfAnswer extends Answer {
  pdf?: string;
}

/** The printed form of a record, kept among the phone's documents and opened there. */
@Injectable({ providedIn: 'root' })
export class Pdf {
  private readonly menus = inject(Menus);
  private readonly requests = inject(Requests);
  private readonly files = inject(Files);
  /** One at a time: a second tap while a file is on its way asks for no other. */
  readonly isOpening = signal(false);

  /** The phone shows what it has saved, so both entries lead to the same file. */
  offer(request: Observable<PdfAnswer>, name: string): void {
    const choose = () => this.open(request, name);
    void this.menus.open([
      { label: 'view_pdf', choose },
      { label: 'download_pdf', choose },
    ]);
  }

  async open(request: Observable<PdfAnswer>, name: string): Promise<void> {
    if (this.isOpening()) return;
    this.isOpening.set(true);
    await this.fetch(request, name);
    this.isOpening.set(false);
  }

  private async fetch(request: Observable<PdfAnswer>, name: string): Promise<void> {
    const answer = await answerTo(request);
    if (answer === undefined) return;
    const { pdf, message } = answer ?? {};
    if (!isAccepted(answer) || !pdf) return this.requests.tell({ message });
    try {
      const bytes = Uint8Array.from(atob(pdf), (letter) => letter.charCodeAt(0));
      await this.files.saveAndOpen(new Blob([bytes], { type: 'application/pdf' }), name);
    } catch (error) {
      console.error(`Could not open ${name}`, error);
      this.requests.tell({});
    }
  }
}
