import { type Answer, HttpFailure, type Part, Refusal } from './http.ts';
import type { Installation, Row } from './installation.ts';
import type { Call } from './kind.ts';
import { logo, nobody, portrait } from './pictures.ts';
import { recording } from './recordings.ts';

export type StoredFile = NonNullable<Part['file']>;

/** Every file of a request, whatever its part is called: `file`, `file[]` or `attachments[0]`. */
export const filesIn = ({ body }: Call): StoredFile[] =>
  body.parts.flatMap(({ file }) =>
    file?.bytes.length ? [{ ...file, name: file.name.split(/[\\/]/).pop()! }] : [],
  );

const photo = (bytes: Buffer): Answer => ({ type: 'image/png', bytes });

/** What anybody may load from an installation: uploads, drawn pictures in place of photos, and recordings. */
export function uploadAt(crm: Installation, path: string): Answer {
  // Pictures that are attached to something can be seen by whoever knows their key.
  const file = crm.files.get(path) ?? crm.files.get(path.replace('uploads/files/', ''));
  if (file) return file;
  if (path === 'uploads/logo.png') return photo(logo(crm.profile));
  if (path === 'uploads/nobody.png') return photo(nobody);
  const [, call] = /^uploads\/recordings\/(.+)\.wav$/.exec(path) ?? [];
  if (call) return { type: 'audio/wav', bytes: recording(crm, call) };
  if (path.endsWith(`/${PORTRAIT}`)) return photo(portrait(path));
  throw new HttpFailure(404, 'Nothing is here');
}

/** The picture of somebody whose photo was there from the start. */
export const PORTRAIT = 'portrait.png';

export const pictureOf = (crm: Installation, folder: string, id: unknown, name: unknown): string =>
  `${crm.address}/uploads/${name ? `${folder}/${id}/${encodeURIComponent(String(name))}` : 'nobody.png'}`;

export function takePicture(call: Call, folder: string, row: Row): void {
  const [file] = filesIn(call);
  if (!file) throw new Refusal('No file was received.');
  if (!file.type.startsWith('image/')) throw new Refusal('A profile image has to be a picture.');
  row['profile_image'] = file.name;
  call.crm.files.set(`uploads/${folder}/${call.params['id']}/${file.name}`, file);
}
