import { inject, type Signal } from '@angular/core';
import type { Params } from '@angular/router';
import { AuthenticationService } from '../../core/authentication.service';
import { readTimes } from '../api/answers';
import type { Kind } from '../kind';
import type { RecordList } from './record-list';
import { RowActions } from './row-actions';
import { Screens } from '../screens';

/** What can be done with a row of a list. */
export interface RowDoings {
  canDelete(): boolean;
  canEdit(): boolean;
  open(): void;
  edit(): void;
  delete(): unknown;
}

/** The inputs that every row card has. */
export interface RowInputs<T extends object> {
  record: Signal<T>;
  list: Signal<RecordList<T>>;
  /** False where a list only shows what belongs to another record. */
  canChange?: Signal<boolean>;
}

export interface RowRules<T extends object> {
  /** Where the right to delete doesn't settle it. */
  canDelete?: (record: T, mayDelete: boolean) => boolean;
  /** The field that names the record, where that isn't its own id. */
  id?: keyof T;
  /** Whether the row holds all that the record's screen shows; if not, that reads it. */
  isWhole?: (record: T) => boolean;
  /** What the record's address says beside its id. */
  query?: Params;
}

/** A record's row: opened, edited and deleted in the same way for every kind. */
export class RecordRow<T extends object> implements RowDoings {
  private readonly session = inject(AuthenticationService);
  private readonly actions = inject(RowActions);
  private readonly screens: Screens<T>;

  constructor(
    private readonly kind: Kind<T>,
    private readonly card: RowInputs<T>,
    private readonly rules: RowRules<T> = {},
  ) {
    this.screens = new Screens(kind);
  }

  canDelete(): boolean {
    const mayDelete = this.may('delete');
    return this.canChange && (this.rules.canDelete?.(this.card.record(), mayDelete) ?? mayDelete);
  }

  canEdit(): boolean {
    return this.canChange && this.may('edit');
  }

  open(): void {
    const record = this.card.record();
    const isWhole = this.rules.isWhole?.(record) ?? true;
    readTimes.set(record, this.card.list().readAt);
    void this.screens.open(this.id, isWhole ? record : undefined, this.isOver, this.rules.query);
  }

  edit(): void {
    void this.screens.edit(this.id, this.isOver);
  }

  /** True when the record is gone. */
  delete(): Promise<boolean> {
    return this.actions.delete(this.card.list(), this.card.record());
  }

  private get id() {
    return this.card.record()[this.rules.id ?? this.kind.key] as string;
  }

  /** Inside another record, which stays where it is. */
  private get isOver(): boolean {
    return this.card.list().isTab || this.screens.isOver;
  }

  private get canChange(): boolean {
    return this.card.canChange?.() ?? true;
  }

  private may(capability: 'delete' | 'edit'): boolean {
    return this.session.hasPermission(this.kind.feature, capability);
  }
}
