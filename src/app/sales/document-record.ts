import { inject } from '@angular/core';
import type { Observable } from 'rxjs';
import { sendAppEvent } from '../core/events';
import type { Id } from '../core/values';
import { attachFile } from '../records/attachments/attach-file';
import {
  type Attachment,
  AttachFileApiService,
  type FileCalls,
  type SalesDocument,
} from '../records/attachments/attach-file-api.service';
import { followedBy } from '../records/attachments/followed';
import { CustomerPage } from '../records/view/customer-page';
import type { Kind } from '../records/kind';
import type { OpenedRecord } from '../records/view/opened-record';
import { Overlays } from '../records/overlays';
import { Pdf, type PdfAnswer, type PdfEntry } from '../records/view/pdf';
import type { PlateButton } from '../records/view/plate';
import type { ApiResult } from '../records/api/record-api.service';
import { Requests } from '../records/api/requests';
import type { Screens } from '../records/screens';

/** The calls that the services of all sales documents have. */
export interface DocumentCalls {
  getPDF(id: Id): Observable<PdfAnswer>;
  copy?(id: Id): Observable<ApiResult>;
}

interface Shown {
  hash?: string;
  attachments?: readonly Attachment[];
}

/** What can be done with any sales document on its screen. */
export class DocumentRecord<T extends Shown> {
  private readonly overlays = inject(Overlays);
  private readonly pdf = inject(Pdf);
  private readonly page = inject(CustomerPage);
  private readonly requests = inject(Requests);
  readonly fileCalls: FileCalls;

  constructor(
    private readonly kind: Kind<T> & { name: SalesDocument },
    private readonly api: DocumentCalls,
    private readonly opened: OpenedRecord<T>,
    private readonly screens: Screens<T>,
    /** The entry that offers a choice of apps for the PDF, if not the usual one. */
    private readonly offeringApps?: PdfEntry,
  ) {
    this.fileCalls = followedBy(opened, inject(AttachFileApiService).filesOf(kind.name, opened.id));
  }

  pdfButton(width?: number): PlateButton {
    const icon = '/assets/icon/pdf.svg';
    const isBusy = this.pdf.isOpening();
    return { text: 'PDF', icon, isBusy, opensMenu: true, width, choose: () => this.openPdf() };
  }

  openPdf(): void {
    const id = this.opened.id();
    this.pdf.offer(this.api.getPDF(id), `${this.kind.name}_${id}.pdf`, this.offeringApps);
  }

  /** The key to that page may be missing in a row, and in a record that could not be read at first. */
  async showAsCustomer(): Promise<void> {
    if (!this.opened.record()?.hash && !(await this.opened.load())) return;
    const hash = this.opened.record()?.hash;
    if (hash) await this.page.open(this.kind.name, this.opened.id(), hash);
    else this.requests.tell({});
  }

  async attachFiles(): Promise<void> {
    if (await attachFile(this.overlays, this.fileCalls.upload!)) await this.opened.showSaved();
  }

  /** The copy opens in its editor. */
  async copy(): Promise<void> {
    await this.opened.act(this.api.copy!(this.opened.id()), true, ({ insert_id }) => {
      sendAppEvent(`admin:${this.kind.name}_created`);
      return this.screens.giveWayToEditor(insert_id!);
    });
  }
}
