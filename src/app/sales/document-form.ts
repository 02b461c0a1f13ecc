import { FormControl, Validators } from '@angular/forms';
import type { DateTimePipe } from '../core/formats/pipes';
import { type Id, isOn } from '../core/values';
import { noteIn, toLineBreaks } from '../records/api/encoding';
import { amount, id, required, text, tick } from '../records/fields/controls';
import type { StoredDocument } from './document-lines';
import type { QuantityKind } from './line-fields';
import type { DiscountType } from './totals';

/** The controls that a document's form begins with. A form's order is that in which the server reads it. */
export const firstControls = () => ({
  clientid: new FormControl<Id | null>(null, Validators.required),
  /** The empty text while no project was ever chosen, null once one was taken away. */
  project_id: new FormControl<Id | null>(''),
  number: required(''),
  date: required(''),
});

/** It follows from the customer: shown, sent, and not to be changed. */
export const currencyControl = () =>
  new FormControl<Id | null>({ value: null, disabled: true }, Validators.required);
/** Whatever nobody has ticked or unticked yet travels as 0 in most documents. */
export const untouchedTick = () => new FormControl<boolean | 0>(0, { nonNullable: true });
export const discountControl = () => new FormControl<DiscountType>('', { nonNullable: true });

/** What every document has for its lines. */
export const lineControls = () => ({
  show_quantity_as: new FormControl<QuantityKind>('1', { nonNullable: true }),
  adjustment: amount(0),
});

const billingAddress = () => ({
  billing_street: text(),
  billing_city: text(),
  billing_state: text(),
  billing_zip: text(),
  billing_country: id(),
});

const shippingAddress = () => ({
  shipping_street: text(),
  shipping_city: text(),
  shipping_state: text(),
  shipping_zip: text(),
  shipping_country: id(),
});

/** The controls that a document ends with which bills a customer; one of them has the document's name. */
export const lastControls = <N extends string>(name: N) => ({
  ...lineControls(),
  clientnote: text(),
  terms: text(),
  ...billingAddress(),
  include_shipping: tick(),
  ...({ [shippingFlag(name)]: tick() } as Record<ShippingFlag<N>, FormControl<boolean>>),
  ...shippingAddress(),
});

export type ShippingFlag<N extends string> = `show_shipping_on_${N}`;
/** Whether the customer sees where the goods go. */
export const shippingFlag = <N extends string>(name: N): ShippingFlag<N> =>
  `show_shipping_on_${name}`;

/** What the editors of all documents read of a stored one. Each has some of these. */
export interface EditableDocument extends StoredDocument {
  number?: string;
  date?: string | null;
  currency?: Id;
  sale_agent?: Id | null;
  reference_no?: string | null;
  adminnote?: string | null;
  show_quantity_as?: Id;
  clientnote?: string | null;
  terms?: string | null;
  billing_street?: string | null;
  billing_city?: string | null;
  billing_state?: string | null;
  billing_zip?: string | null;
  billing_country?: Id | null;
  include_shipping?: unknown;
  shipping_street?: string | null;
  shipping_city?: string | null;
  shipping_state?: string | null;
  shipping_zip?: string | null;
  shipping_country?: Id | null;
  tags?: string | null;
}

/** A stored document as its form holds it. A form takes of it what it has controls for. */
export function storedValues(document: EditableDocument, dates: DateTimePipe) {
  return {
    number: document.number ?? '',
    date: dates.transform(document.date),
    currency: document.currency,
    sale_agent: document.sale_agent ?? '',
    reference_no: document.reference_no ?? '',
    discount_type: document.discount_type ?? '',
    adminnote: toLineBreaks(document.adminnote),
    show_quantity_as: String(document.show_quantity_as ?? '1') as QuantityKind,
    adjustment: document.adjustment ?? 0,
    clientnote: toLineBreaks(noteIn(document.clientnote)),
    terms: toLineBreaks(noteIn(document.terms)),
    billing_street: toLineBreaks(document.billing_street),
    billing_city: document.billing_city ?? '',
    billing_state: document.billing_state ?? '',
    billing_zip: document.billing_zip ?? '',
    billing_country: document.billing_country ?? '',
    include_shipping: isOn(document.include_shipping as string),
    shipping_street: toLineBreaks(document.shipping_street),
    shipping_city: document.shipping_city ?? '',
    shipping_state: document.shipping_state ?? '',
    shipping_zip: document.shipping_zip ?? '',
    shipping_country: document.shipping_country ?? '',
    tags: document.tags ?? '',
  };
}
