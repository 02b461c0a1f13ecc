import { ChangeDetectionStrategy, Component, contentChild, inject, input } from '@angular/core';
import { AuthenticationService } from '../../core/authentication.service';
import { SettingsHelper } from '../../core/settings-helper';
import { type TextKey, TextPipe } from '../../core/texts';
import { AddButton } from './add-button';
import { ListHeader } from './list-header';
import type { RecordList } from './record-list';
import { RecordListComponent, RowOf } from './record-list.component';
import { Screens } from '../screens';

/**
 * The list screen of a kind. The kind gives its row card, and its summary if there is one:
 * `<app-list-screen …><app-summary … /><its-card *appRowOf="list; let row" … /></app-list-screen>`
 */
@Component({
  selector: 'app-list-screen',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [AddButton, ListHeader, RecordListComponent, TextPipe],
  // The kit slides pages in: it has to take this for the page itself. The title as the template writes it would
  // come up under the mouse.
  host: { class: 'ion-page', '[attr.title]': 'null' },
  template: `
    <app-list-header [title]="title() | text" [list]="list()">
      <ng-content select="app-summary" />
    </app-list-header>
    <app-record-list [list]="list()" [row]="row()" [isAvatar]="isAvatar()">
      @if (canAdd()) {
        <app-add-button [label]="add()!" (click)="screens.create()" />
      }
    </app-record-list>
  `,
})
export class ListScreen<T extends object> {
  private readonly session = inject(AuthenticationService);
  readonly title = input.required<TextKey>();
  readonly list = input.required<RecordList<T>>();
  /** What the button is called that writes a new record. */
  readonly add = input<TextKey>();
  /** What the CRM gives the right to add for, where that isn't the kind. */
  readonly addFeature = input<string>();
  /** Some kinds may be added to by everybody. */
  readonly isOpenToAll = input(false);
  /** Whether the rows begin with a picture of somebody. */
  readonly isAvatar = input(false);
  protected readonly row = contentChild.required<RowOf<T>>(RowOf);
  protected readonly screens = new Screens<T>(() => this.list().kind!);

  constructor() {
    // The rows' dates and amounts are written as the CRM does it.
    void inject(SettingsHelper).settled();
  }

  ngOnInit(): void {
    void this.list().open();
  }

  protected canAdd(): boolean {
    const feature = this.addFeature() ?? this.list().kind!.feature;
    return !!this.add() && (this.isOpenToAll() || this.session.hasPermission(feature, 'create'));
  }
}
