import { ChangeDetectionStrategy, Component, inject, input, output, signal } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { firstValueFrom } from 'rxjs';
import { TavAlertService } from '../../core/alert.service';
import { AuthenticationService } from '../../core/authentication.service';
import { DateTimePipe } from '../../core/formats/pipes';
import { TextPipe } from '../../core/texts';
import { SwipeRow } from '../swipe-row';
import { type Note, NoteApiService } from './note-api.service';

@Component({
  selector: 'app-note-list-card',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [DateTimePipe, IonIcon, SwipeRow, TextPipe],
  template: `
    <app-swipe-row
      [canDelete]="session.hasPermission('notes', 'delete')"
      [canEdit]="session.hasPermission('notes', 'edit')"
      (edit)="edit.emit()"
      (delete)="delete()"
    >
      <div class="words">
        <div class="text" [innerHTML]="note().description"></div>
        <footer>
          @if (note().profile_url; as source) {
            <img [src]="source" alt="" />
          }
          <span>{{ note().firstname }} {{ note().lastname }}</span>
          <span class="date" dir="ltr">
            @if (note().date_contacted; as contacted) {
              <button
                type="button"
                [attr.aria-label]="'lead_add_edit_datecontacted' | text"
                (click)="showContact($event)"
              >
                <ion-icon src="/assets/icon/phone.svg" />
              </button>
              @if (isContactShown()) {
                <output>{{ contacted | dateTimeFormat: 'datetime' }}</output>
              }
            }
            {{ note().dateadded | dateTimeFormat: 'datetime' }}
          </span>
        </footer>
      </div>
    </app-swipe-row>
  `,
  styles: `
    .text {
      font-weight: 500;
      line-height: 1.375rem;
      overflow-wrap: anywhere;
    }
    footer {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      gap: var(--gap-2);
      margin-top: var(--gap-2);
      color: var(--muted);
      font-size: 0.8125rem;
    }
    img {
      width: 26px;
      height: 26px;
      border-radius: 50%;
    }
    .date {
      position: relative;
      margin-inline-start: auto;
    }
    button {
      padding: 3px 5px;
      border: 1px solid var(--line);
      border-radius: 6px;
      background: none;
      color: var(--c-success-ink);
      vertical-align: middle;
    }
    output {
      position: absolute;
      inset-block-end: calc(100% + 4px);
      inset-inline-end: 0;
      padding: 6px 10px;
      border-radius: 8px;
      background: rgba(60, 60, 67, 0.85);
      color: #fff;
      text-align: center;
      white-space: nowrap;
    }
  `,
})
export class NoteListCard {
  private readonly api = inject(NoteApiService);
  private readonly alerts = inject(TavAlertService);
  protected readonly session = inject(AuthenticationService);

  readonly note = input.required<Note>();
  readonly edit = output();
  readonly deleted = output();

  protected readonly isContactShown = signal(false);

  protected showContact(event: Event): void {
    event.stopPropagation();
    this.isContactShown.update((isShown) => !isShown);
  }

  protected async delete(): Promise<void> {
    if (!(await this.alerts.deleteAlertMessage())) return;
    const answer = await firstValueFrom(this.api.delete(this.note().id)).catch(() => undefined);
    if (answer?.status) this.deleted.emit();
  }
}
