/*
 * Offers a field for files and lists the names of what it holds. Dropped and picked files both go
 * through take, which asks the upload rules for a complaint, writes to the files or file model and
 * then emits added. Whether files has a list, even an empty one, decides between several and one:
 * in the picker, the size check, the storing and the removal.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  inject,
  input,
  model,
  output,
  signal,
} from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { type TextKey, TextPipe, Texts } from '../../core/texts';
import { TavToastService } from '../../core/toast.service';
import { complaintAbout } from './upload-rules';

/**
 * Takes a file that is dropped on it, or picked from the phone after a tap, and shows what it holds. It holds
 * several where it is given a list of them.
 */
@Component({
  selector: 'app-drop-zone',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonButton, IonIcon, TextPipe],
  template: `
    <label
      [class.over]="isOver()"
      (dragover)="$event.preventDefault(); isOver.set(true)"
      (dragleave)="isOver.set(false)"
      (drop)="drop($event)"
    >
      <input #input type="file" [multiple]="!!files()" (change)="pick(input)" />
      {{ label() | text }}
    </label>
    @for (name of shown(); track $index) {
      <p>
        <span>{{ name }}</span>
        <ion-button
          fill="clear"
          color="dark"
          [attr.aria-label]="'remove_file' | text"
          (click)="remove($index)"
        >
          <ion-icon slot="icon-only" name="close-outline" aria-hidden="true" />
        </ion-button>
      </p>
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
    }
    label {
      display: grid;
      flex: 1;
      place-items: center;
      min-height: 96px;
      padding: var(--gap-4);
      border: 1px dashed var(--field-line);
      border-radius: var(--radius-field);
      color: var(--text-2);
      text-align: center;
    }
    label.over,
    label:focus-within {
      border-color: var(--c-primary);
      color: var(--c-primary);
    }
    input {
      position: absolute;
      opacity: 0;
      pointer-events: none;
    }
    p {
      display: flex;
      align-items: center;
      margin: 0;
    }
    span {
      flex: 1;
      overflow-wrap: anywhere;
    }
  `,
})
export class DropZone {
  private readonly toasts = inject(TavToastService);
  private readonly texts = inject(Texts);

  readonly label = input.required<TextKey>();
  readonly file = model<File>();
  /**
   * Left undefined, the zone holds one file at a time in the model above. An empty list already
   * means several, since an empty array is truthy.
   */
  readonly files = model<readonly File[]>();
  /** The file that the record has already, shown until another is chosen. */
  readonly stored = input<string>();
  /**
   * Emitted when the name that is removed is the stored one, in a zone without a list. The name
   * stays on show until the parent changes the input.
   */
  readonly removeStored = output();
  /** What was picked or dropped is taken. */
  readonly added = output();

  protected readonly isOver = signal(false);
  protected readonly shown = computed(() => {
    // Wrapping and flattening makes a list of one from a file, and an empty list from undefined,
    // so both modes go on alike.
    const held = this.files() ?? [this.file() ?? []].flat();
    if (!held.length) return [this.stored() ?? []].flat();
    return held.map(({ name, type }) => `${name} (${type})`);
  });

  /**
   * The index is that of the shown names, which keep the order of the held files.
   */
  protected remove(index: number): void {
    if (this.files()) this.files.update((files) => files!.filter((_, other) => other !== index));
    else if (this.file()) this.file.set(undefined);
    else this.removeStored.emit();
  }

  protected drop(event: DragEvent): void {
    // Without this the browser would open the dropped file in place of the app.
    event.preventDefault();
    this.isOver.set(false);
    this.take([...(event.dataTransfer?.files ?? [])]);
  }

  protected pick(input: HTMLInputElement): void {
    // The spread keeps the files in an array of their own, which clearing the input below doesn't
    // touch.
    this.take([...(input.files ?? [])]);
    // So that picking the same file again is news.
    input.value = '';
  }

  private take(files: File[]): void {
    // A cancelled picker or a drop of mere text brings no files, and leaves what is held alone.
    if (!files.length) return;
    const held = this.files();
    const tooLarge = (names: string) => this.texts.of('files_too_large', { names });
    // Words for several files are passed only where there is a list. Without them the rules weigh
    // just the first file, the one that is stored below.
    const complaint = complaintAbout(files, held && tooLarge);
    // One complaint turns the whole pick away, also the files in it that would have passed.
    if (complaint) return this.toasts.show(complaint, 'danger');
    // A new array, as a signal that is given the same one again tells nobody of a change.
    if (held) this.files.set([...held, ...files]);
    else this.file.set(files[0]);
    // Comes after the model is set, so that a listener finds the new files there.
    this.added.emit();
  }
}
