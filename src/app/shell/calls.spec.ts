/*
 * Checks service methods against the HTTP requests they should send. The title of a row is its
 * expectation too: method and path are cut out of it. Each call runs against Angular's testing
 * backend, which catches the request and gives a prepared answer, and the test then compares the
 * body, the result and the notices shown.
 */
import { HttpTestingController } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { firstValueFrom, type Observable } from 'rxjs';
import { requestProviders } from '../../testing/requests';
import { ContractApiService } from '../contracts/contract-api.service';
import { SettingsHelper } from '../core/settings-helper';
import { TavToastService } from '../core/toast.service';
import { EstimateApiService } from '../estimates/estimate-api.service';
import { NotificationApiService } from '../home/notifications/notification-api.service';
import { LeadApiService } from '../leads/lead-api.service';
import { MilestoneApiService } from '../projects/milestone-api.service';
import { ProjectApiService } from '../projects/project-api.service';
import { ProposalApiService } from '../proposals/proposal-api.service';
import { AttachFileApiService } from '../records/attachments/attach-file-api.service';
import { TemplateApiService } from '../records/templates/template-api.service';
import { TaskApiService } from '../tasks/task-api.service';
import { TicketApiService } from '../tickets/ticket-api.service';

/** The calls that no screen makes, and that no browser test comes by for that reason. */

const of = TestBed.inject;
const file = new File(['%PDF'], 'Plan.pdf');
const ROWS = [{ id: 7 }];
const DONE = { status: true, message: 'Done.' };

/**
 * What a row expects beyond its title. Left out, these mean no body, a single answer instead of a
 * list, and no notice.
 */
interface Expected {
  body?: object;
  isList?: boolean;
  isTold?: boolean;
}

// The calls are wrapped in functions because a service may only be injected once the test has set
// up its providers; a bare call would run while the table is being built.
it.each<[string, () => Observable<unknown>, Expected]>([
  ['GET notifications/7', () => of(NotificationApiService).get(7), { isList: true }],
  ['DELETE estimates/7', () => of(EstimateApiService).delete(7), { isTold: true }],
  [
    'DELETE estimates/activity/7',
    () => of(EstimateApiService).deleteEstimateActivity(7),
    { isTold: true },
  ],
  [
    'POST proposals/attachment/7',
    () => of(ProposalApiService).addAttachment(7, file),
    { body: [['file', file]] },
  ],
  ['DELETE proposals/attachment/7', () => of(ProposalApiService).deleteAttachment(7), {}],
  [
    'GET proposals/attachment/visible_to_customer/7/0',
    () => of(ProposalApiService).visibleToCustomerStatus(7, 0),
    {},
  ],
  [
    'GET attachment/visible_to_customer/7/1',
    () => of(AttachFileApiService).visibleToCustomerStatus(7, 1),
    {},
  ],
  ['GET templates/7', () => of(TemplateApiService).get(7), {}],
  ['GET leads/pdf/7?output_type=S', () => of(LeadApiService).getPDF(7), {}],
  ['GET projects/discussions/7', () => of(ProjectApiService).getDiscussions('7'), { isList: true }],
  [
    'GET milestones/search?search=R%26D',
    () => of(MilestoneApiService).getRelatedMilestoneData('R&D'),
    { isList: true },
  ],
  ['GET tasks/files/7', () => of(TaskApiService).getFiles(7), { isList: true }],
  ['GET tickets/files/7', () => of(TicketApiService).getFiles(7), { isList: true }],
  [
    'POST tickets/files/7',
    () => of(TicketApiService).uploadFile(7, file),
    { body: [['file', file]] },
  ],
  ['DELETE tickets/files/7', () => of(TicketApiService).deleteFile(7), {}],
  ['GET contracts/template/7', () => of(ContractApiService).getTemplates(7), {}],
  [
    'POST contracts/template',
    () => of(ContractApiService).addTemplate({ name: 'Terms' }),
    { body: [['name', 'Terms']] },
  ],
  [
    'PUT contracts/template/7',
    () => of(ContractApiService).updateTemplate(7, { name: 'Terms' }),
    { body: { name: 'Terms' } },
  ],
])('%s', async (line, call, { body = null, isList, isTold }) => {
  // Made anew for each row, so that no notice of an earlier one is counted.
  const show = vi.fn();
  TestBed.configureTestingModule({
    providers: [
      ...requestProviders,
      { provide: SettingsHelper, useValue: { current: () => undefined } },
      { provide: TavToastService, useValue: { show } },
    ],
  });
  // Subscribing sends the request. Waiting for it here would never end, as the answer is only
  // given by the flush below.
  const answered = firstValueFrom(call());
  const [method, path] = line.split(' ');
  // Fails unless exactly one request fits. The address is compared with its query, so "R&D" has to
  // arrive as R%26D.
  const sent = of(HttpTestingController).expectOne({ method, url: `/vandrix/v1/${path}` });
  const parts: unknown = sent.request.body;
  // A form shows no entries to a comparison, so it is spread into pairs such as ['name', 'Terms'].
  // Other bodies are compared as they are, and a request without one has null.
  expect(parts instanceof FormData ? [...parts] : parts).toEqual(body);
  const answer = isList ? ROWS : DONE;
  sent.flush(answer);
  // The service has to pass the answer on unchanged, be it the rows or the single object.
  expect(await answered).toEqual(answer);
  // The whole list of calls is compared: a second notice fails the test, and so does any notice in
  // a row that expects none.
  expect(show.mock.calls).toEqual(isTold ? [['Done.', 'success']] : []);
});
