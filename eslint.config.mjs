import { readdirSync } from 'node:fs';
import angular from 'angular-eslint';
import { defineConfig, globalIgnores } from 'eslint/config';
import typescript from 'typescript-eslint';

/** The house, from the top down: whoever stands lower knows nothing of those above. */
const LAYERS = ['shell', 'kinds', 'records', 'core', 'phone'];
/** Every folder that is no layer of its own holds a kind of record, or what some kinds share. */
const KINDS = readdirSync('src/app').filter((folder) => !LAYERS.includes(folder));

const foldersOf = (layer) => (layer === 'kinds' ? KINDS : [layer]);

const importsPointDown = LAYERS.slice(1).map((layer, index) => ({
  files: foldersOf(layer).map((folder) => `src/app/${folder}/**/*.ts`),
  rules: {
    'no-restricted-imports': [
      'error',
      {
        patterns: [
          {
            group: LAYERS.slice(0, index + 1)
              .flatMap(foldersOf)
              .map((folder) => `**/${folder}/**`),
            message: 'Imports point down: shell, kinds, records, core, phone.',
          },
          ...(layer === 'kinds'
            ? [
                {
                  regex: `^(\\.\\./)+(${KINDS.join('|')})/.*\\.(page|sheet)$`,
                  message: "Another kind's screens open through its `Kind`.",
                },
              ]
            : []),
        ],
      },
    ],
  },
}));

export default defineConfig([
  globalIgnores([
    'www/',
    'www-floor/',
    'android/',
    'ios/',
    '.angular/',
    'test-results/',
    'playwright-report/',
  ]),
  {
    files: ['**/*.ts'],
    extends: [typescript.configs.recommended, typescript.configs.stylistic],
    rules: {
      '@typescript-eslint/no-unused-vars': [
        'error',
        { varsIgnorePattern: '^_', argsIgnorePattern: '^_' },
      ],
    },
  },
  {
    // jsdom's stand-ins do nothing on purpose.
    files: ['src/test-setup.ts'],
    rules: { '@typescript-eslint/no-empty-function': 'off' },
  },
  {
    files: ['src/**/*.ts'],
    extends: [angular.configs.tsRecommended],
    processor: angular.processInlineTemplates,
    rules: {
      '@angular-eslint/component-class-suffix': 'off',
      '@angular-eslint/use-lifecycle-interface': 'off',
    },
  },
  {
    files: ['src/**/*.html'],
    extends: [angular.configs.templateRecommended, angular.configs.templateAccessibility],
  },
  {
    // The demo CRM keeps records of every shape, as a database would.
    files: ['demo-crm/**/*.ts'],
    rules: { '@typescript-eslint/no-explicit-any': 'off' },
  },
  ...importsPointDown,
]);
