import { HttpClient } from '@angular/common/http';
import { inject, Injectable, signal } from '@angular/core';
import { map, type Observable } from 'rxjs';
import type { Refusal } from '../../core/common-api.service';
import type { Id } from '../../core/values';
import { answerTo } from '../api/answers';
import { choicesFrom } from './choice-field';
import type { Choice, LookUp } from './choice';
import { type ListQuery, rowsOf, type Sort, writeQuery } from '../api/record-api.service';
import { Requests } from '../api/requests';

interface StaffRow {
  staffid: Id;
  full_name: string;
  email?: string;
}

/** The staff to pick from, in the editor of any kind of record. */
@Injectable({ providedIn: 'root' })
export class StaffChoices {
  private readonly http = inject(HttpClient);
  private readonly requests = inject(Requests);

  /** An order that the user gives the staff list holds for the pickers, too. */
  readonly sort = signal<Sort>({ sort_by: 'firstname', order: 'asc' });

  all(): Observable<Choice[]> {
    return this.ask({});
  }

  /** The first of those whom a text finds. */
  readonly search: LookUp = (search) => answerTo(this.ask({ search, offset: 0, limit: 20 }));

  /** The same among those who still work there. */
  readonly searchActive: LookUp = (search) =>
    answerTo(this.ask({ search, offset: 0, limit: 20, filters: { active: '1' } }));

  private ask(query: ListQuery): Observable<Choice[]> {
    const address = `/vandrix/v1/staffs/search?${writeQuery(query, this.sort())}`;
    // Whoever opens an editor hasn't asked for the staff that it offers.
    return this.requests
      .askForRows(this.http.get<StaffRow[] | Refusal>(address), !!query.search)
      .pipe(map((answer) => choicesFrom(rowsOf(answer), 'staffid', 'full_name', 'email')));
  }
}
