import type { ModalController } from '@ionic/angular/modal-controller';
import { omit } from '../records/encoding';
import { openModal } from '../records/sheets';

type Choices = unknown[] | string | null;

/** What narrows the list of customers: their state, their groups, and the records that they have. */
export interface CustomerFilters {
  active?: string | null;
  groups_in: Choices;
  invoice_statuses: Choices;
  estimate_statuses: Choices;
  project_statuses: Choices;
  proposal_statuses: Choices;
}

export const NO_FILTERS: CustomerFilters = {
  groups_in: '',
  invoice_statuses: '',
  estimate_statuses: '',
  project_statuses: '',
  proposal_statuses: '',
};

/** Opens the filters; nothing comes back when the user leaves them without applying. */
export async function chooseFilters(
  modals: ModalController,
  appliedFilters: object,
): Promise<CustomerFilters | undefined> {
  const { FiltersPage } = await import('./filters.page');
  const sheet = { component: FiltersPage, componentProps: { appliedFilters } };
  const chosen = await openModal<CustomerFilters>(modals, sheet);
  return chosen && withoutAll(chosen);
}

/** The server knows no "all": it wants no state then. */
export const withoutAll = (chosen: CustomerFilters): CustomerFilters =>
  chosen.active && chosen.active !== 'all' ? chosen : omit(chosen, 'active');
