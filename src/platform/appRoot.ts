import type { registerRootComponent as Register } from 'expo';

// All of "expo" is more than a browser's first page needs.
// eslint-disable-next-line @typescript-eslint/no-require-imports
const { default: register } = require('expo/src/launch/registerRootComponent');

export const registerRootComponent: typeof Register = register;
