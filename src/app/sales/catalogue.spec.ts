/*
 * Checks how the catalogue answers searches and fills a line, and how a description is rewritten
 * for a credit note. The first test runs the catalogue against a stubbed item service, the second
 * calls the mapping alone.
 */
import { TestBed } from '@angular/core/testing';
import { NEVER, of, throwError } from 'rxjs';
import { AuthenticationService } from '../core/authentication.service';
import type { Item } from '../invoice_items/item';
import { ItemApiService } from '../invoice_items/item-api.service';
import type { ListQuery } from '../records/api/record-api.service';
import { asCredited, asOffered, Catalogue } from './catalogue';

const LAMP = { id: '1', name: 'Lamp', rate: '20.00', tax_id_1: '3', taxname_1: 'VAT' } as Item;
const DESK = { id: '2', name: 'Desk', rate: '300.50' } as Item;

it('finds items elsewhere, and goes on offering what it did', async () => {
  const answers: Record<string, Item[]> = { lamp: [LAMP], desk: [DESK] };
  // Without a text this is the opening list, which holds the lamp alone; a text that has no entry
  // fails instead of finding nothing.
  const search = ({ search: text }: ListQuery = {}) => {
    if (text === undefined) return of([LAMP]);
    return answers[text] ? of(answers[text]) : throwError(() => new Error('No answer'));
  };
  TestBed.configureTestingModule({
    providers: [
      { provide: ItemApiService, useValue: { search } },
      { provide: AuthenticationService, useValue: { renewed: NEVER } },
    ],
  });
  // The catalogue injects its service while its fields are set up, so it has to be built inside an
  // injection context.
  const catalogue = TestBed.runInInjectionContext(() => new Catalogue(asOffered));

  expect(await catalogue.search('lamp')).toMatchObject([{ value: '1', text: 'Lamp' }]);
  expect(await catalogue.search('desk')).toMatchObject([{ value: '2', text: 'Desk' }]);
  // Nothing found would be a list.
  expect(await catalogue.search('chair')).toBeUndefined();
  // The desk was found by searching, yet the offered choices stay as first loaded; its entry below
  // comes from the remembered finds.
  expect(catalogue.choices().map(({ text }) => text)).toEqual(['Lamp']);
  expect(catalogue.entryFrom('2')).toMatchObject({ description: 'Desk', rate: 300.5 });
});

it('brings the lines of a description into a credit note as lines', () => {
  const item = { ...LAMP, description: 'For desks<br />\r\nand walls' };
  expect(asCredited(item).long_description).toBe('For desks\nand walls');
});
