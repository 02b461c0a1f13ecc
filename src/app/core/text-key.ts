import type english from '../../assets/i18n/en.json';

/** A text that the translation files hold, so that a table with a misspelt one doesn't compile. */
export type TextKey = keyof typeof english;
