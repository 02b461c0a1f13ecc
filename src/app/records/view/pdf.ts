import { inject, Injectable, signal } from '@angular/core';
import type { Observable } from 'rxjs';
import type { Answer } from '../../core/values';
import { Files } from '../../phone/files';
import { answerTo } from '../api/answers';
import { Menus } from '../menus';
import { isAccepted, Requests } from '../api/requests';

/** A record as the server prints it: base64 text. */
export interface PdfAnswer extends Answer {
  pdf?: string;
}

const ENTRIES = ['view_pdf', 'download_pdf'] as const;
export type PdfEntry = (typeof ENTRIES)[number];

/** The printed form of a record, kept among the phone's documents and opened there. */
@Injectable({ providedIn: 'root' })
export class Pdf {
  private readonly menus = inject(Menus);
  private readonly requests = inject(Requests);
  private readonly files = inject(Files);
  /** One at a time: a second tap while a file is on its way asks for no other. */
  readonly isOpening = signal(false);

  /** Both entries save the same file. One of them offers a choice of apps for it, the other opens the usual one. */
  offer(request: Observable<PdfAnswer>, name: string, offering: PdfEntry = 'view_pdf'): void {
    void this.menus.open(
      ENTRIES.map((label) => ({
        label,
        choose: () => this.open(request, name, label === offering),
      })),
    );
  }

  async open(request: Observable<PdfAnswer>, name: string, offersApps = false): Promise<void> {
    if (this.isOpening()) return;
    this.isOpening.set(true);
    await this.fetch(request, name, offersApps);
    this.isOpening.set(false);
  }

  private async fetch(
    request: Observable<PdfAnswer>,
    name: string,
    offersApps: boolean,
  ): Promise<void> {
    const answer = await answerTo(request);
    if (answer === undefined) return;
    const { pdf, message } = answer ?? {};
    if (!isAccepted(answer) || !pdf) return this.requests.tell({ message });
    try {
      const bytes = Uint8Array.from(atob(pdf), (letter) => letter.charCodeAt(0));
      const file = new Blob([bytes], { type: 'application/pdf' });
      await this.files.saveAndOpen(file, name, { contentType: file.type, offersApps });
    } catch (error) {
      console.error(`Could not open ${name}`, error);
      this.requests.tell({});
    }
  }
}
