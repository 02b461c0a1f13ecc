/*
 * Shows the open and the finished to-dos and lets the staff member add, edit, tick and delete
 * them. It keeps no list of its own: the rows come in as inputs, and after a change the parent is
 * told by an event to bring them up to date. Adding, editing and ticking end in changed, with
 * isLoading set until the new rows are there, while deleting hands over the one row that has gone.
 */
import { ChangeDetectionStrategy, Component, inject, input, model, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TavAlertService } from '../../core/alert.service';
import { TextPipe } from '../../core/texts';
import { answerTo } from '../../records/api/answers';
import { toLineBreaks } from '../../records/api/encoding';
import { Overlays } from '../../records/overlays';
import { isAccepted } from '../../records/api/requests';
import { SwipeRow } from '../../records/list/swipe-row';
import { TavLoaderComponent } from '../../records/pieces/tav-loader.component';
import type { Todo } from '../dashboard/dashboard';
import { DashboardApiService } from '../dashboard/dashboard-api.service';
import { TodoApiService } from './todo-api.service';

/** How to come by a to-do as it is by now. Nothing when it has gone. */
export type LatestTodo = (shown: Todo) => Promise<Todo | undefined>;

/** What the staff member means to do, and what is done. */
@Component({
  selector: 'app-todo-box',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonButton, IonIcon, SwipeRow, TavLoaderComponent, TextPipe],
  host: { class: 'card' },
  templateUrl: './todo-box.html',
  styleUrl: './todo-box.css',
})
export class TodoBox {
  private readonly dashboard = inject(DashboardApiService);
  private readonly api = inject(TodoApiService);
  private readonly alerts = inject(TavAlertService);
  private readonly overlays = inject(Overlays);

  readonly todo = input.required<readonly Todo[]>();
  readonly todos_finished = input.required<readonly Todo[]>();
  readonly latest = input.required<LatestTodo>();
  /** Ends with the answer that `changed` asks for. */
  readonly isLoading = model.required<boolean>();
  readonly changed = output();
  readonly deleted = output<Todo>();

  /** On the screen a line break is a blank like any other. */
  protected readonly textOf = ({ description }: Todo) => toLineBreaks(description);

  protected async addEditTodo(todo?: Todo): Promise<void> {
    const editor = () => import('./create.page').then((m) => m.CreatePage);
    // The editor is given what latest brings and not the row on show, which may be out of date.
    // For a new to-do the && yields undefined, so latest is not called at all. A sheet that closes
    // without true ends the method here, and nothing is asked for again.
    if (!(await this.overlays.sheet<true>(editor, { todo: todo && this.latest()(todo) }))) return;
    // Set before the event goes out, since nothing in this method clears it again: that is left to
    // whoever handles changed.
    this.isLoading.set(true);
    this.changed.emit();
  }

  protected async changeTodoStatus({ todoid }: Todo, status: 0 | 1): Promise<void> {
    this.isLoading.set(true);
    // Without an answer there is no changed event, and so no reload that would end the loading
    // state. That is why the flag is cleared here and only here.
    if (await answerTo(this.dashboard.changeTodoStatus(todoid, status))) this.changed.emit();
    else this.isLoading.set(false);
  }

  protected async deleteTodo(todo: Todo): Promise<void> {
    if (!(await this.alerts.deleteAlertMessage())) return;
    const answer = await answerTo(this.api.delete(todo.todoid));
    // A deletion that was not accepted emits nothing, so the parent keeps its rows as they are.
    if (isAccepted(answer)) this.deleted.emit(todo);
  }
}
