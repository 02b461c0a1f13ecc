// All 24 languages hold every text, translated and with its placeholders, and no text that nobody shows.
// That a screen only asks for texts that exist is the compiler's business.
import { globSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { languages } from '../src/app/connect/settings/languages.ts';

const root = join(import.meta.dirname, '..');

const read = (file: string) => readFileSync(join(root, file), 'utf8');
const textsOf = (lang: string) =>
  JSON.parse(read(`src/assets/i18n/${lang}.json`)) as Record<string, string>;

const english = textsOf('en');
// The CRM names the titles of the side menu, so the demo CRM counts among those who show texts.
const sources = globSync(['src/app/**/*.{ts,html}', 'demo-crm/**/*.ts'], { cwd: root })
  .map(read)
  .join('\n');
const placeholders = (text: string) => (text.match(/{{.*?}}/g) ?? []).sort().join();

const faults: string[] = [];
for (const key of Object.keys(english)) {
  if (!new RegExp(`['"]${key}['"]`).test(sources)) faults.push(`"${key}" is shown nowhere`);
}
for (const { short: lang } of languages) {
  const texts = textsOf(lang);
  for (const [key, text] of Object.entries(english)) {
    if (!texts[key]) faults.push(`${lang}: "${key}" is missing`);
    else if (placeholders(texts[key]) !== placeholders(text)) {
      faults.push(`${lang}: "${key}" has other placeholders than English`);
    } else if (lang !== 'en' && texts[key] === text && text.includes(' ')) {
      // Single words may well be the same.
      faults.push(`${lang}: "${key}" is not translated`);
    }
  }
  const unknown = Object.keys(texts).filter((key) => !(key in english));
  faults.push(...unknown.map((key) => `${lang}: "${key}" is not in English`));
}

for (const fault of faults) console.error(fault);
const count = Object.keys(english).length;
console.log(`${count} texts in ${languages.length} languages`);
process.exit(faults.length ? 1 : 0);
