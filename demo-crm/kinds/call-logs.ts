import type { Kind } from '../kind.ts';
import { calls } from '../past/calls.ts';
import { recordingOf } from '../recordings.ts';

const path = 'v3/custom_api/ai_lead_manager/call_logs';

/** What the voice assistant, an add-on of the CRM, has talked about with leads. */
export const call_logs: Kind = {
  feature: 'leads',
  path,
  searchPath: path,
  offers: ['search'],
  search: ['from_number', 'to_number', 'summary'],
  seed: calls,
  show: (crm) => (row) => ({ ...row, recording_url: recordingOf(crm, row) }),
};
