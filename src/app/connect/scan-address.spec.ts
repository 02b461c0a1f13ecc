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
  const known = [{ url }, { url: `${HOME}/known/` }];
  expect(isShownBy({ url, domain: 'crm.example.com' }, scanned, known)).toBe(expected);
});
