import { showCustomFields } from './custom-fields.ts';
import { lineBreaks } from './fields.ts';
import { type Answer, Refusal } from './http.ts';
import type { Row } from './installation.ts';
import { type Call, ok, visible } from './kind.ts';
import { search } from './query.ts';
import { isAbout, relationTo } from './relations.ts';

/** Makes ready to send records as the server sends them, in lists or one by one. */
export function asSent(
  name: string,
  { crm, staff }: Pick<Call, 'crm' | 'staff'>,
  isAlone = false,
): (row: Row) => Row {
  const kind = crm.kinds[name]!;
  const make = (isAlone && kind.showOne) || kind.show;
  const show = make?.(crm, staff) ?? ((row: Row) => ({ ...row }));
  const customFields = kind.fieldto && showCustomFields(crm, kind.fieldto);
  const texts = Object.entries(kind.fields ?? {}).filter(([, type]) => type === 'lines');
  return (row) => {
    const { custom_fields: _, ...answer } = show(row);
    for (const [field] of texts) answer[field] = lineBreaks(answer[field]);
    return customFields ? { ...answer, customfields: customFields(row) } : answer;
  };
}

/** A page of the rows that somebody may see and that `belongs` lets through. */
export function page(
  name: string,
  call: Call,
  belongs: (row: Row) => boolean = () => true,
): Answer {
  const rows = visible(name, call).filter(belongs);
  const found = search(rows, call.crm.kinds[name]!, call.crm, call.query);
  if (!found.length) throw new Refusal('No data were found');
  return ok(found.map(asSent(name, call)));
}

/** What lies on a record, such as its notes or files, for whoever may see that record. */
export function pageOn(
  call: Call,
  name: string,
  type: unknown,
  id: unknown = call.params['id'],
): Answer {
  const { rel_type, rel_id } = relationTo(call, type, id);
  return page(name, call, isAbout(rel_type, rel_id));
}
