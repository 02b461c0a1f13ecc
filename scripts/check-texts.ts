// All 24 languages hold every text, translated and with its placeholders, and no text that nobody shows.
// That a screen only asks for texts that exist is the compiler's business. The text editor's own words are in
// files of their own, by what the editor calls them.
import { globSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { languages } from '../src/app/connect/settings/languages.ts';

const root = join(import.meta.dirname, '..');

const read = (file: string) => readFileSync(join(root, file), 'utf8');
const textsOf = (file: string) =>
  JSON.parse(read(`src/assets/i18n/${file}.json`)) as Record<string, string>;

const english = textsOf('en');
const editorWords = textsOf('editor/en');
// The CRM names the titles of the side menu, so the demo CRM counts among those who show texts.
const sources = globSync(['src/app/**/*.{ts,html}', 'demo-crm/**/*.ts'], { cwd: root })
  .map(read)
  .join('\n');
const placeholders = (text: string) => (text.match(/{.*?}/g) ?? []).sort().join();

const faults: string[] = [];
for (const key of Object.keys(english)) {
  if (!new RegExp(`['"]${key}['"]`).test(sources)) faults.push(`"${key}" is shown nowhere`);
}
const files = languages.flatMap(({ short }) => [short, `editor/${short}`]);
for (const file of files) {
  const texts = textsOf(file);
  const originals = file.startsWith('editor/') ? editorWords : english;
  for (const [key, text] of Object.entries(originals)) {
    if (!texts[key]) faults.push(`${file}: "${key}" is missing`);
    else if (placeholders(texts[key]) !== placeholders(text)) {
      faults.push(`${file}: "${key}" has other placeholders than English`);
    } else if (!file.endsWith('en') && texts[key] === text && text.includes(' ')) {
      // Single words may well be the same.
      faults.push(`${file}: "${key}" is not translated`);
    }
  }
  const unknown = Object.keys(texts).filter((key) => !(key in originals));
  faults.push(...unknown.map((key) => `${file}: "${key}" is not in English`));
}

for (const fault of faults) console.error(fault);
const count = Object.keys({ ...english, ...editorWords }).length;
console.log(`${count} texts in ${languages.length} languages`);
process.exit(faults.length ? 1 : 0);
