import { HttpErrorResponse } from '@angular/common/http';

/** What the server itself says to a failure. The browser's own words for a lost connection are no message. */
export function messageOf(failure: unknown): string | undefined {
  if (!(failure instanceof HttpErrorResponse) || failure.error instanceof Error) return undefined;
  const message: unknown = failure.error?.message;
  return typeof message === 'string' ? message : undefined;
}
