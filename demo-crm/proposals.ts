import type { Row } from './installation.ts';

/** Where a proposal stands. */
export const OPEN = '1';
export const DECLINED = '2';
export const ACCEPTED = '3';
export const SENT = '4';
export const REVISED = '5';
export const DRAFT = '6';

/** As people write it. */
export const numberOf = ({ id }: Row): string => `PRO-${String(id).padStart(6, '0')}`;
