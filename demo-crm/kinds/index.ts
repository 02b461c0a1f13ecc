import type { Kind } from '../kind.ts';
import { lookups } from './lookups.ts';
import { notifications } from './notifications.ts';
import { plain } from './plain.ts';
import { staffs } from './staffs.ts';

/** Every kind of record that an installation holds. */
export const kinds: Record<string, Kind> = { staffs, notifications, ...lookups, ...plain };

/** The kinds whose records the REST API offers; the others only serve summaries and searches. */
export const served = ['staffs'];
