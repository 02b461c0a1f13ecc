/** The names under which the app keeps things on the phone. Stored data relies on them. */

/** The installation list, in the key-value store. */
export const BASE_URL_KEY = 'base_url-key';

/** A copy of it, in the preferences: a phone that is short of room may empty the key-value store. */
export const BASE_URL_COPY_KEY = 'base_url-copy';

/** The address of the installation that a browser's tab works for, in what it keeps for itself. */
export const TAB_URL_KEY = 'base_url-tab';

/** Whether the welcome screen has been seen, in the preferences. */
export const INTRO_KEY = 'TAV-intro-seen';

/** The chosen language, in the preferences. */
export const LANGUAGE_DATA = 'orvanecrm-select-language';

/** The chosen look and colour theme, in the preferences. */
export const DARK_MODE_KEY = 'dark-mode';
export const THEME_KEY = 'app-theme';

/** The sign-in of one installation, in the phone's protected store. */
export const signInKey = (identifier: string) => `${identifier} orvanecrm-auth-token`;

/** An installation's conversation with the assistant, in the preferences. */
export const threadKey = (identifier: string) => `${identifier}thread-data`;
