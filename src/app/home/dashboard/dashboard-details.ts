/*
 * Joins fixed chart options with the server's data, and hands the to-dos on to their box. Nothing
 * is loaded or changed here: figures come in through data, and changed and deleted pass on what
 * the box reports, so the parent has to set data anew. The loading flag is bound both ways, which
 * lets the parent and the box write the same one. While data is undefined, the charts merge an
 * empty object and the lists are empty.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  inject,
  input,
  model,
  output,
} from '@angular/core';
import { Appearance } from '../../core/appearance';
import { TextPipe } from '../../core/texts';
import { Chart } from '../../records/chart/chart';
import { statusChart } from '../../records/chart/status-chart';
import { type LatestTodo, TodoBox } from '../todos/todo-box';
import type { DashboardData, Todo } from './dashboard';
import { PaymentHelper } from './payment-helper';
import { StatusSlides } from './status-slides';

/** What the home screen adds once its first figures stand: charts, bars and to-dos. */
@Component({
  selector: 'app-dashboard-details',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [Chart, StatusSlides, TextPipe, TodoBox],
  template: `
    <section class="card">
      <app-chart
        [options]="invoiceChart"
        [merge]="data()?.finance_overview?.invoices ?? {}"
        [isDark]="isDark()"
      />
    </section>
    <app-status-slides [slides]="slides()" />
    <app-todo-box
      [todo]="data()?.todo ?? []"
      [todos_finished]="data()?.todos_finished ?? []"
      [latest]="latest()"
      [(isLoading)]="isTodoLoading"
      (changed)="changed.emit()"
      (deleted)="deleted.emit($event)"
    />
    <section class="card">
      <h2 class="heading">{{ 'home_weekly_payment_records' | text }}</h2>
      <app-chart
        [options]="paymentChart"
        [merge]="data()?.weekly_payment_stats ?? {}"
        [isDark]="isDark()"
      />
    </section>
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      gap: var(--gap-3);
    }
    section {
      padding: var(--gap-4);
    }
    .heading {
      margin-bottom: var(--gap-3);
    }
    app-chart {
      height: 250px;
    }
  `,
})
export class DashboardDetails {
  protected readonly isDark = inject(Appearance).isDark;

  readonly data = input.required<DashboardData | undefined>();
  readonly latest = input.required<LatestTodo>();
  readonly isTodoLoading = model.required<boolean>();
  readonly changed = output();
  readonly deleted = output<Todo>();

  protected readonly invoiceChart = statusChart();
  /**
   * Built anew for this component, so nothing merged into it can reach another chart.
   */
  protected readonly paymentChart = inject(PaymentHelper).eChatOptions();
  /**
   * Both slides are there even before figures arrive, with no bars in them, so the number of
   * bullets doesn't jump. The literal types let the titles pass as text keys.
   */
  protected readonly slides = computed(() => {
    const { estimates = [], proposals = [] } = this.data()?.finance_overview ?? {};
    return [
      { title: 'estimates' as const, shares: estimates },
      { title: 'proposals' as const, shares: proposals },
    ];
  });
}
