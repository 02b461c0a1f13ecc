/*
 * Holds made-up company and person names for the demo data, and turns records and names into
 * display text or address parts. A title is the first field present in a fixed order, with the id
 * as last resort, such as #7; an empty text counts as present. For addresses, letters like ø that
 * Unicode does not split are replaced before accents are stripped, and other runs of characters
 * become one hyphen, so 'Kallas Shipping OÜ' gives kallas-shipping-ou.
 */
import type { Row } from '../installation.ts';

/**
 * Some names contain an ampersand, so they have to be escaped before they go into HTML, as
 * customerOn does for payments.
 */
export const COMPANIES = [
  'Kestrel Coffee Roasters',
  'Brightwater Marine Ltd',
  'Pemberton Hospitality Group',
  'Oakridge Dental',
  'Lumen & Finch Architects',
  'Solvang Outdoor AS',
  'Tidewell Clinics',
  'Northgate Cycling Club',
  'Harrow Lane Bakery',
  'Vela Textiles',
  'Copperfield Joinery',
  'Marrowstone Vineyards',
  'Alder & Sons Removals',
  'Bluebell Kindergarten',
  'Ferrybridge Theatre',
  'Granite Peak Climbing',
  'Hollis Garden Centre',
  'Juniper Street Pharmacy',
  'Kallas Shipping OÜ',
  'Moorhen Boat Hire',
  'Abbot & Lark Bookbinders',
  'Acorn Street Surgery',
  'Adriatic Diving School',
  'Agate Jewellers',
  'Airedale Pottery',
  'Alba Opticians',
  'Albatross Film Hire',
  'Alcove Interiors',
  'Alderney Ferries',
  'Almanac Press',
  'Alpine Bakehouse',
  'Amberley Equestrian',
];

export const PEOPLE: [first: string, last: string][] = [
  ['Maren', 'Lindqvist'],
  ['Tobias', 'Achterberg'],
  ['Priya', 'Raman'],
  ['Jonas', 'Weidemann'],
  ['Elif', 'Karaca'],
  ['Oscar', 'Delaney'],
  ['Ingrid', 'Solheim'],
  ['Mateo', 'Fuentes'],
  ['Hana', 'Novotná'],
  ['Luca', 'Bertolini'],
  ['Amara', 'Okafor'],
  ['Viktor', 'Sandoval'],
  ['Noor', 'Haddad'],
  ['Emil', 'Kowalczyk'],
  ['Sophie', 'Marchetti'],
  ['Dmitri', 'Larin'],
  ['Freya', 'Halvorsen'],
  ['Rashid', 'Mirza'],
  ['Clara', 'Engelhardt'],
  ['Yusuf', 'Aydın'],
  ['Beatriz', 'Carvalho'],
  ['Piotr', 'Wrona'],
  ['Leila', 'Benali'],
  ['Anders', 'Nygaard'],
  ['Mirela', 'Stoica'],
  ['Kenji', 'Morita'],
];

/**
 * Trimming keeps a missing first or last name from leaving a stray space.
 */
export const fullName = ({ firstname, lastname }: Row): string =>
  `${firstname ?? ''} ${lastname ?? ''}`.trim();

/** What a record is called, whatever its kind. */
export const titleOf = (row: Row): string =>
  String(
    row['company'] ??
      row['name'] ??
      row['subject'] ??
      row['invoice_number'] ??
      row['number'] ??
      `#${row['id']}`,
  );

/** What a name looks like in an address; nothing when it isn't written in Latin letters. */
export const inAddress = (name: string): string =>
  name
    .toLowerCase()
    .replace(/[ßøłıæ]/g, (letter) => ({ ß: 'ss', ø: 'o', ł: 'l', ı: 'i', æ: 'ae' })[letter]!)
    .normalize('NFD')
    .replace(/\p{M}|['’.]/gu, '')
    .replace(/[^a-z0-9]+/g, '-')
    .replace(/^-|-$/g, '');
