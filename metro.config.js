const { getDefaultConfig } = require('expo/metro-config');

const config = getDefaultConfig(__dirname);
// What the bundler makes of each import().
config.transformer.asyncRequireModulePath = require.resolve('./src/platform/importing.ts');
// Expo's own hands over a reply that broke off as if it were whole; React Native's fails.
process.env.EXPO_PUBLIC_USE_RN_FETCH = '1';

/**
 * What libraries bring into the browser's first page and nothing here uses: lists that are animated themselves, stand-ins for tests, checks
 * of a development build, touches on a part of a drawing, a phone's way to read its turns, and texts with elements in them (those come from
 * "react-i18next/TransWithoutContext").
 */
const UNUSED = {
  'react-native-web': /\/(Animated(FlatList|SectionList|Mock)|validate)$/,
  'react-native-svg': /\/(SvgTouchableMixin|transform|transformToRn)$/,
  'react-i18next': /\/((Icu)?Trans(WithoutContext)?|Translation|withTranslation|withSSR|useSSR)\.js$/,
};
config.resolver.resolveRequest = (context, name, platform) => {
  const isUnused = Object.entries(UNUSED).some(
    ([library, files]) => name.startsWith('.') && files.test(name) && context.originModulePath.includes(`/node_modules/${library}/`),
  );
  return platform === 'web' && !context.dev && isUnused ? { type: 'empty' } : context.resolveRequest(context, name, platform);
};
module.exports = config;
