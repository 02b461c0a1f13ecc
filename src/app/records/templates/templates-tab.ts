/*
 * Builds the templates tab of a record screen: the list, its row card and the add button. Adding
 * and editing both end in `write`, which opens the editor in a sheet and refreshes the list after
 * a save.
 */
import { inject } from '@angular/core';
import type { Observable } from 'rxjs';
import type { Id } from '../../core/values';
import type { ListTab } from '../view/list-tab';
import type { OpenedRecord } from '../view/opened-record';
import { LARGE_SHEET, Overlays } from '../overlays';
import type { ApiResult } from '../api/record-api.service';
import { RecordList } from '../list/record-list';
import { inOneAnswer } from '../view/rows-within';
import { type Template, TemplateApiService, type TemplateOwner } from './template-api.service';
import { TemplateListCard } from './template-list-card';

/** The formatted texts that are kept with a record. */
export function templatesOf<T extends object>(
  opened: OpenedRecord<T>,
  rel_type: TemplateOwner,
  /** Some kinds take them away through a call of their own. */
  remove?: (id: Id) => Observable<ApiResult>,
): ListTab {
  // `inject` needs an injection context, so this function has to be called while the screen is
  // being constructed, not from a later callback.
  const api = inject(TemplateApiService);
  const overlays = inject(Overlays);
  const list = new RecordList<Template>({
    api: {
      // Those of a proposal are asked for all at once.
      ...(rel_type === 'proposals'
        ? inOneAnswer(({ filters }) => api.search({ filters }))
        : { search: (query) => api.search(query) }),
      delete: remove ?? ((id) => api.delete(id)),
    },
    key: 'id',
    // A function, so that the id is read when the list asks for it and not when the tab is built.
    within: () => ({ rel_type, rel_id: opened.id() }),
    isTab: true,
  });
  async function write(template?: Template): Promise<void> {
    const isSaved = await overlays.sheet<true>(
      () => import('./create-template.page').then((m) => m.CreateTemplatePage),
      { rel_type, rel_id: opened.id(), template: template && list.latest(template) },
      LARGE_SHEET,
    );
    // A sheet that was merely closed gives no result, and the list stays as it is.
    if (isSaved) await list.showSaved();
  }
  // `add.open` is called with the tab's list, so it must not be `write` itself, which would take
  // that list for a template to edit.
  return {
    value: 'templates',
    label: 'templates',
    list,
    card: TemplateListCard,
    settings: { write },
    add: { label: 'add_template', feature: 'templates', open: () => write() },
    isPlain: true,
  };
}
