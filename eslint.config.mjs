import expo from 'eslint-config-expo/flat.js';
import { readdirSync } from 'node:fs';

/** From the ground up: each folder of src/ may use those before it. What is not named here is a feature or hosts the features. */
const LAYERS = ['i18n', 'platform', 'core', 'net', 'store', 'data', 'session', 'icons', 'ui'];
const HOSTS = ['root', 'features.ts'];
const FEATURES = readdirSync('src').filter((name) => ![...LAYERS, ...HOSTS].includes(name));

const inSrc = (names) => names.map((name) => `./src/${name}`);
const zones = [
  ...LAYERS.map((layer, height) => ({
    target: `./src/${layer}`,
    from: inSrc([...LAYERS.slice(height + 1), ...FEATURES, ...HOSTS]),
    // The type of the whole state follows from the table of its slices.
    except: layer === 'store' ? ['./reducers.ts'] : [],
    message: `What src/${layer} needs lies below it. Move the shared piece down, or let the upper one register itself.`,
  })),
  ...FEATURES.map((feature) => ({
    target: `./src/${feature}`,
    from: inSrc([...FEATURES.filter((other) => other !== feature), ...HOSTS]),
    message: 'Features do not know each other. Move the shared piece to src/ui or src/data, or open a window by its name (ui/modals).',
  })),
];

/** `{ ...{ a, b } }` says what `{ a, b }` says, and hides from the types what doesn't belong there. */
const spelledOut = ['ObjectExpression > SpreadElement > ObjectExpression', 'JSXSpreadAttribute > ObjectExpression'].map((selector) => ({
  selector,
  message: 'Write the properties themselves.',
}));

/** The web views of older phones lack these, and pages/older has no stand-ins for them. */
const tooNew = ['findLast', 'findLastIndex', 'toReversed', 'toSorted', 'toSpliced', 'groupBy'].map((property) => ({ property }));

export default [
  ...expo,
  { ignores: ['dist/', 'android/', '.expo/', 'node_modules/'] },
  {
    settings: { 'import/resolver': { typescript: true } },
    rules: {
      'import/no-cycle': 'error',
      'no-restricted-imports': [
        'error',
        {
          paths: [
            {
              name: 'react-native',
              importNames: ['Alert', 'BackHandler', 'Modal', 'ToastAndroid'],
              message: 'Use the one in src/platform or src/ui.',
            },
          ],
        },
      ],
    },
  },
  { files: ['src/**'], ignores: ['**/*.test.*'], rules: { 'import/no-restricted-paths': ['error', { zones }] } },
  {
    files: ['src/**'],
    ignores: ['**/*.test.*', 'src/platform/**', 'src/net/request.ts'],
    rules: {
      'no-restricted-globals': [
        'error',
        { name: 'fetch', message: 'Use net/request: there every wait has an end, also the one for the body.' },
      ],
    },
  },
  { files: ['src/platform/**'], rules: { 'no-restricted-imports': 'off' } },
  { files: ['pages/**'], rules: { 'no-restricted-properties': ['error', ...tooNew] } },
  { rules: { 'no-restricted-syntax': ['error', ...spelledOut] } },
  {
    files: ['src/**'],
    ignores: ['src/ui/Urgent.tsx'],
    rules: {
      'no-restricted-syntax': [
        'error',
        ...spelledOut,
        { selector: 'JSXAttribute[name.name="role"][value.value="alert"]', message: 'Phones are silent about it: use ui/Urgent.' },
      ],
    },
  },
];
