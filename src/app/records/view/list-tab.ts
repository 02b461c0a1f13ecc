import { NgComponentOutlet } from '@angular/common';
import {
  ChangeDetectionStrategy,
  Component,
  inject,
  input,
  type Signal,
  type Type,
} from '@angular/core';
import { AuthenticationService } from '../../core/authentication.service';
import { onAppEvent } from '../../core/events';
import type { TextKey } from '../../core/texts';
import { AddButton } from '../list/add-button';
import type { RecordList } from '../list/record-list';
import { RecordListComponent, RowOf } from '../list/record-list.component';
import { tryAgain } from '../api/requests';

/** What the floating button of a tab adds. */
export interface AddEntry {
  label: TextKey;
  /** Whose right to create it takes; none is needed without one. */
  feature?: string;
  /** Is given the list of the tab, for what has to be waited for. */
  open: (list: RecordList<object>) => unknown;
}

/** A tab of a record screen that lists what belongs to the record. Each kind offers its own, ready to use. */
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
  /** Does so at the end of the list, too, once for as long as the tab is open. False when it failed. */
  end?: () => Promise<boolean>;
  add?: AddEntry;
  /** The list has no search, filters or sorting to offer. */
  isPlain?: boolean;
  /** Whenever the tab opens, its rows come anew: they change elsewhere, too. */
  isReadAnew?: boolean;
  /** Whether the tab is there at all. */
  if?: () => boolean;
}

/** What the record around a tab may change about it. */
export type TabChanges = Partial<Pick<ListTab, 'value' | 'label' | 'add' | 'settings' | 'if'>>;

@Component({
  selector: 'app-list-tab',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [AddButton, NgComponentOutlet, RecordListComponent, RowOf],
  template: `
    <app-record-list
      [list]="tab().list"
      [isAvatar]="!!tab().isAvatar"
      [source]="tab().source"
      [end]="tab().end"
    >
      <ng-container
        *appRowOf="tab().list; let record"
        [ngComponentOutlet]="tab().card"
        [ngComponentOutletInputs]="{ record, list: tab().list, ...tab().settings }"
      />
      @if (canAdd()) {
        <app-add-button [label]="tab().add!.label" (click)="tab().add!.open(tab().list)" />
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
  private readonly session = inject(AuthenticationService);
  readonly tab = input.required<ListTab>();
  readonly opened = input.required<{ record: Signal<object | undefined> }>();

  constructor() {
    onAppEvent('admin:refused', () => tryAgain(() => this.tab().list.readAnew()));
  }

  ngOnInit(): void {
    const { list, isReadAnew } = this.tab();
    const hasRows = list.rows().length > 0;
    if (!hasRows || isReadAnew) void list.reload(hasRows);
  }

  /** Not while the record around the tab has not arrived: what is added starts with it. */
  protected canAdd(): boolean {
    const { add } = this.tab();
    if (!add || !this.opened().record()) return false;
    return !add.feature || this.session.hasPermission(add.feature, 'create');
  }
}
