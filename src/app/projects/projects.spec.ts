/*
 * Checks what the project and milestone services put into the body of a request, and then the
 * small functions for hours and tabs. The first group reads each body through `bodyOf`, as lines
 * where order and repeated names matter and as an object for an update. The rest calls plain
 * functions and needs no providers.
 */
import { TestBed } from '@angular/core/testing';
import { bodyOf, requestProviders } from '../../testing/requests';
import { decimalToHM, eChatOptions } from './hours';
import { MilestoneApiService } from './milestone-api.service';
import { ProjectApiService } from './project-api.service';
import { tabsOffered } from './project-tabs';

describe('what the server is sent', () => {
  beforeEach(() => TestBed.configureTestingModule({ providers: requestProviders }));

  // Holds both spellings of off, 0 and `false`, and both kinds of id, text and number, because the
  // requests treat the flags differently.
  const project = {
    name: 'Refit',
    progress_from_tasks: 1,
    estimated_hours: null,
    project_members: ['2', 5],
    custom_fields: { projects: { 7: 'x' } },
    settings: {
      available_features: ['project_overview', 'project_tasks'],
      view_tasks: 1,
      create_tasks: 0,
      edit_tasks: false,
      upload_files: true,
    },
  };

  it('of a new project: settings, people and own fields before the rest, the tasks behind it', async () => {
    // The copy is taken before the call, so the last expectation can tell whether `store` altered
    // what it was given.
    const before = structuredClone(project);
    const lines = [
      { id: 31, assign: '2' },
      { id: 33, assign: '' },
    ];
    // For a new project `create_tasks` goes out as 0 while `edit_tasks`, being `false`, is left
    // out. A null turns into an empty value, and the second task keeps its empty assignee, so the
    // numbering of both lists stays in step.
    expect(await bodyOf(TestBed.inject(ProjectApiService).store(project, lines))).toEqual([
      'settings[available_features][]=project_overview',
      'settings[available_features][]=project_tasks',
      'settings[view_tasks]=1',
      'settings[create_tasks]=0',
      'settings[upload_files]=true',
      'project_members[]=2',
      'project_members[]=5',
      'custom_fields[projects][7]=x',
      'name=Refit',
      'progress_from_tasks=1',
      'estimated_hours=',
      'items[0]=31',
      'items_assignee[0]=2',
      'items[1]=33',
      'items_assignee[1]=',
    ]);
    expect(project).toEqual(before);
  });

  // Here 0 is dropped as well as `false`: neither `create_tasks` nor `edit_tasks` is left in the
  // settings.
  it('of a changed project: no flag that is off', async () => {
    expect(await bodyOf(TestBed.inject(ProjectApiService).update('3', project))).toEqual({
      ...project,
      settings: {
        available_features: ['project_overview', 'project_tasks'],
        view_tasks: 1,
        upload_files: true,
      },
    });
  });

  // Ticked choices are sent as `on` and others not at all. In the second case the checklist items
  // are ticked, yet left out because the tasks themselves aren't copied. An empty deadline is
  // still sent.
  it.each([
    [
      'with its tasks',
      { tasks: true, tasks_include_checklist_items: true, task_include_assignees: false },
      ['tasks=on', 'tasks_include_checklist_items=on', 'copy_project_task_status=2', 'deadline='],
    ],
    [
      'without them',
      { tasks: false, tasks_include_checklist_items: true, milestones: true, members: false },
      ['milestones=on', 'copy_project_task_status=2', 'deadline='],
    ],
  ])('of a copy %s', async (_, choices, parts) => {
    const value = { ...choices, copy_project_task_status: 2, deadline: '' };
    expect(await bodyOf(TestBed.inject(ProjectApiService).copy('3', value))).toEqual(parts);
  });

  it.each([
    [0, ['name=Start']],
    [false, ['name=Start']],
    [true, ['name=Start', 'description_visible_to_customer=true']],
  ])('of a milestone whose description the customer sees: %s', async (isShown, parts) => {
    const value = { description_visible_to_customer: isShown, name: 'Start' };
    expect(await bodyOf(TestBed.inject(MilestoneApiService).store(value))).toEqual(parts);
  });
});

// The fraction is a share of sixty minutes: 12.1 gives 0.1 × 60 = 6, so 12:06. With 1.999 the
// minutes come to 59.94 and round to 60, which has to carry into the hour instead of showing
// 01:60.
it.each([
  [0, '00:00'],
  [7, '07:00'],
  ['2.5', '02:30'],
  [12.1, '12:06'],
  [100.25, '100:15'],
  [1.999, '02:00'],
])('%s hours are %s', (hours, clock) => {
  expect(decimalToHM(hours)).toBe(clock);
});

// Both bars carry the same name, which is shown once and escaped, while the marker stays markup.
it('tells the hours of a day, whose name is text', () => {
  const { formatter } = eChatOptions().tooltip;
  const bars = [
    { name: '<b>Mon</b>', marker: '<i></i>', value: 2 },
    { name: '<b>Mon</b>', marker: '<i></i>', value: 0.25 },
  ];
  expect(formatter(bars)).toBe('&lt;b&gt;Mon&lt;/b&gt;<br><i></i>02:00<br><i></i>00:15');
});

// `'0'` as text counts as off, though such a string is truthy in JavaScript. Without settings the
// overview alone remains.
it('offers the tabs that are on, in the order of the CRM, and always the overview', () => {
  const available_features = { project_tasks: 1, project_files: '0', project_gantt: '1' };
  expect(tabsOffered({ settings: { available_features } })).toEqual([
    'project_overview',
    'project_tasks',
    'project_gantt',
  ]);
  expect(tabsOffered({})).toEqual(['project_overview']);
});
