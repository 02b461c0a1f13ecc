/*
 * Checks how a checklist's progress is rounded, and what is sent for a task that is new or
 * changed. Both task tests share one constant, and the testing module is set up before each of
 * them.
 */
import { TestBed } from '@angular/core/testing';
import { bodyOf, requestProviders } from '../../testing/requests';
import { progressOf } from './checklist';
import { TaskApiService } from './task-api.service';

it.each([
  ['', 0],
  ['0 0', 0],
  ['1 0 0', 33],
  ['1 1 0', 67],
  ['1 0 0 0 0 0 0 0', 13],
  ['1 1 1', 100],
])('a checklist of "%s" is done to %d percent', (flags, percent) => {
  // One of eight is 12.5 percent and rounds up to 13. An empty text splits into one item with an
  // empty flag, so the first case isn't an empty list.
  const items = flags.split(' ').map((finished, id) => ({ id, finished }));
  expect(progressOf(items)).toBe(percent);
});

describe('a task travels', () => {
  const task = {
    name: 'Paint',
    is_public: false,
    billable: true,
    visible_to_client: false,
    custom_fields: { tasks: { 4: { 0: 'Ladder', 1: false }, 7: null } },
    milestone: '',
    checklist_items: ['2'],
    assignees: ['3', 5],
    followers: [],
  };
  beforeEach(() => TestBed.configureTestingModule({ providers: requestProviders }));

  it('with its lists first, and without the flags that are off', async () => {
    // The order counts here. A false flag of the task is left out, but a false within a custom
    // field is sent, as is the empty milestone.
    expect(await bodyOf(TestBed.inject(TaskApiService).store(task))).toEqual([
      'checklist_items[]=2',
      'assignees[]=3',
      'assignees[]=5',
      'custom_fields[tasks][4][0]=Ladder',
      'custom_fields[tasks][4][1]=false',
      'name=Paint',
      'billable=true',
      'milestone=',
    ]);
  });

  it('without its lists when it is changed', async () => {
    const { name, billable, custom_fields, milestone } = task;
    expect(await bodyOf(TestBed.inject(TaskApiService).update('1', task))).toEqual({
      name,
      billable,
      custom_fields,
      milestone,
    });
  });
});
