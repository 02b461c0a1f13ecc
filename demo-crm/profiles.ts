/*
 * Maps a short name to a domain, colours and formats for dates and money, with one preset standing
 * in for unknown names.
 */
import type { Profile } from './installation.ts';

/**
 * With these separators 1234.5 reads 1,234.5; with the set below it reads 1.234,5.
 */
const POINT_AND_COMMA = {
  dateformat: 'm-d-Y',
  time_format: '12',
  decimal_separator: '.',
  thousand_separator: ',',
  currency: '$',
} as const;

const COMMA_AND_POINT = {
  dateformat: 'd/m/Y',
  time_format: '24',
  decimal_separator: ',',
  thousand_separator: '.',
  currency: '€',
} as const;

/**
 * `profileOf` falls back to `haldenmarsh` unchecked, so without that entry unknown names would
 * yield undefined.
 */
const PROFILES: Record<string, Profile> = {
  haldenmarsh: {
    domain: 'haldenmarsh.com',
    color: '#fff',
    background: '#1f3a5f',
    formats: POINT_AND_COMMA,
  },
  nordlicht: {
    domain: 'nordlicht-handel.de',
    color: '#7a4a12',
    background: '#f5e2c4',
    formats: COMMA_AND_POINT,
  },
  alpenglow: {
    domain: 'alpenglow-tours.com',
    color: '#e8633a',
    background: '#fff',
    hasLogo: true,
    formats: COMMA_AND_POINT,
  },
};

/** Any other name is one more branch of the same company, with data of its own. */
export const profileOf = (name: string): Profile => PROFILES[name] ?? PROFILES['haldenmarsh']!;
