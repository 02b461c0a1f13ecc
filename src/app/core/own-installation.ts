import { inject } from '@angular/core';
import { defer, type Observable, throwError } from 'rxjs';
import { AuthenticationService } from './authentication.service';

/**
 * The installation in which a screen was opened. A request goes to whichever is the active one, and that may be
 * another by the time that the screen closes, or has got the photo or the answer that it waited for. There, the same
 * numbers name other records.
 */
export class OwnInstallation {
  private readonly session = inject(AuthenticationService);
  private readonly address = this.session.BASE_URL;

  /** The request, or a silent failure in its place once another installation has taken over. */
  only<A>(request: Observable<A>): Observable<A> {
    return defer(() =>
      this.address === this.session.BASE_URL
        ? request
        : throwError(() => new Error('Another installation is active now')),
    );
  }
}
