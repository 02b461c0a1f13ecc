/** What tells the documents of a list apart: whose they are, or what for. */
export type ThirdLine = 'company' | 'project_name';

interface Named {
  company?: string | null;
  client?: { company?: string };
  project_name?: string | null;
  project_data?: { name?: string } | null;
}

/** A row names both itself, a single document may do so within what it knows of them. */
export const thirdLineOf = (document: Named, line: ThirdLine) =>
  document[line] ?? (line === 'company' ? document.client?.company : document.project_data?.name);
