/** Where an estimate stands. */
export const DRAFT = '1';
export const SENT = '2';
export const DECLINED = '3';
export const ACCEPTED = '4';
export const EXPIRED = '5';
