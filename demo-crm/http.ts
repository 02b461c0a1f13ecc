/*
 * Turns a request into a `Body` and an `Answer` into a response. A body is read whole, then parsed
 * as JSON or as a multipart form, whose flat, bracketed names are nested into objects and lists.
 * On the way out, JSON is serialized, while binary content can also go out as the single range
 * that the request asks for.
 */
import type { IncomingMessage, ServerResponse } from 'node:http';

/** One field or file of a request body, in the order in which it was sent. */
export interface Part {
  name: string;
  /**
   * For a file, its name.
   */
  value: string;
  file?: { name: string; type: string; bytes: Buffer };
}

export interface Body {
  /**
   * Filled by multipart forms only; a JSON body leaves it empty.
   */
  parts: Part[];
  /** The same, laid out as the brackets in the names ask: `a[b][]` is a list in an object. */
  values: Record<string, unknown>;
}

export type Answer =
  { status?: number; json: unknown } | { status?: number; type: string; bytes: string | Buffer };

/** An HTTP error with the message that the server gives beside it. */
export class HttpFailure extends Error {
  readonly status: number;
  constructor(status: number, message: string) {
    super(message);
    this.status = status;
  }
}

/** The CRM's way to say no: HTTP 200 with `status` false. */
export class Refusal extends Error {}

async function readBytes(request: IncomingMessage): Promise<Buffer> {
  const chunks: Buffer[] = [];
  for await (const chunk of request) chunks.push(chunk as Buffer);
  return Buffer.concat(chunks);
}

export async function readBody(request: IncomingMessage): Promise<Body> {
  const bytes = await readBytes(request);
  const type = request.headers['content-type'] ?? '';
  if (!bytes.length) return { parts: [], values: {} };
  // Whatever fails in parsing ends as a 400. The bytes are read before this, so a broken
  // connection keeps its own error.
  try {
    if (!type.includes('multipart/form-data')) {
      return { parts: [], values: JSON.parse(bytes.toString()) as Record<string, unknown> };
    }
    const parts = await readMultipart(bytes, type);
    return { parts, values: nest(parts) };
  } catch {
    throw new HttpFailure(400, 'The body can not be read');
  }
}

async function readMultipart(bytes: Buffer, type: string): Promise<Part[]> {
  // The content type goes along because it holds the boundary between the parts.
  const form = await new Response(new Uint8Array(bytes), {
    headers: { 'content-type': type },
  }).formData();
  const parts: Part[] = [];
  for (const [name, value] of form) {
    if (typeof value === 'string') {
      parts.push({ name, value });
    } else {
      const content = Buffer.from(await value.arrayBuffer());
      const file = { name: value.name, type: value.type, bytes: content };
      parts.push({ name, value: value.name, file });
    }
  }
  return parts;
}

function nest(parts: Part[]): Record<string, unknown> {
  // Without a prototype, a sent name such as `__proto__` is a key like others, and `listsOf` can
  // tell these holders from file objects.
  const values: Record<string, unknown> = Object.create(null);
  for (const part of parts) {
    // `newitems[1][qty]` becomes `newitems`, `1`, `qty`; the last key of `a[b][]` is empty.
    const [first = '', ...inner] = part.name.split(/\]?\[/).map((key) => key.replace(/\]$/, ''));
    let holder = values;
    let key = first;
    // `key` stays one step behind, so that the last one is left for the value. An empty key takes
    // the next number: `a[]` sent twice fills `a` at 0 and 1.
    for (const next of inner) {
      holder = (holder[key] ??= Object.create(null)) as Record<string, unknown>;
      key = next === '' ? String(Object.keys(holder).length) : next;
    }
    holder[key] = part.file ?? part.value;
  }
  return listsOf(values) as Record<string, unknown>;
}

/** Objects whose keys count up from 0 are lists. */
function listsOf(value: unknown): unknown {
  if (!value || typeof value !== 'object' || Object.getPrototypeOf(value) !== null) return value;
  const entries = Object.entries(value).map(([key, inner]) => [key, listsOf(inner)] as const);
  // Integer keys come in ascending order however they were sent, so 1 before 0 still makes a list.
  // With a gap, as in 0 and 2, it stays an object.
  const isList = entries.length > 0 && entries.every(([key], index) => key === String(index));
  return isList ? entries.map(([, inner]) => inner) : Object.fromEntries(entries);
}

export function allowEveryOrigin(response: ServerResponse): void {
  response.setHeader('Access-Control-Allow-Origin', '*');
  response.setHeader('Access-Control-Allow-Methods', 'GET, POST, PUT, DELETE, OPTIONS');
  response.setHeader('Access-Control-Allow-Headers', 'Authorization, X-API-KEY, Content-Type');
}

export function send(response: ServerResponse, answer: Answer): void {
  const isJson = 'json' in answer;
  const part = isJson ? undefined : partOf(answer.bytes, response.req.headers.range);
  // A range that can be served makes the status 206, whatever the answer says.
  response.writeHead(part ? 206 : (answer.status ?? 200), {
    'Content-Type': isJson ? 'application/json; charset=utf-8' : answer.type,
    'Cache-Control': 'no-store',
    ...(part && { 'Accept-Ranges': 'bytes', 'Content-Range': part.range }),
  });
  response.end(isJson ? JSON.stringify(answer.json) : (part?.bytes ?? answer.bytes));
}

/** Players ask for a recording piece by piece, so that one can jump to its end. */
function partOf(whole: string | Buffer, wanted = '') {
  // Other forms, such as `bytes=-500` or several ranges, don't match, and the whole goes out. So
  // it does when the start lies behind the end of the content.
  const [, from = '', to = ''] = /^bytes=(\d+)-(\d*)$/.exec(wanted) ?? [];
  const start = Number(from);
  if (typeof whole === 'string' || !from || start >= whole.length) return undefined;
  // Both ends count: of 1000 bytes, `bytes=200-299` gives 100, and `bytes=900-` runs to 999.
  const end = Math.min(to ? Number(to) : Infinity, whole.length - 1);
  const bytes = whole.subarray(start, end + 1);
  return { bytes, range: `bytes ${start}-${end}/${whole.length}` };
}
