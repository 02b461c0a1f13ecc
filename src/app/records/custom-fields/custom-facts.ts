import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { type TextKey, TextPipe } from '../../core/texts';
import { toLineBreaks } from '../api/encoding';
import { Fact } from '../view/fact';

/** What the fields hold that the CRM's administrators have added, as a card on the record. */
@Component({
  selector: 'app-custom-facts',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [Fact, TextPipe],
  template: `
    @if (fields()?.length) {
      <div class="card facts">
        @if (heading(); as heading) {
          <h2 class="heading">{{ heading | text }}</h2>
        }
        @for (field of fields(); track $index) {
          <app-fact class="whole" [caption]="field.label" [value]="toLineBreaks(field.value)" />
        }
      </div>
    }
  `,
  styles: `
    :host {
      display: contents;
    }
    app-fact {
      white-space: pre-line;
    }
  `,
})
export class CustomFacts {
  /** A record brings them as `customfields`. */
  readonly fields = input.required<readonly { label: string; value: string }[] | undefined>();
  readonly heading = input<TextKey>();
  protected readonly toLineBreaks = toLineBreaks;
}
