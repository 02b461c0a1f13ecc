import { HttpErrorResponse, type HttpRequest } from '@angular/common/http';
import { pathOf } from './addresses';

/** What the server itself says to a failure. The browser's own words for a lost connection are no message. */
export function messageOf(failure: unknown): string | undefined {
  if (!(failure instanceof HttpErrorResponse) || failure.error instanceof Error) return undefined;
  const message: unknown = failure.error?.message;
  return typeof message === 'string' ? message : undefined;
}

/** These read something, or set what may be set again. Everything else that is POSTed is there twice if sent twice. */
const REPEATABLE =
  /\/(add_member|assignees|followers|get_invoices_total|notifications|profile_image|save_checklist_assigned_staff|save_note)(\/|$)/;
/** The others may be sent again, but for these: they make a record of another, send mail, or turn something over. */
const UNREPEATABLE = /\/(copy|convert_to_invoice|send_expiry_reminder|toggle_file_visibility)\//;

/**
 * Whether the server may have done what mustn't be done twice without our hearing of it: no answer came, or none that
 * can be read, or a gateway grew tired of waiting for one.
 */
export function mayHaveAdded(
  { method, url }: HttpRequest<unknown>,
  { status }: HttpErrorResponse,
): boolean {
  const path = pathOf(url);
  const isForOnce = method === 'POST' ? !REPEATABLE.test(path) : UNREPEATABLE.test(path);
  return isForOnce && (status < 400 || status === 502 || status === 504);
}
