import { NgComponentOutlet } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject, input, type Type } from '@angular/core';
import { AuthenticationService } from '../core/authentication.service';
import type { TextKey } from '../core/texts';
import { AddButton } from './add-button';
import type { RecordList } from './record-list';
import { RecordListComponent, RowOf } from './record-list.component';

/** A tab of a record screen that lists records of another kind. */
export interface ListTab {
  value: string;
  label: TextKey;
  // Each tab has rows of its own kind, and a card that knows them.
  // eslint-disable-next-line @typescript-eslint/no-explicit-any
  list: RecordList<any>;
  /** The kind's row card: it takes `record` and `list`, and the settings that are given here. */
  card: Type<unknown>;
  settings?: Record<string, unknown>;
  isAvatar?: boolean;
  /** Reads the record around the tab, where its rows come with that. */
  source?: () => Promise<unknown>;
  add?: { label: TextKey; feature: string; open: () => Promise<unknown> };
}

@Component({
  selector: 'app-list-tab',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [AddButton, NgComponentOutlet, RecordListComponent, RowOf],
  template: `
    <app-record-list [list]="tab().list" [isAvatar]="!!tab().isAvatar" [source]="tab().source">
      <ng-container
        *appRowOf="tab().list; let record"
        [ngComponentOutlet]="tab().card"
        [ngComponentOutletInputs]="{ record, list: tab().list, ...tab().settings }"
      />
      @if (tab().add; as add) {
        @if (canAdd() && session.hasPermission(add.feature, 'create')) {
          <app-add-button [label]="add.label" (click)="add.open()" />
        }
      }
    </app-record-list>
  `,
  styles: `
    :host {
      display: contents;
    }
  `,
})
export class ListTabComponent {
  protected readonly session = inject(AuthenticationService);
  readonly tab = input.required<ListTab>();
  /** False while the record around the tab has not arrived. */
  readonly canAdd = input(true);

  ngOnInit(): void {
    const { list } = this.tab();
    if (!list.rows().length) void list.reload(false);
  }
}
