// Everything that is published as modern modules has to be transformed before Node can load it.
const transformed = [
  '(jest-)?react-native',
  '@react-native(-community)?',
  'expo(nent)?',
  '@expo(nent)?/.*',
  '@expo-google-fonts/.*',
  'react-native-svg',
  'react-redux',
  'redux',
  'reselect',
  'ol',
  'idb',
  '@miblanchard/.*',
  'stringify-entities',
  'yoga-layout',
  'character-entities-.*',
];
const shared = {
  transformIgnorePatterns: [`node_modules/(?!(${transformed.join('|')})/?)`],
};

module.exports = {
  // Tests wait for what they expect; a busy machine may take long over it.
  testTimeout: 300_000,
  // A browser test is several processes: one for each processor would only wait for each other.
  maxWorkers: '50%',
  projects: [
    {
      ...shared,
      displayName: 'logic',
      preset: 'jest-expo/node',
      testEnvironment: '<rootDir>/scripts/testing/environment.ts',
      testMatch: ['<rootDir>/{src,pages,server,scripts}/**/*.test.ts'],
      // The browser half of the platform folder runs in Node, once the set-up file has added what a browser has.
      moduleFileExtensions: ['web.ts', 'web.tsx', 'ts', 'tsx', 'mjs', 'js', 'jsx', 'json'],
      setupFiles: ['<rootDir>/scripts/testing/browserGlobals.ts', '<rootDir>/scripts/testing/store.ts'],
      setupFilesAfterEnv: ['<rootDir>/scripts/testing/pageTimers.ts'],
      moduleNameMapper: { '^tus-js-client$': 'tus-js-client/lib.es5/browser' },
    },
    {
      ...shared,
      displayName: 'screens',
      preset: 'jest-expo/android',
      testMatch: ['<rootDir>/src/**/*.test.tsx'],
      setupFilesAfterEnv: [
        '<rootDir>/scripts/testing/screens.ts',
        '<rootDir>/scripts/testing/store.ts',
        '<rootDir>/scripts/testing/pageTimers.ts',
      ],
    },
    {
      ...shared,
      displayName: 'browser',
      preset: 'jest-expo/node',
      testEnvironment: '<rootDir>/scripts/testing/environment.ts',
      testMatch: ['<rootDir>/e2e/**/*.test.ts'],
    },
  ],
};
