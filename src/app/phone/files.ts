import { inject, Injectable } from '@angular/core';
import { Phone } from './phone';

export interface Opening {
  /** Without one, the phone goes by the end of the file's name. */
  contentType?: string;
  /** Has the user choose an app, though the phone has one for the type. */
  offersApps?: boolean;
}

/** The phone's documents folder, and the app that the phone opens a file with. */
@Injectable({ providedIn: 'root' })
export class Files {
  private readonly phone = inject(Phone);
  private written = 0;
  /** Lets whoever has opened the last file go on: an iPhone answers when a file is closed, and only the latest call. */
  private overtake = (): void => undefined;

  /**
   * Writes a file and shows it. The name comes from the server, so its folders are dropped; an older file
   * of that name gives way only once the new one is written.
   */
  async saveAndOpen(
    bytes: Blob,
    name: string,
    { contentType, offersApps }: Opening,
  ): Promise<void> {
    if (!this.phone.isPhoneApp) return download(bytes, fileNameOf(name));
    const [{ Filesystem, Directory }, { FileOpener }] = await Promise.all([
      import('@capacitor/filesystem'),
      import('@capacitor-community/file-opener'),
    ]);
    const path = fileNameOf(name);
    // Two files of one name may be on their way at once.
    const part = `${path}.${++this.written}.part`;
    const data = await asBase64(bytes);
    const directory = Directory.Documents;
    const remove = (path: string) =>
      Filesystem.deleteFile({ path, directory }).catch(() => undefined);
    const saveAs = async (to: string) => {
      await remove(to);
      await Filesystem.rename({ from: part, to, directory, toDirectory: directory });
      return Filesystem.getUri({ path: to, directory });
    };
    try {
      await Filesystem.writeFile({ path: part, data, directory });
      // Android keeps the app from files of others, and from its own once it has been installed anew.
      const { uri } = await saveAs(path).catch(() => saveAs(`_${path}`));
      const opening = { filePath: uri, contentType, openWithDefault: !offersApps };
      await new Promise<void>((done, failed) => {
        this.overtake();
        this.overtake = done;
        FileOpener.open(opening).then(done, failed);
      });
    } finally {
      // A full phone has taken in a piece.
      await remove(part);
    }
  }
}

/** Android takes in no file whose name has one of the signs that are replaced here. */
export const fileNameOf = (name: string): string =>
  name
    .split(/[/\\]/)
    .at(-1)
    ?.replace(/^\.+/, '')
    .replace(/["*:<>?|]/g, '_') || 'file';

/** A browser keeps its files itself. */
function download(bytes: Blob, name: string): void {
  const link = document.createElement('a');
  link.href = URL.createObjectURL(bytes);
  link.download = name;
  link.click();
  // Some browsers read the file only when the click has long been over.
  setTimeout(() => URL.revokeObjectURL(link.href), 60_000);
}

function asBase64(bytes: Blob): Promise<string> {
  return new Promise((done, failed) => {
    const reader = new FileReader();
    reader.onload = () => done(String(reader.result).split(',')[1] ?? '');
    reader.onerror = () => failed(reader.error ?? new Error('Unreadable'));
    reader.readAsDataURL(bytes);
  });
}
