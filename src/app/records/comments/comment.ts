import type { Observable } from 'rxjs';
import type { Id } from '../../core/values';
import type { ApiResult } from '../api/record-api.service';

/** What somebody said about a record. Not every kind tells who and when. */
export interface Comment {
  id: Id;
  content: string;
  full_name?: string | null;
  lastname?: string | null;
  profile_url?: string;
  time_ago?: string;
}

/** The calls of a kind whose records can be commented on. */
export interface CommentCalls {
  getComments(id: Id): Observable<Comment[]>;
  addComment(value: object): Observable<ApiResult>;
  updateComment(id: Id, value: object): Observable<ApiResult>;
  deleteComment(id: Id): Observable<ApiResult>;
}
