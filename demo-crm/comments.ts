/*
 * Builds the routes that list, add, change and delete comments on one kind of record. Requests
 * that write check the right first, then find the record or comment, and a `Refusal` on the way
 * ends them before a comment is changed.
 */
import { now } from './dates.ts';
import { isEmpty } from './fields.ts';
import { Refusal } from './http.ts';
import { accepted, type Call, type Comments, demand, named, type Routes } from './kind.ts';
import { pageOn } from './answers.ts';
import { aboutRow, wordFor } from './relations.ts';

export function commentRoutes(kind: string, { owner }: Comments, path: string): Routes {
  const comment = ({ crm, params }: Call) => {
    const row = crm.find('comments', params['id']);
    // A comment on another kind of record is refused just like one that doesn't exist.
    if (row?.['rel_type'] !== wordFor(kind)) throw new Refusal('Comment not found');
    return row;
  };
  const contentIn = ({ body }: Call) => {
    const content = body.values['content'];
    if (isEmpty(content)) throw new Refusal('The comment is empty.');
    return String(content);
  };
  return {
    [`GET ${path}/comment/:id`]: (call) => pageOn(call, 'comments', wordFor(kind)),
    [`POST ${path}/comment`]: (call) => {
      const { crm, staff, body } = call;
      demand(staff, 'comments', 'create');
      const about = aboutRow(crm, kind, named(kind, call, body.values[owner]));
      const content = contentIn(call);
      // The id is taken only after the record and the content have passed, so a refusal there uses
      // none up.
      const [id, staffid, dateadded] = [crm.nextId('comments'), staff['staffid'], now()];
      crm.rows('comments').unshift({ id, ...about, content, staffid, dateadded });
      return accepted('Comment added successfully.');
    },
    [`PUT ${path}/comment/:id`]: (call) => {
      demand(call.staff, 'comments', 'edit');
      // The comment is looked up before the content is read, so an unknown id is refused first.
      comment(call)['content'] = contentIn(call);
      return accepted('Comment updated successfully.');
    },
    [`DELETE ${path}/comment/:id`]: (call) => {
      demand(call.staff, 'comments', 'delete');
      const row = comment(call);
      call.crm.remove('comments', (other) => other === row);
      return accepted('Comment deleted successfully.');
    },
  };
}
