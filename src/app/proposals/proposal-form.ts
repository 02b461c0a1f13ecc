import { FormControl, FormGroup, Validators } from '@angular/forms';
import type { Id } from '../core/values';
import { customFieldsOf, email, id, required, text } from '../records/fields/controls';
import { currencyControl, discountControl, lineControls } from '../sales/document-form';
import type { Proposal } from './proposal';
import { STATUS_DRAFT } from './proposal-statuses';

/** The fields in the order in which the server reads them. */
export const proposalForm = () =>
  new FormGroup({
    subject: required(''),
    rel_type: required<Proposal['rel_type'] | ''>(''),
    rel_id: new FormControl<Id | null>(null, Validators.required),
    date: required(''),
    open_till: text(),
    currency: currencyControl(),
    discount_type: discountControl(),
    allow_comments: new FormControl<boolean | ''>('', { nonNullable: true }),
    status: new FormControl<Id>(STATUS_DRAFT, { nonNullable: true }),
    assigned: id(),
    proposal_to: required(''),
    email: email(),
    phone: text(),
    ...lineControls(),
    address: text(),
    city: text(),
    state: text(),
    zip: text(),
    country: id(),
    custom_fields: customFieldsOf('proposal'),
    /** The empty text while no project was ever chosen, null once one was taken away. */
    project_id: new FormControl<Id | null>(''),
    tags: text(),
  });

export type ProposalForm = ReturnType<typeof proposalForm>;
