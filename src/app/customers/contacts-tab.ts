import { inject } from '@angular/core';
import { isOn, sameId } from '../core/values';
import { answerTo } from '../records/api/answers';
import type { ListTab } from '../records/view/list-tab';
import type { OpenedRecord } from '../records/view/opened-record';
import { Overlays } from '../records/overlays';
import { RecordList } from '../records/list/record-list';
import { Screens } from '../records/screens';
import type { Contact } from './contact';
import { ContactApiService } from './contact-api.service';
import { ContactListCard } from './contact-list-card';
import type { Customer } from './customer';
import { CUSTOMER } from './customer-kind';

/** A customer's people. Their editor lies over the customer. */
export function contactsOf(customer: OpenedRecord<Customer>): ListTab {
  const api = inject(ContactApiService);
  const overlays = inject(Overlays);
  const screens = new Screens(CUSTOMER);
  const list = new RecordList<Contact>({
    api,
    key: 'id',
    within: () => ({ userid: customer.id() }),
    isTab: true,
  });

  async function addEditContact(row?: Contact): Promise<void> {
    const contact = row && (await withRights(row));
    if ((row && !contact) || screens.isLeft) return;
    return overlays.over(() => import('./create-contact.page').then((m) => m.CreateContactPage), {
      userid: customer.id(),
      contact,
      changed: (id?: Contact['id']) => void readAnew(id),
    });
  }

  /** A row may come without the contact's rights. Saved from there, they would all be taken away. */
  async function withRights(row: Contact): Promise<Contact | undefined> {
    const isWhole = row.permissions !== undefined;
    return isWhole ? list.latest(row) : answerTo(list.veiled(api.get(row.id)));
  }

  async function readAnew(id?: Contact['id']): Promise<void> {
    // The customer carries the primary contact's name and address.
    void customer.showSaved();
    const now = id && (await answerTo(api.get(id)));
    if (!now) return list.showSaved();
    list.put(now);
    if (isOn(now.is_primary)) dropFormerPrimary(now);
  }

  /** A customer has one. The former one's next save would make it that again, had its row not changed. */
  function dropFormerPrimary(primary: Contact): void {
    for (const { id, is_primary } of list.rows()) {
      if (isOn(is_primary) && !sameId(id, primary.id)) list.change(id, { is_primary: 0 });
    }
  }

  return {
    value: 'contacts',
    label: 'customer_contacts',
    list,
    card: ContactListCard,
    settings: { write: addEditContact },
    isAvatar: true,
    add: { label: 'new_contact', feature: 'contacts', open: () => addEditContact() },
  };
}
