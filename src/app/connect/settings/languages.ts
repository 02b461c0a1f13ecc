/**
 * Holds the languages on offer and numbers them by their place in the table, from 1: Arabic gets
 * '1', English '7'. A row inserted in between shifts the ids after it, while the short codes stay.
 */
export interface LanguageOption {
  id: string;
  label: string;
  short: string;
}

const LANGUAGES: [label: string, short: string][] = [
  ['Arabic', 'ar'],
  ['Bulgarian', 'bg'],
  ['Catalan', 'ca'],
  ['Chinese', 'zh'],
  ['Czech', 'cs'],
  ['Dutch', 'nl'],
  ['English', 'en'],
  ['French', 'fr'],
  ['German', 'de'],
  ['Greek', 'el'],
  ['Indonesian', 'id'],
  ['Italian', 'it'],
  ['Japanese', 'ja'],
  ['Persian', 'fa'],
  ['Polish', 'pl'],
  ['Portuguese', 'pt'],
  ['Romanian', 'ro'],
  ['Russian', 'ru'],
  ['Slovak', 'sk'],
  ['Spanish', 'es'],
  ['Swedish', 'sv'],
  ['Turkish', 'tr'],
  ['Ukrainian', 'uk'],
  ['Vietnamese', 'vi'],
];

export const languages: LanguageOption[] = LANGUAGES.map(([label, short], index) => ({
  id: String(index + 1),
  label,
  short,
}));
