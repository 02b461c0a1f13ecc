import { HttpClient } from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import type { Refusal } from '../../core/common-api.service';
import type { Id } from '../../core/values';
import { Files } from '../../phone/files';
import { answerTo } from '../api/answers';
import { isRefusal } from '../api/record-api.service';
import { Requests } from '../api/requests';

/** Where the server keeps the files of a kind of record. */
export type DownloadFolder =
  | 'sales_attachment'
  | 'contract_attachment'
  | 'taskattachment'
  | 'project_attachment'
  | 'ticket'
  | 'lead_attachment'
  | 'expense';

interface NamedFile {
  file_name: string;
  filetype?: string | null;
}

@Injectable({ providedIn: 'root' })
export class DownloadApiService {
  private readonly http = inject(HttpClient);
  private readonly requests = inject(Requests);
  private readonly files = inject(Files);

  get(folder_indicator: DownloadFolder, attachmentid: Id): Observable<Blob> {
    const key = encodeURIComponent(attachmentid);
    const address = `/vandrix/v1/download/file/${folder_indicator}/${key}`;
    return this.requests.ask(this.http.get(address, { responseType: 'blob' }));
  }

  /** Nothing when the file can't be had; the user has been told by then. */
  async bytesOf(folder: DownloadFolder, key: Id): Promise<Blob | undefined> {
    const bytes = await answerTo(this.get(folder, key));
    const refusal = bytes && (await refusalIn(bytes));
    return refusal ? void this.requests.tell(refusal) : bytes;
  }

  /** Downloads a file and shows it with the phone's app for its type, or with one that the user chooses. */
  async open(
    folder: DownloadFolder,
    key: Id,
    { file_name, filetype }: NamedFile,
    offersApps = false,
  ): Promise<void> {
    const bytes = await this.bytesOf(folder, key);
    if (!bytes) return;
    const opening = { contentType: filetype || undefined, offersApps };
    await this.files.saveAndOpen(bytes, file_name, opening).catch((error) => {
      console.error(`Could not open ${file_name}`, error);
      this.requests.tell({});
    });
  }
}

/** A refusal arrives in place of the file, and would be saved under its name. */
async function refusalIn(bytes: Blob): Promise<Refusal | undefined> {
  if (!bytes.type.includes('json')) return undefined;
  try {
    const answer: unknown = JSON.parse(await bytes.text());
    return isRefusal(answer) ? answer : undefined;
  } catch {
    return undefined;
  }
}
