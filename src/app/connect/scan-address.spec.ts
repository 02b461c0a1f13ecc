/*
 * Tests when a scanned code counts as shown by the active installation. The first table mostly
 * varies the url and leans on the domain, the second on the address entered before the
 * installation led on to another.
 */
import { parseUrl } from '../core/addresses';
import { isShownBy } from './scan-address';

const HOME = 'https://crm.example.com';

it.each([
  // As lists of earlier versions hold it
  [`${HOME}/crm/`, `${HOME}/crm`, true],
  [`${HOME}/`, HOME, true],
  ['http://www.crm.example.com', HOME, true],
  [HOME, 'http://www.crm.example.com', true],
  ['http://192.168.1.5/crm', `${HOME}/crm`, true],
  ['https://outside.example.net', HOME, true],
  [HOME, 'https://crm.example.net', false],
  [HOME, `${HOME}.example.net`, false],
  [HOME, `${HOME}:8443`, false],
  ['http://192.168.1.5:8080', `${HOME}:8081`, false],
  [`${HOME}/one`, `${HOME}/two`, false],
  // Connected, too, whoever else goes by its name
  ['https://outside.example.net/known', 'http://www.crm.example.com/known', false],
])('connected as %s, it shows a code of %s: %s', (url, shown, expected) => {
  const scanned = parseUrl(`${shown}/admin/vandrix/login?qr_code_otp=1`)!;
  // The second entry decides the last row: the active installation would match by its domain, but
  // the shown place is the url of this other one.
  const known = [{ url }, { url: `${HOME}/known/` }];
  expect(isShownBy({ url, domain: 'crm.example.com' }, scanned, known)).toBe(expected);
});

const OLD = 'http://old.example.net';
it.each([
  ['the address that it was led on from', OLD, [], true],
  ['one that lives there by now', OLD, [{ url: OLD }], false],
  ['one that was led on from its name', HOME, [{ url: 'https://b.test', entered: HOME }], false],
])('takes a code for that of %s', (_, shown, others, expected) => {
  const active = { url: 'https://new.example.net', entered: OLD, domain: 'crm.example.com' };
  const scanned = parseUrl(`${shown}/admin/vandrix/login?qr_code_otp=1`)!;
  expect(isShownBy(active, scanned, [active, ...others])).toBe(expected);
});
