const { getDefaultConfig } = require('expo/metro-config');

const config = getDefaultConfig(__dirname);
// What the bundler makes of each import().
config.transformer.asyncRequireModulePath = require.resolve('./src/platform/importing.ts');
// Expo's own hands over a reply that broke off as if it were whole; React Native's fails.
process.env.EXPO_PUBLIC_USE_RN_FETCH = '1';
module.exports = config;
