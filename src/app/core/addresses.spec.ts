/*
 * Tests the address helpers with tables of addresses and expected answers: what lies under a base,
 * what counts as private, and what a scanned address is split into. Many rows are near misses that
 * a plain comparison of text would get wrong.
 */
import { isPrivate, liesUnder, parseUrl } from './addresses';

describe('liesUnder', () => {
  // Has no slash at its end on purpose. `liesUnder` compares whole folders, so `/crm2/vandrix/`
  // does not start with `/crm/`, while `/crm` itself does once its slash is added.
  const home = 'https://crm.example.com/crm';

  it.each([
    ['https://crm.example.com/crm/vandrix/v1/customers', true],
    ['https://crm.example.com/crm?x=1', true],
    ['https://crm.example.com/crm2/vandrix', false],
    ['https://crm.example.com/', false],
    ['https://crm.example.com/crm/../other', false],
    ['https://crm.example.com.other.net/crm/vandrix', false],
    ['https://crm.example.com@other.net/crm/vandrix', false],
    ['http://crm.example.com/crm/vandrix', false],
    ['https://crm.example.com:8443/crm/vandrix', false],
  ])('%s: %s', (address, expected) => {
    expect(liesUnder(address, home)).toBe(expected);
  });
});

// Plain http passes only if the whole host name is this machine's, which `localhost.example.com`
// is not. `/assistant` fails because it can't be parsed without a base.
it.each([
  ['https://assistant.example.com/v1', true],
  ['http://localhost:8100/assistant', true],
  ['http://assistant.example.com', false],
  ['http://localhost.example.com', false],
  ['/assistant', false],
])('%s is private: %s', (address, expected) => {
  expect(isPrivate(address)).toBe(expected);
});

it('reads a scanned address with its decoded parameters, and no other text', () => {
  // `a` occurs twice and the last one wins; in it the plus becomes a space and `%26` an ampersand.
  const scanned = parseUrl('https://crm.example.com:8443/crm/admin/vandrix/x?a=1&a=b+c%26d#e');
  expect(scanned).toMatchObject({ port: '8443', params: { a: 'b c&d' }, hash: '#e' });
  expect(parseUrl('just words')).toBeUndefined();
});
