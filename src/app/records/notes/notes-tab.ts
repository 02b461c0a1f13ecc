import { ChangeDetectionStrategy, Component, inject, input, output, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonRefresher } from '@ionic/angular/ion-refresher';
import { IonRefresherContent } from '@ionic/angular/ion-refresher-content';
import { ModalController } from '@ionic/angular/modal-controller';
import { firstValueFrom } from 'rxjs';
import { AuthenticationService } from '../../core/authentication.service';
import type { Id } from '../../core/values';
import { AddButton } from '../add-button';
import { EmptyComponent } from '../empty.component';
import { TavLoaderComponent } from '../tav-loader.component';
import { type Note, NoteApiService, type NoteOwner } from './note-api.service';
import { NoteListCard } from './note-list-card';
import { writeNote } from './write-note';

/** The notes on any record. */
@Component({
  selector: 'app-notes-tab',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    AddButton,
    EmptyComponent,
    IonContent,
    IonRefresher,
    IonRefresherContent,
    NoteListCard,
    TavLoaderComponent,
  ],
  template: `
    <ion-content>
      <ion-refresher slot="fixed" (ionRefresh)="load().then(() => $event.target.complete())">
        <ion-refresher-content />
      </ion-refresher>
      <div class="rows">
        @for (note of notes(); track note.id) {
          <app-note-list-card [note]="note" (edit)="write(note)" (deleted)="remove(note)" />
        } @empty {
          <app-empty />
        }
      </div>
      @if (canAdd() && session.hasPermission('notes', 'create')) {
        <app-add-button label="write_a_note" (click)="write()" />
      }
      <app-tav-loader [isLoading]="isLoading()" />
    </ion-content>
  `,
  styles: `
    :host {
      display: contents;
    }
  `,
})
export class NotesTab {
  private readonly api = inject(NoteApiService);
  private readonly modals = inject(ModalController);
  protected readonly session = inject(AuthenticationService);

  readonly rel_type = input.required<NoteOwner>();
  readonly rel_id = input.required<Id>();
  /** False while the record around the tab has not arrived. */
  readonly canAdd = input(true);
  /** A new note may change the record that carries it. */
  readonly saved = output();

  protected readonly notes = signal<Note[]>([]);
  protected readonly isLoading = signal(false);

  ngOnInit(): void {
    void this.load();
  }

  async load(): Promise<void> {
    this.isLoading.set(true);
    const request = this.api.get(this.rel_type(), this.rel_id());
    const notes = await firstValueFrom(request).catch(() => undefined);
    if (notes) this.notes.set(notes);
    this.isLoading.set(false);
  }

  protected async write(note?: Note): Promise<void> {
    const about = { rel_type: this.rel_type(), rel_id: this.rel_id(), note };
    if (!(await writeNote(this.modals, about))) return;
    if (!note) this.saved.emit();
    await this.load();
  }

  protected remove(removed: Note): void {
    this.notes.update((notes) => notes.filter((note) => note.id !== removed.id));
  }
}
