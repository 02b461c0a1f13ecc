/*
 * Shows the projects as a list with a strip of status counts above it. The page makes one
 * RecordList, gives it to the screen and passes it on to each card, so rows and screen work on the
 * same list. The tiles are built from the project summary of the common API, not from the rows
 * that are loaded.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { CommonApiService } from '../core/common-api.service';
import { Texts } from '../core/texts';
import { ListScreen } from '../records/list/list-screen';
import { RecordList } from '../records/list/record-list';
import { RowOf } from '../records/list/record-list.component';
import { Summary, summaryFrom } from '../records/list/summary';
import { statusTiles } from '../records/pieces/tiles';
import { ProjectApiService } from './project-api.service';
import { PROJECT } from './project-kind';
import { ListCardComponent } from './project-list-card';
import { ProjectStatuses } from './project-statuses';

@Component({
  selector: 'app-list',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ListCardComponent, ListScreen, RowOf, Summary],
  template: `
    <app-list-screen title="projects" add="new_project" [list]="list">
      <app-summary [tiles]="summary.tiles()" />
      <app-project-list-card *appRowOf="list; let project" [record]="project" [list]="list" />
    </app-list-screen>
  `,
})
export class ListPage {
  private readonly texts = inject(Texts);
  protected readonly list = new RecordList({
    api: inject(ProjectApiService),
    kind: PROJECT,
    choices: {
      fields: [
        { name: 'status', label: 'status', chips: ProjectStatuses.get_statuses(), none: [] },
      ],
    },
  });
  /**
   * The callback uses the texts, so their field stays declared above this one: fields are filled
   * in the order they are written.
   */
  protected readonly summary = summaryFrom(inject(CommonApiService).projects_summary, (counts) =>
    statusTiles(this.texts, ProjectStatuses, counts),
  );
}
