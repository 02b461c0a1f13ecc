/*
 * Builds the empty invoice form and turns a stored invoice into values for it. The keys valuesOf
 * returns go by the names of the controls, but clientid, project_id, task_select and custom_fields
 * are left out, so its result suits patchValue, while setValue would throw over the missing ones.
 * The controls currency and cycles start disabled, and Angular leaves disabled controls out of the
 * form's value, so only getRawValue has them as long as nobody enables them. A new control that
 * should show stored data needs its line in both functions.
 */
import { FormControl, FormGroup, Validators } from '@angular/forms';
import type { DateTimePipe } from '../core/formats/pipes';
import { type Id, isOn, sameId } from '../core/values';
import { toLineBreaks } from '../records/encoding';
import { required, text, tick } from '../records/fields/controls';
import { fieldDate } from '../records/fields/date-field';
import { billingAddress, shippingAddress } from '../sales/document-form';
import type { QuantityKind } from '../sales/line-fields';
import type { DiscountType } from '../sales/totals';
import { allowedModes, type Invoice, STATUS_DRAFT } from './invoice';

/** The fields in the order in which the server reads them. */
export const invoiceForm = () =>
  new FormGroup({
    clientid: new FormControl<Id | null>(null, Validators.required),
    project_id: new FormControl<Id | null>(''),
    number: required(''),
    date: required(''),
    duedate: text(),
    cancel_overdue_reminders: tick(),
    allowed_payment_modes: new FormControl<Id[]>([], {
      nonNullable: true,
      validators: Validators.required,
    }),
    currency: new FormControl<Id | null>({ value: null, disabled: true }),
    sale_agent: new FormControl<Id | null>(''),
    recurring: new FormControl<number | string>(0, { nonNullable: true }),
    repeat_every_custom: new FormControl<number | string | null>(''),
    repeat_type_custom: text('day'),
    cycles: new FormControl<number | string | null>({ value: 0, disabled: true }),
    discount_type: new FormControl<DiscountType>('', { nonNullable: true }),
    adminnote: text(),
    task_select: text(),
    show_quantity_as: new FormControl<QuantityKind>('1', { nonNullable: true }),
    adjustment: new FormControl<number | string | null>(0),
    clientnote: text(),
    terms: text(),
    ...billingAddress(),
    include_shipping: tick(),
    show_shipping_on_invoice: tick(),
    ...shippingAddress(),
    tags: text(),
    custom_fields: new FormGroup({ invoice: new FormGroup({}) }),
  });

/**
 * Compares through sameId because an Id may come as text as well as a number, which a plain ===
 * would tell apart.
 */
export const isDraft = (invoice: Invoice): boolean => sameId(invoice.status, STATUS_DRAFT);

/** A stored invoice as its editor shows it. */
export function valuesOf(invoice: Invoice, dates: DateTimePipe) {
  // Gaps are filled with ??, so only null and undefined give way to a default and a stored 0 or
  // '0' stays. A draft puts the word DRAFT into the number control, and that is what anyone
  // reading the form gets for it. The interval is either the word 'custom' or a number: '3'
  // becomes 3, while a missing or unreadable one turns into NaN and then 0, the value a new form
  // starts with. Flags pass through isOn to suit the ticks.
  return {
    number: isDraft(invoice) ? 'DRAFT' : invoice.number,
    date: fieldDate(dates, invoice.date, 'date'),
    duedate: fieldDate(dates, invoice.duedate ?? '', 'date'),
    cancel_overdue_reminders: isOn(invoice.cancel_overdue_reminders),
    allowed_payment_modes: allowedModes(invoice),
    currency: invoice.currency,
    sale_agent: invoice.sale_agent ?? '',
    recurring: invoice.recurring === 'custom' ? 'custom' : Number(invoice.recurring) || 0,
    repeat_every_custom: invoice.repeat_every_custom ?? '',
    repeat_type_custom: invoice.repeat_type_custom ?? 'day',
    cycles: invoice.cycles ?? 0,
    discount_type: invoice.discount_type ?? '',
    adminnote: toLineBreaks(invoice.adminnote),
    show_quantity_as: (invoice.show_quantity_as ?? '1') as QuantityKind,
    adjustment: invoice.adjustment ?? 0,
    clientnote: toLineBreaks(invoice.clientnote),
    terms: toLineBreaks(invoice.terms),
    billing_street: toLineBreaks(invoice.billing_street),
    billing_city: invoice.billing_city ?? '',
    billing_state: invoice.billing_state ?? '',
    billing_zip: invoice.billing_zip ?? '',
    billing_country: invoice.billing_country ?? '',
    include_shipping: isOn(invoice.include_shipping),
    show_shipping_on_invoice: isOn(invoice.show_shipping_on_invoice),
    shipping_street: toLineBreaks(invoice.shipping_street),
    shipping_city: invoice.shipping_city ?? '',
    shipping_state: invoice.shipping_state ?? '',
    shipping_zip: invoice.shipping_zip ?? '',
    shipping_country: invoice.shipping_country ?? '',
    tags: invoice.tags ?? '',
  };
}
