/*
 * Builds the contacts tab and the invoices tab of one customer, each around a list narrowed to
 * that customer. Saving a contact loads the customer again and then either reloads the contacts,
 * for a new one, or fetches the changed contact and replaces its row. Both tabs share the caller's
 * isSearching signal.
 */
import { inject, type WritableSignal } from '@angular/core';
import { ModalController } from '@ionic/angular/modal-controller';
import { firstValueFrom } from 'rxjs';
import { AnimationService } from '../core/animation.service';
import { isOn, sameId } from '../core/values';
import { InvoiceApiService } from '../invoices/invoice-api.service';
import { ListCardComponent as InvoiceCard } from '../invoices/invoice-list-card';
import { editInvoice } from '../invoices/open-invoice';
import type { ListTab } from '../records/list-tab';
import type { OpenedRecord } from '../records/opened-record';
import { RecordList } from '../records/record-list';
import type { Contact } from './contact';
import { ContactApiService } from './contact-api.service';
import { ContactListCard } from './contact-list-card';
import type { Customer } from './customer';
import { writeContact } from './write-contact';

/** The tabs that list what belongs to a customer. */
export function customerTabs(
  userid: string,
  customer: OpenedRecord<Customer>,
  isSearching: WritableSignal<boolean>,
): ListTab[] {
  // inject works only in an injection context, so customerTabs has to be called in one. The press
  // handlers run later and use what is fetched here.
  const modals = inject(ModalController);
  const animations = inject(AnimationService);
  const contactApi = inject(ContactApiService);
  const contacts = new RecordList({
    api: contactApi,
    key: 'id',
    filters: { userid },
    isTab: true,
    isSearching,
  });

  const invoices = new RecordList({
    api: inject(InvoiceApiService),
    key: 'id',
    kind: 'invoice',
    filters: { clientid: userid },
    takesIn: ({ clientid }) => sameId(clientid, userid),
    isTab: true,
    isSearching,
  });

  async function write(contact?: Contact): Promise<void> {
    // An editor closed without saving ends here, and nothing is loaded.
    if (!(await writeContact(modals, animations, { userid, contact }))) return;
    // The customer carries the primary contact's name and address.
    void customer.load();
    if (!contact) return contacts.reloadLast();
    // A failed fetch becomes undefined: the contact is saved, but its row stays as it was.
    const saved = await firstValueFrom(contactApi.get(contact.id)).catch(() => undefined);
    if (!saved) return;
    contacts.change(contact.id, saved);
    if (isOn(saved.is_primary)) dropFormerPrimary(saved);
  }

  /** A customer has one. The former one's next save would make it that again, had its row not changed. */
  function dropFormerPrimary(primary: Contact): void {
    // The saved contact's own row is already marked primary by now, so it is left out. If 3 was
    // primary and 5 has just become it, this finds 3.
    const former = contacts
      .rows()
      .find(({ id, is_primary }) => isOn(is_primary) && !sameId(id, primary.id));
    if (former) contacts.change(former.id, { is_primary: 0 });
  }

  return [
    {
      value: 'contacts',
      label: 'customer_contacts',
      list: contacts,
      card: ContactListCard,
      settings: { write },
      isAvatar: true,
      add: { label: 'new_contact', feature: 'contacts', open: () => write() },
    },
    {
      value: 'invoices',
      label: 'invoices',
      list: invoices,
      card: InvoiceCard,
      settings: { isModal: true, type: 'customer' },
      add: {
        label: 'new_invoice',
        feature: 'invoices',
        // The customer is read on the press, not when the tabs are built.
        open: () => editInvoice(modals, animations, { client: customer.record() }),
      },
    },
  ];
}
