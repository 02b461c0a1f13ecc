import { HttpClient } from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import { map, type Observable, tap } from 'rxjs';
import { AuthenticationService } from '../../core/authentication.service';
import { holdsSomething } from '../../core/common-api.service';
import { StorageService } from '../../core/storage.service';
import type { Id } from '../../core/values';
import type { ApiResult } from '../../records/api/record-api.service';
import { holding, isAccepted, Requests } from '../../records/api/requests';
import { type DashboardData, type Todo, withoutTodo } from './dashboard';

/** Stands after the identifier of the installation whose figures are kept. */
const STORAGE_DASHBOARD_KEY = '-dashboard';

@Injectable({ providedIn: 'root' })
export class DashboardApiService {
  private readonly http = inject(HttpClient);
  private readonly requests = inject(Requests);
  private readonly session = inject(AuthenticationService);
  private readonly storage = inject(StorageService);

  get(): Observable<DashboardData> {
    const key = this.storedKey;
    const request = this.http.get<DashboardData>('/vandrix/v2/dashboard');
    return this.requests
      .ask(request.pipe(holding(holdsSomething)))
      .pipe(tap((figures) => void this.storage.setObject(key, figures)));
  }

  /** The figures as they last came from the active installation. */
  stored(): Promise<DashboardData | null> {
    return this.storage.getObject<DashboardData>(this.storedKey);
  }

  /** Takes a to-do that is gone out of them, or it would be back as the screen opens. */
  async forget(todo: Todo): Promise<void> {
    const key = this.storedKey;
    const figures = await this.stored();
    if (figures) await this.storage.setObject(key, withoutTodo(figures, todo));
  }

  /** 1 finishes a to-do, 0 opens it again. False when the server refuses. */
  changeTodoStatus(todoid: Id, status: 0 | 1): Observable<boolean> {
    const address = `/vandrix/v1/todo/change_todo_status/${todoid}/${status}`;
    return this.requests.ask(this.http.get<ApiResult | null>(address)).pipe(
      map((answer) => {
        const isTaken = isAccepted(answer);
        if (!isTaken) this.requests.tell(answer);
        return isTaken;
      }),
    );
  }

  private get storedKey(): string {
    return `${this.session.IDENTIFIER}${STORAGE_DASHBOARD_KEY}`;
  }
}
