import { HttpClient } from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import type { Answer, Id } from '../../core/values';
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

/** What the server says in place of a file shows in so many bytes. The file itself may be huge. */
const BEGINNING = 10_000;

@Injectable({ providedIn: 'root' })
export class DownloadApiService {
  private readonly http = inject(HttpClient);
  private readonly requests = inject(Requests);
  private readonly files = inject(Files);
  /** A second tap while a file is on its way asks for no other. */
  private readonly underWay = new Set<string>();

  get(folder_indicator: DownloadFolder, attachmentid: Id): Observable<Blob> {
    const key = encodeURIComponent(attachmentid);
    const address = `/vandrix/v1/download/file/${folder_indicator}/${key}`;
    return this.requests.ask(this.http.get(address, { responseType: 'blob' }));
  }

  /** Nothing when the file can't be had; the user has been told by then. */
  async bytesOf(folder: DownloadFolder, key: Id, file: NamedFile): Promise<Blob | undefined> {
    const bytes = await answerTo(this.get(folder, key));
    const refusal = bytes && (await refusalIn(bytes, file));
    return refusal ? void this.requests.tell(refusal) : bytes;
  }

  /** Downloads a file and shows it with the phone's app for its type, or with one that the user chooses. */
  async open(folder: DownloadFolder, key: Id, file: NamedFile, offersApps = false): Promise<void> {
    const place = `${folder}/${key}`;
    if (this.underWay.has(place)) return;
    this.underWay.add(place);
    const { file_name, filetype } = file;
    const opening = { contentType: filetype || undefined, offersApps };
    await this.bytesOf(folder, key, file)
      .then((bytes) => bytes && this.files.saveAndOpen(bytes, file_name, opening))
      .catch((error) => {
        console.error(`Could not open ${file_name}`, error);
        this.requests.tell({});
      });
    this.underWay.delete(place);
  }
}

/**
 * A refusal, a web page or nothing at all arrives in place of the file, and would be saved under its name. PHP calls
 * everything a web page that nobody has called something else, so what it contains decides.
 */
async function refusalIn(
  bytes: Blob,
  { file_name, filetype }: NamedFile,
): Promise<Answer | undefined> {
  const text = await bytes.slice(0, BEGINNING).text();
  const isPage = bytes.type.includes('html') && /^\s*<(?!\?)/.test(text);
  const isMarkup = [filetype, file_name].some((name) => /(html?|xml|svg)$/i.test(name ?? ''));
  if (!bytes.size || (isPage && !isMarkup)) return {};
  try {
    const answer: unknown = JSON.parse(text);
    return isRefusal(answer) ? answer : undefined;
  } catch {
    return undefined;
  }
}
