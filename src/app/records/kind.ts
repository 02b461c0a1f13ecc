import type { Type } from '@angular/core';
import type { Routes } from '@angular/router';
import type { RecordKind } from '../core/events';

/** Brings a screen's code when somebody first opens it. */
export type LateScreen = () => Promise<Type<unknown>>;

/** What the house knows of a kind of record. Its screens come late, so whoever lists its records may name it. */
export interface Kind<T extends object> {
  /** As events call it. Notes and tasks know contracts by another name. */
  name: RecordKind;
  /** The field that holds a record's id. */
  key: keyof T & string;
  /** What the server sends in the rows of a list, and not in a single record. */
  listedOnly?: readonly (keyof T & string)[];
  /** What the CRM gives rights for. */
  feature: string;
  address: `/admin/${string}`;
  list: LateScreen;
  view?: LateScreen;
  create?: LateScreen;
}

/** The addresses of a kind. What else is asked for under them leads to its list. */
export const routesOf = <T extends object>({ address, list, view, create }: Kind<T>): Routes => [
  {
    path: address.slice('/admin/'.length),
    children: [
      { path: 'list', loadComponent: list },
      ...(view ? [{ path: 'view/:id', loadComponent: view }] : []),
      ...(create
        ? [
            { path: 'create', loadComponent: create },
            { path: 'edit/:id', loadComponent: create },
          ]
        : []),
      { path: '**', redirectTo: 'list' },
    ],
  },
];
