import type { ModalController } from '@ionic/angular/modal-controller';
import type { Id } from '../core/values';
import { openModal } from '../records/sheets';
import type { Status } from '../records/statuses';

/** What narrows a list of documents. The empty text stands for a choice that nobody has made yet. */
export interface DocumentFilters {
  status: number[] | '';
  sale_agent: Id[] | '' | null;
}

export const NO_FILTERS: DocumentFilters = { status: '', sale_agent: '' };

/** Opens the filters; nothing comes back when the user leaves them without applying. */
export async function chooseFilters(
  modals: ModalController,
  statuses: Status[],
  appliedFilters: object,
): Promise<DocumentFilters | undefined> {
  const { FiltersPage } = await import('./filters.page');
  const sheet = { component: FiltersPage, componentProps: { statuses, appliedFilters } };
  return openModal<DocumentFilters>(modals, sheet);
}
