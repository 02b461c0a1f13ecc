import { ChangeDetectionStrategy, Component, computed, input, model } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import type { FormGroup } from '@angular/forms';
import { switchMap } from 'rxjs';
import { type Tab, TabStrip } from '../pieces/tab-strip';

/** Every tab but the first names those of its fields that may be wrong. */
export interface EditorTab extends Tab {
  fields?: readonly string[];
}

/** The tabs of an editor. One that isn't open shows that something there stands in the way of saving. */
@Component({
  selector: 'app-editor-tabs',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [TabStrip],
  template: `
    <app-tab-strip
      class="under-header"
      [tabs]="shown()"
      [(selected)]="selected"
      [isSegment]="true"
    />
  `,
  styles: `
    :host {
      display: contents;
    }
  `,
})
export class EditorTabs {
  readonly form = input.required<FormGroup>();
  readonly tabs = input.required<readonly EditorTab[]>();
  readonly selected = model.required<string>();

  private readonly changes = toSignal(
    toObservable(this.form).pipe(switchMap(({ events }) => events)),
  );
  protected readonly shown = computed(() => {
    this.changes();
    const [tabs, { controls, errors }] = [this.tabs(), this.form()];
    const wrong = Object.keys(controls).filter((name) => controls[name]!.invalid);
    if (errors) wrong.push(...Object.keys(errors));
    const places = wrong.map(
      (name) => tabs.find(({ fields }) => fields?.includes(name)) ?? tabs[0],
    );
    return tabs.map((tab) => ({
      ...tab,
      isWrong: tab.value !== this.selected() && places.includes(tab),
    }));
  });
}
