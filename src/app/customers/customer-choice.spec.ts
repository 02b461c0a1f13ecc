/*
 * Checks how customers and projects are looked up for other records, against a fake HTTP backend.
 * It covers three things: a failed search is told apart from an empty one, a record's own project
 * is offered, and projectOf copes with the shapes in which a project arrives.
 */
import { HttpTestingController } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { FormGroup } from '@angular/forms';
import { TavToastService } from '../core/toast.service';
import { requestProviders } from '../../testing/requests';
import type { LookUp } from '../records/fields/choice';
import { RecordChoices } from '../records/fields/record-choices';
import { CustomerApiService } from './customer-api.service';
import { CustomerChoice, projectOf } from './customer-choice';

const byCompany = { value: 'userid', text: 'company' } as const;

/**
 * Providers must be configured before make runs, as CustomerChoice calls inject() while it is
 * constructed.
 */
const inApp = <T>(make: () => T): T => {
  TestBed.configureTestingModule({
    providers: [
      ...requestProviders,
      { provide: TavToastService, useValue: { show: () => undefined } },
    ],
  });
  return TestBed.runInInjectionContext(make);
};

// Each row holds a function, not a finished search, so that nothing is injected before inApp has
// set up the test bed.
it.each<[string, () => LookUp]>([
  ['customers', () => new CustomerChoice(new FormGroup({})).searchCustomers],
  ['projects', () => new CustomerChoice(new FormGroup({})).searchProjects],
  ['other records', () => new RecordChoices(TestBed.inject(CustomerApiService), byCompany).search],
])('a search for %s that fails leaves what is offered', async (_, made) => {
  const search = inApp(made);
  const server = TestBed.inject(HttpTestingController);
  // Matching on the text passes over the request with an empty search that CustomerChoice sends
  // from its constructor. A matched request is used up, so the second call finds only the second
  // search.
  const asked = () => server.expectOne(({ url }) => url.includes('search=oak'));
  const failed = search('oak');
  asked().error(new ProgressEvent('error'));
  expect(await failed).toBeUndefined();
  const found = search('oak');
  asked().flush([]);
  expect(await found).toEqual([]);
});

// An empty list has no id, so preset offers nothing for it.
it.each([
  [{ id: '7', name: 'Refit' }, ['#7 - Refit']],
  [[] as unknown as { id: string; name: string }, []],
])('offers the project that a record came with: %j', (project, offered) => {
  const choice = inApp(() => new CustomerChoice(new FormGroup({})));
  choice.preset({ userid: '1', company: 'Oak' }, project);
  expect(choice.projects().map(({ text }) => text)).toEqual(offered);
});

// The id comes from project_data first, then from project_id; '0' counts as no project and gives
// null.
it.each([
  [
    { project_id: '7', project_data: { id: '7', name: 'Refit' } },
    { id: '7', name: 'Refit' },
  ],
  [
    { project_id: '7', project_name: 'Refit', project_data: [] as object },
    { id: '7', name: 'Refit' },
  ],
  [
    { project_id: '7', project_data: null },
    { id: '7', name: '' },
  ],
  [{ project_id: '0', project_data: [] as object }, null],
])('takes from a record with %j the project %j', (record, project) => {
  expect(projectOf(record)).toEqual(project);
});
