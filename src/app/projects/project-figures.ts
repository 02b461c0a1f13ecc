/*
 * Draws the figures of one project: a progress bar, rings for open tasks and remaining days, and
 * strips of tiles for hours and expenses. Everything comes from the project input; the bar's width
 * and the strips are computed from it and follow when another project is set. The ring for days
 * appears only if there is a deadline, and the strip for hours only if the project is billed by
 * them.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { TextPipe, Texts } from '../core/texts';
import { sameId } from '../core/values';
import { RingCard } from '../records/pieces/ring-card';
import { Tiles, tilesOf } from '../records/pieces/tiles';
import { PROJECT_HOURS, TASK_HOURS } from './billing';
import type { Project } from './project';

/**
 * Each entry starts with the name of the field that its figure is read from, followed by the key
 * of its label and its colour. The same three serve hours and expenses, since both have fields of
 * these names. The constant type keeps the keys as literals, so they can be checked as text keys.
 */
const SHARES = [
  ['billable', 'expenses_list_billable', 'info'],
  ['billed', 'expense_billed', 'success'],
  ['unbilled', 'unbilled', 'danger'],
] as const;

/** How far a project is, what time is left for it, and what it has cost. */
@Component({
  selector: 'app-project-figures',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [RingCard, TextPipe, Tiles],
  template: `
    @let figures = project();
    <section class="card progress">
      <h2 class="heading">{{ 'project_progress_text' | text }}</h2>
      <strong dir="ltr">{{ figures.percent ?? 0 }}%</strong>
      <div class="bar"><div [style.width.%]="100 * share()"></div></div>
    </section>
    <div class="rings">
      <app-ring-card
        picture="chart-success"
        label="project_open_tasks"
        [of]="'of' | text"
        [count]="figures.tasks_not_completed"
        [total]="figures.total_tasks"
        [percent]="figures.tasks_not_completed_progress"
      />
      @if (figures.deadline) {
        <app-ring-card
          picture="stickynote"
          label="project_days_left"
          [of]="'of' | text"
          [count]="figures.project_days_left"
          [total]="figures.project_total_days"
          [percent]="figures.project_time_left_percent"
        />
      }
    </div>
    @for (strip of strips(); track strip.heading) {
      <section>
        <h2 class="heading">{{ strip.heading | text }}</h2>
        <app-tiles [tiles]="strip.tiles" />
      </section>
    }
  `,
  styles: `
    :host {
      display: contents;
    }
    .progress {
      display: grid;
      grid-template-columns: minmax(0, 1fr) auto;
      align-items: center;
      gap: var(--gap-2);
      padding: var(--gap-4);
    }
    .progress .heading {
      overflow-wrap: anywhere;
    }
    strong {
      font-size: 1.25rem;
      line-height: 1.5rem;
      font-variant-numeric: tabular-nums;
    }
    .bar {
      grid-column: 1 / -1;
      overflow: hidden;
      border-radius: 4px;
      background: var(--seg);
    }
    .bar div {
      height: 8px;
      background: var(--c-primary);
      transition: width 300ms;
    }
    .rings {
      display: grid;
      grid-auto-columns: minmax(0, 1fr);
      grid-auto-flow: column;
      gap: var(--gap-3);
    }
    section > .heading {
      padding-top: var(--gap-1);
    }
    /* Swiped up to the screen's edges. */
    app-tiles {
      display: block;
      margin: 0 calc(-1 * var(--gap-4)) calc(-1 * var(--gap-3));
    }
  `,
})
export class ProjectFigures {
  private readonly texts = inject(Texts);
  readonly project = input.required<Project>();

  /**
   * A fraction from 0 to 1, which the template multiplies by 100 for the width: '0.45' gives 45%,
   * and 1.2 is cut to 1 and fills the bar. A missing value or one that is no number becomes 0
   * first, because NaN would pass through both min and max.
   */
  protected readonly share = computed(() =>
    Math.min(1, Math.max(0, Number(this.project().percent_circle) || 0)),
  );
  /**
   * The heading of a strip is also its track key in the template, so no two strips may share one.
   */
  protected readonly strips = computed(() => {
    const { billing_type, hours, expenses } = this.project();
    // Either of the two billing types by hours is enough. With any other type the list below
    // starts with the expenses.
    const isByHours = [PROJECT_HOURS, TASK_HOURS].some((type) => sameId(type, billing_type));
    return [
      ...(isByHours ? [{ heading: 'hours', tiles: this.sharesOf('logged', hours) } as const] : []),
      { heading: 'expenses', tiles: this.sharesOf('total', expenses) } as const,
    ];
  });

  /**
   * Puts the whole in front of its three parts, with one word serving as both field and label:
   * 'logged' gives logged, billable, billed and unbilled, while 'total' leads the same three for
   * expenses. Figures that are null or missing yield undefined for every field instead of
   * throwing.
   */
  private sharesOf(whole: 'logged' | 'total', figures?: Partial<Record<string, string>> | null) {
    const shown = [[whole, whole, 'draft'] as const, ...SHARES];
    return tilesOf(this.texts, shown, (field) => figures?.[field]);
  }
}
