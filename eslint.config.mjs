import expo from 'eslint-config-expo/flat.js';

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
  { files: ['src/platform/**'], rules: { 'no-restricted-imports': 'off' } },
];
