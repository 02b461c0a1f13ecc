/*
 * Shows a comma-joined text from the form as chips and writes each change back as such a text. The
 * list of tags is derived from the field's value and kept nowhere else, so adding and removing
 * both go through `field.choose`. A pause in typing, a finishing key and leaving the entry all end
 * in `addTag`.
 */
import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TextPipe } from '../../core/texts';
import { endsField } from './end-field';
import { Field, field, formAround } from './field';

/** How long the user pauses before a word becomes a tag. */
const PAUSE = 1000;

/** Tags as chips, with room to type another. The form holds them as the server does: joined by commas. */
@Component({
  selector: 'app-tags-field',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonIcon, TextPipe],
  hostDirectives: [field],
  viewProviders: formAround,
  template: `
    <div class="field-button filled">
      <span class="label">{{ field.title() }}</span>
      <div class="chips">
        @for (tag of tags(); track tag) {
          <button type="button" class="chip" (click)="removeTag(tag)">
            {{ tag }} <ion-icon name="close-outline" aria-hidden="true" />
          </button>
        }
        <input
          #entry
          [placeholder]="'add_to_tag' | text"
          [attr.aria-label]="'add_to_tag' | text"
          (input)="wait(entry)"
          (keydown.enter)="finish($event, entry)"
          (blur)="addTag(entry)"
        />
      </div>
    </div>
  `,
  styles: `
    .field-button {
      padding-inline-end: 12px;
    }
    .chips {
      padding: 0;
    }
    .chip {
      position: relative;
      border: 0;
      font: inherit;
      font-size: 0.8125rem;
    }
    /* More room for a finger than is drawn. */
    .chip::before {
      position: absolute;
      inset: -8px 0;
      content: '';
    }
    .chip ion-icon {
      position: static;
      flex: none;
      font-size: 16px;
    }
    input {
      flex: auto;
      min-width: 120px;
      max-width: 100%;
      /* Words that have no room beside the chips go on below them. */
      field-sizing: content;
      border: 0;
      background: none;
      color: inherit;
      font: inherit;
      outline: none;
    }
    input::placeholder {
      color: var(--muted);
    }
  `,
})
export class TagsField {
  protected readonly field = inject(Field);
  /**
   * A null value becomes an empty text, and splitting that gives one empty piece, which the filter
   * drops. So '' gives no chips, and 'a,,b' gives a and b.
   */
  protected readonly tags = computed(() =>
    String(this.field.value() ?? '')
      .split(',')
      .filter(Boolean),
  );
  private pause?: ReturnType<typeof setTimeout>;

  protected wait(entry: HTMLInputElement): void {
    // Each input starts the pause anew, so a word typed without a long stop becomes one tag.
    clearTimeout(this.pause);
    this.pause = setTimeout(() => this.addTag(entry), PAUSE);
  }

  protected finish(event: Event, entry: HTMLInputElement): void {
    // If the key doesn't end the field, the event runs on and the text stays in the entry.
    if (!endsField(event)) return;
    // Enter in an input can otherwise submit the form around it.
    event.preventDefault();
    this.addTag(entry);
  }

  protected addTag(entry: HTMLInputElement): void {
    clearTimeout(this.pause);
    // Commas part tags here as they do in what the server stores.
    const written = entry.value.split(',').map((tag) => tag.trim());
    // With a and b in the form, typing 'b, ,c' leaves only c.
    const fresh = written.filter((tag) => tag && !this.tags().includes(tag));
    // Without a new tag the entry keeps its text, so whoever pauses at an existing tag "art" can
    // go on to "artist".
    if (!fresh.length) return;
    // The set drops repeats within the typed text, as 'x,x' would give, since chips are tracked by
    // their text. `join` parts with commas by default.
    this.field.choose([...this.tags(), ...new Set(fresh)].join());
    entry.value = '';
  }

  protected removeTag(removed: string): void {
    this.field.choose(
      this.tags()
        .filter((tag) => tag !== removed)
        .join(),
    );
  }
}
