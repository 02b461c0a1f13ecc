import type { Id } from '../core/values';

/** What other kinds of record need to know of a project. */
export interface Project {
  id: Id;
  name: string;
}
