// The native projects hold copies of what the app says elsewhere: its plugins and what these ask for, its
// version, its names.
import { existsSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import config from '../capacitor.config.ts';

interface Package {
  version: string;
  dependencies: Record<string, string>;
  /** Only Capacitor plugins have this. */
  capacitor?: { android?: object; ios?: object };
}

const root = join(import.meta.dirname, '..');
const read = (file: string) => readFileSync(join(root, file), 'utf8');
const packageIn = (folder: string) => JSON.parse(read(`${folder}/package.json`)) as Package;

const app = packageIn('.');
const pluginsFor = (phone: 'android' | 'ios') =>
  Object.keys(app.dependencies).filter(
    (name) => packageIn(`node_modules/${name}`).capacitor?.[phone],
  );
const androidPlugins = pluginsFor('android');
const isSwiftPackage = (name: string) =>
  existsSync(join(root, 'node_modules', name, 'Package.swift'));

/** Without what its own page asks for, a plugin refuses to work, or the store refuses the app. */
const askedFor = (phone: 'android' | 'ios', pattern: RegExp) =>
  pluginsFor(phone).flatMap((name) => read(`node_modules/${name}/README.md`).match(pattern) ?? []);

const capacitor = packageIn('node_modules/@capacitor/core').version;

const copies: [file: string, what: string, pattern: RegExp, expected: string[]][] = [
  ['android/capacitor.settings.gradle', 'plugin', /node_modules\/(.+)\/android'/g, androidPlugins],
  [
    'android/app/capacitor.build.gradle',
    'plugin',
    /project\(':(.+)'\)/g,
    androidPlugins.map((name) => name.replace('@', '').replace('/', '-')),
  ],
  [
    'ios/App/CapApp-SPM/Package.swift',
    'plugin',
    /node_modules\/(.+)"/g,
    pluginsFor('ios').filter(isSwiftPackage),
  ],
  [
    'android/app/src/main/AndroidManifest.xml',
    'permission',
    /android\.permission\.(?!INTERNET|POST_NOTIFICATIONS)(\w+)/g,
    askedFor('android', /(?<=android\.permission\.)\w+/g),
  ],
  [
    'ios/App/App/Info.plist',
    'reason',
    /<key>NS(?!LocalNetwork)(\w+)UsageDescription/g,
    // Every choice of a file offers to take a video, and an app without a reason to listen is ended there.
    ['Microphone', ...askedFor('ios', /(?<=`NS)\w+(?=UsageDescription`)/g)],
  ],
  [
    'ios/App/App/PrivacyInfo.xcprivacy',
    'reason',
    /<string>NSPrivacyAccessedAPICategory(\w+)/g,
    askedFor('ios', /(?<=<string>NSPrivacyAccessedAPICategory)\w+/g),
  ],
  // The push plugin ends an app that was built without this file.
  [
    'android/app/build.gradle',
    'demand for',
    /if \(!file\('(.+)'\)\.exists\(\)\) {\s*throw /g,
    ['google-services.json'],
  ],
  // The web side and the phones' sides speak a protocol that changes with their version.
  ['package.json', 'Capacitor', /"@capacitor\/(?:core|cli|android|ios)": "(.+)"/g, [capacitor]],
  ['ios/App/CapApp-SPM/Package.swift', 'Capacitor', /exact: "(.+)"/g, [capacitor]],
  ['android/app/build.gradle', 'version', /versionName "(.+)"/g, [app.version]],
  ['ios/App/App.xcodeproj/project.pbxproj', 'version', /MARKETING_VERSION = (.+);/g, [app.version]],
  ['android/app/build.gradle', 'id', /applicationId "(.+)"/g, [config.appId]],
  [
    'ios/App/App.xcodeproj/project.pbxproj',
    'id',
    /PRODUCT_BUNDLE_IDENTIFIER = (.+);/g,
    [config.appId],
  ],
  ['android/app/src/main/res/values/strings.xml', 'name', /"app_name">(.+)</g, [config.appName]],
  [
    'ios/App/App/Info.plist',
    'name',
    /CFBundleDisplayName<\/key>\s*<string>(.+)</g,
    [config.appName],
  ],
];

const faults = copies.flatMap(([file, what, pattern, expected]) => {
  const found = new Set(Array.from(read(file).matchAll(pattern), ([, value = '']) => value));
  const missing = expected.filter((value) => !found.has(value));
  const surplus = [...found].filter((value) => !expected.includes(value));
  return [
    ...missing.map((value) => `${file} lacks the ${what} ${value}`),
    ...surplus.map((value) => `${file} has the ${what} ${value}, which the app has not`),
  ];
});

for (const fault of faults) console.error(fault);
if (faults.length)
  console.error('"npm run phone" renews the plugins; the rest is changed by hand.');
console.log(`${androidPlugins.length} plugins in the phone shells`);
process.exit(faults.length ? 1 : 0);
