const { getDefaultConfig } = require('expo/metro-config');

const config = getDefaultConfig(__dirname);
// What the bundler makes of each import().
config.transformer.asyncRequireModulePath = require.resolve('./src/platform/importing.ts');
module.exports = config;
