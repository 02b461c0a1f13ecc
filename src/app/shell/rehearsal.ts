import {
  ApplicationRef,
  ChangeDetectionStrategy,
  Component,
  createComponent,
  type EnvironmentInjector,
  signal,
} from '@angular/core';
import { NEVER } from 'rxjs';
import { painted } from '../core/first-screen';
import { AddButton } from '../records/list/add-button';
import { CallLink } from '../records/list/call-link';
import { DateBlock } from '../records/list/date-block';
import { ListHeader } from '../records/list/list-header';
import { Photos } from '../records/pieces/photos';
import { RecordList } from '../records/list/record-list';
import { RecordListComponent, RowOf } from '../records/list/record-list.component';
import { StatusPill } from '../records/pieces/status-pill';
import { Summary } from '../records/list/summary';
import { SwipeRow } from '../records/list/swipe-row';

/** What list screens are made of, with rows that speak of nothing and ask nobody. */
@Component({
  selector: 'app-rehearsal',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    AddButton,
    CallLink,
    DateBlock,
    ListHeader,
    Photos,
    RecordListComponent,
    RowOf,
    StatusPill,
    Summary,
    SwipeRow,
  ],
  template: `
    <app-list-header title="" [list]="list"><app-summary [tiles]="[]" /></app-list-header>
    <app-record-list [list]="list">
      <app-swipe-row *appRowOf="list">
        <app-date-block [date]="date" />
        <app-status-pill [status]="status" />
        <app-call-link number="" />
        <app-photos [people]="[]" />
      </app-swipe-row>
      <app-add-button label="add" />
    </app-record-list>
  `,
})
class Rehearsal {
  protected readonly list = new RecordList<{ id: number }>({
    key: 'id',
    choices: { fields: [] },
    api: {
      search: () => NEVER,
      sorts: [{ key: 'id', name: 'id', default_order: 'asc' }],
      sort: signal({ sort_by: 'id', order: 'asc' }),
      storedPage: () => Array.from({ length: 8 }, (_, id) => ({ id })),
    },
  });
  protected readonly date = new Date().toISOString();
  protected readonly status = { id: 0, name: 'active', color: '' } as const;

  constructor() {
    void this.list.open();
  }
}

/**
 * Draws a list where nobody sees it. The first one takes a phone half as long again as those after it, since
 * all of its code runs for the first time: better now than when somebody waits for it.
 */
export async function rehearse(environmentInjector: EnvironmentInjector): Promise<void> {
  const stage = document.createElement('div');
  stage.inert = true;
  stage.style.cssText = 'position: fixed; inset: 0; visibility: hidden; contain: strict';
  const hostElement = document.createElement('app-rehearsal');
  // Behind a closed door, so that whatever looks for a list on the page doesn't find this one.
  stage.attachShadow({ mode: 'closed' }).append(hostElement);
  document.body.append(stage);
  const rehearsal = createComponent(Rehearsal, { environmentInjector, hostElement });
  environmentInjector.get(ApplicationRef).attachView(rehearsal.hostView);
  await painted();
  rehearsal.destroy();
  stage.remove();
}
