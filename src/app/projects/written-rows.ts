import { inject } from '@angular/core';
import type { LateScreen } from '../records/kind';
import type { OpenedRecord } from '../records/view/opened-record';
import { Overlays, type SheetStops } from '../records/overlays';
import type { RecordList } from '../records/list/record-list';
import type { Project } from './project';

/** Rows of a project that are written in a sheet over it. What is written may change the project, too. */
export function writerOf<T extends object>(
  project: OpenedRecord<Project>,
  list: RecordList<T>,
  sheet: LateScreen,
  stops: SheetStops,
): (row?: T) => Promise<void> {
  const overlays = inject(Overlays);
  return async (row) => {
    const inputs = { project_id: project.id(), row: row && list.latest(row) };
    if (!(await overlays.sheet<true>(sheet, inputs, stops))) return;
    void project.showSaved();
    await list.showSaved();
  };
}
