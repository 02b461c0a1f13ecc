import { inject, Injectable, signal } from '@angular/core';
import { filter } from 'rxjs';
import { AuthenticationService } from '../../core/authentication.service';
import { Requests } from '../../records/api/requests';

/**
 * Plays the recordings of calls, one at a time, whatever screen is open. It falls silent when the user signs
 * out or goes to another installation. Recordings may lie anywhere: no sign-in is sent along.
 */
@Injectable({ providedIn: 'root' })
export class AudioService {
  private readonly requests = inject(Requests);
  private audio?: HTMLAudioElement;
  private currentCallId?: string;

  private readonly sounding = signal<string | undefined>(undefined);
  private readonly waiting = signal<string | undefined>(undefined);
  /** The call that is heard. */
  readonly isPlaying = this.sounding.asReadonly();
  /** The call that was asked for and is not heard yet. */
  readonly isLoading = this.waiting.asReadonly();

  constructor() {
    inject(AuthenticationService)
      .isAuthenticated.pipe(filter((isSignedIn) => !isSignedIn))
      .subscribe(() => this.stop());
  }

  togglePlayback(callId: string, address: string): void {
    const isCurrent = callId === this.currentCallId;
    if (isCurrent && !this.audio!.paused) return this.pause();
    if (!isCurrent) this.begin(callId, address);
    void this.play(callId, this.audio!);
  }

  pause(): void {
    this.audio?.pause();
    this.sounding.set(undefined);
  }

  stop(): void {
    const { audio } = this;
    this.audio = this.currentCallId = undefined;
    this.sounding.set(undefined);
    this.waiting.set(undefined);
    if (!audio) return;
    audio.pause();
    // Ends the download, too.
    audio.removeAttribute('src');
    audio.load();
  }

  private begin(callId: string, address: string): void {
    this.stop();
    const audio = (this.audio = new Audio(address));
    this.currentCallId = callId;
    const report = (event: string, change: () => void) =>
      audio.addEventListener(event, () => {
        // One that has been stopped still reports its pause.
        if (audio === this.audio) change();
      });
    report('playing', () => {
      this.waiting.set(undefined);
      this.sounding.set(callId);
    });
    report('pause', () => this.sounding.set(undefined));
    report('ended', () => {
      this.sounding.set(undefined);
      this.currentCallId = undefined;
    });
  }

  private async play(callId: string, audio: HTMLAudioElement): Promise<void> {
    this.waiting.set(callId);
    try {
      await audio.play();
    } catch (failure) {
      if (audio !== this.audio) return;
      this.waiting.set(undefined);
      // Paused before it could be heard, it waits for the next tap. Others begin anew with that.
      if ((failure as DOMException).name === 'AbortError') return;
      this.stop();
      this.requests.tell({});
    }
  }
}
