import type { ModalController } from '@ionic/angular/modal-controller';
import type { AnimationService } from '../core/animation.service';
import type { Id } from '../core/values';
import type { Customer } from '../customers/customer';
import { openModal, openOver } from '../records/sheets';
import type { Invoice } from './invoice';

/** Shows an invoice over another screen. */
export async function openInvoice(
  modals: ModalController,
  animations: AnimationService,
  invoiceId: Id,
  invoiceInfo?: Invoice,
): Promise<void> {
  const { ViewPage } = await import('./view.page');
  const componentProps = { invoiceId, invoiceInfo, type: 'modal' };
  await openOver(modals, animations, { component: ViewPage, componentProps });
}

/** Writes an invoice over another screen: a new one, for a customer perhaps, or one that exists. */
export async function editInvoice(
  modals: ModalController,
  animations: AnimationService,
  about: { invoiceId?: Id; client?: Customer },
): Promise<void> {
  const { CreatePage } = await import('./create.page');
  const componentProps = { invoiceId: about.invoiceId, client: about.client, type: 'modal' };
  await openOver(modals, animations, { component: CreatePage, componentProps });
}

/** Records money that an invoice has brought; true when the server has taken it. */
export async function recordPayment(modals: ModalController, invoice: Invoice): Promise<boolean> {
  const { CreatePaymentPage } = await import('./create-payment.page');
  const sheet = { component: CreatePaymentPage, componentProps: { invoice } };
  return !!(await openModal<true>(modals, sheet));
}

/** Mails an invoice to its customer's contacts; true when it is on its way. */
export async function sendInvoice(modals: ModalController, invoice: Invoice): Promise<boolean> {
  const { InvoiceSendToClientPage } = await import('./invoice-send-to-client.page');
  const sheet = { component: InvoiceSendToClientPage, componentProps: { invoice } };
  return !!(await openModal<true>(modals, sheet));
}
