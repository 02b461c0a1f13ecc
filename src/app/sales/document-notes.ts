/*
 * Turns a document's client note and terms into titled cards, in the order in which NOTES lists
 * them. A computed list keeps the fields that have something to show, and the template draws one
 * card for each entry, so a document with neither leaves no card at all.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { WrittenPipe } from '../core/markup';
import { type TextKey, TextPipe } from '../core/texts';
import { noteIn } from '../records/api/encoding';

const NOTES: [field: 'clientnote' | 'terms', heading: TextKey][] = [
  ['clientnote', 'note'],
  ['terms', 'terms_and_conditions'],
];

/** What a sales document tells its customer below the figures. */
@Component({
  selector: 'app-document-notes',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [TextPipe, WrittenPipe],
  template: `
    @for (note of notes(); track note.heading) {
      <section class="card">
        <h2 class="heading">{{ note.heading | text }}</h2>
        <div class="running">
          <bdi [innerHTML]="note.markup | written"></bdi>
        </div>
      </section>
    }
  `,
  styles: `
    :host {
      display: contents;
    }
    section {
      padding: var(--gap-4);
    }
    .running {
      margin-top: var(--gap-2);
      overflow-wrap: anywhere;
    }
  `,
})
export class DocumentNotes {
  readonly document = input<{ clientnote?: string | null; terms?: string | null }>();

  protected readonly notes = computed(() =>
    NOTES.flatMap(([field, heading]) => {
      // An undefined document, or a field for which noteIn gives nothing, ends as an empty array
      // that flatMap drops. No heading is left standing over an empty card.
      const markup = noteIn(this.document()?.[field]);
      return markup ? [{ heading, markup }] : [];
    }),
  );
}
