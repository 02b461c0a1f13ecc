import { FormControl, FormGroup } from '@angular/forms';
import { TestBed } from '@angular/core/testing';
import { of, throwError } from 'rxjs';
import { ProjectApiService } from '../projects/project-api.service';
import type { ListQuery } from '../records/record-api.service';
import { CustomerApiService } from './customer-api.service';
import { CustomerChoice } from './customer-choice';

it('tells a search that found nobody from one without an answer', async () => {
  const rows = [{ userid: '4', company: 'Kestrel', id: '7', name: 'Roof' }];
  const answers: Record<string, object[]> = { '': rows, e: rows, nobody: [] };
  const search = ({ search: text = '' }: ListQuery = {}) =>
    answers[text] ? of(answers[text]) : throwError(() => new Error('No answer'));
  TestBed.configureTestingModule({
    providers: [CustomerApiService, ProjectApiService].map((provide) => ({
      provide,
      useValue: { search },
    })),
  });
  const form = new FormGroup({ clientid: new FormControl(), project_id: new FormControl() });
  const choice = TestBed.runInInjectionContext(() => new CustomerChoice(form));

  expect(await choice.searchCustomers('e')).toMatchObject([{ value: '4', text: 'Kestrel' }]);
  expect(await choice.searchProjects('e')).toMatchObject([{ value: '7', text: '#7 - Roof' }]);
  for (const lookUp of [choice.searchCustomers, choice.searchProjects]) {
    expect(await lookUp('nobody')).toEqual([]);
    // Then the choices stay that were there.
    expect(await lookUp('no answer')).toBeUndefined();
  }
  expect(choice.customers().map(({ text }) => text)).toEqual(['Kestrel']);
});
