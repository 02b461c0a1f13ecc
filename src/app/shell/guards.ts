import { inject, Injectable, Injector, type Type } from '@angular/core';
import { type CanMatchFn, RedirectCommand, type RedirectFunction, Router } from '@angular/router';
import { filter, firstValueFrom } from 'rxjs';
import { AuthenticationService } from '../core/authentication.service';
import { LanguageService } from '../core/language.service';
import { INTRO_KEY } from '../core/store-keys';
import { Preferences } from '../phone/preferences';

type Answer = Promise<true | RedirectCommand>;

export const signedInArea = () => import('./admin.routes');

/** What most starts need can come while the store opens and the server is asked. */
function getAhead(language: LanguageService): void {
  void language.ready;
  void signedInArea();
}

interface Guard {
  canLoad(): Answer;
}

function redirect(router: Router, url: string, replaceUrl: boolean): RedirectCommand {
  return new RedirectCommand(router.parseUrl(url), { replaceUrl });
}

/** The welcome screen comes first. */
@Injectable({ providedIn: 'root' })
export class IntroGuard implements Guard {
  private readonly router = inject(Router);
  private readonly preferences = inject(Preferences);

  async canLoad(): Answer {
    const seen = (await this.preferences.get(INTRO_KEY)) === 'true';
    return seen || redirect(this.router, '/intro', true);
  }
}

/** Nobody signs in without an installation to sign in to. */
@Injectable({ providedIn: 'root' })
export class BaseUrlGuard implements Guard {
  private readonly router = inject(Router);
  private readonly session = inject(AuthenticationService);
  private readonly language = inject(LanguageService);

  async canLoad(): Answer {
    getAhead(this.language);
    await this.session.ready;
    return !!this.session.active() || redirect(this.router, '/base-url', true);
  }
}

abstract class SessionGuard {
  protected readonly router = inject(Router);
  private readonly session = inject(AuthenticationService);
  private readonly language = inject(LanguageService);

  protected isSignedIn(): Promise<boolean> {
    getAhead(this.language);
    return firstValueFrom(this.session.isAuthenticated.pipe(filter((flag) => flag !== null)));
  }
}

/** Whoever is signed in already goes on to the dashboard. */
@Injectable({ providedIn: 'root' })
export class AutoLoginGuard extends SessionGuard implements Guard {
  async canLoad(): Answer {
    return !(await this.isSignedIn()) || redirect(this.router, '/admin/dashboard', true);
  }
}

/** The signed-in area is for those who are signed in. */
@Injectable({ providedIn: 'root' })
export class AuthGuard extends SessionGuard implements Guard {
  async canLoad(): Answer {
    return (await this.isSignedIn()) || redirect(this.router, '/login', false);
  }
}

/** Screens wait for their texts, so that none shows its keys. */
export const textsLoaded: CanMatchFn = () => inject(LanguageService).ready.then(() => true);

/** One after the other: who is sent to the welcome screen needn't wait until it is known who they are. */
async function firstRefusal(
  injector: Injector,
  guards: Type<Guard>[],
): Promise<RedirectCommand | undefined> {
  for (const guard of guards) {
    const answer = await injector.get(guard).canLoad();
    if (answer instanceof RedirectCommand) return answer;
  }
  return undefined;
}

/** Asked at every entry, not only until the area has been loaded. */
export const guardedBy = (...guards: Type<Guard>[]): CanMatchFn[] => [
  async () => {
    const injector = inject(Injector);
    const refusal = await firstRefusal(injector, guards);
    if (!refusal) await injector.get(LanguageService).ready;
    return refusal ?? true;
  },
];

/** Where a start leads, found out beforehand: to be sent on from the sign-in screen takes longer. */
export const startAddress: RedirectFunction = async () => {
  const refusal = await firstRefusal(inject(Injector), [IntroGuard, BaseUrlGuard, AutoLoginGuard]);
  return refusal?.redirectTo ?? '/login';
};

/** A way to nowhere leaves the user where they are. Whoever starts there is nowhere yet. */
export const startsNowhere: CanMatchFn = () => {
  const router = inject(Router);
  return !router.lastSuccessfulNavigation() && router.parseUrl('/');
};
