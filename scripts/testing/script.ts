import { build } from 'esbuild';
import { join } from 'node:path';

const root = join(__dirname, '../..');
const endings = ['.tsx', '.ts', '.jsx', '.js'];

/** Builds the app's browser half into one script. `contents` imports files from the root of the project. */
export const bundleScript = async (contents: string, { minify = true } = {}) => {
  const result = await build({
    stdin: { contents, resolveDir: root },
    bundle: true,
    write: false,
    // A browser reads it for each page anew.
    minify,
    platform: 'browser',
    jsx: 'automatic',
    alias: { 'react-native': 'react-native-web' },
    // As CommonJS: the browser's react-native lacks names that packages import and never use there.
    mainFields: ['browser', 'main'],
    // As the app's own bundler picks them.
    resolveExtensions: [...endings.map((ending) => `.web${ending}`), ...endings, '.json'],
    loader: { '.js': 'jsx', '.ttf': 'dataurl', '.png': 'dataurl' },
    // Expo's font loader names a module that only a server needs.
    external: ['node:async_hooks'],
    banner: { js: 'var require = () => ({});' },
    define: {
      global: 'globalThis',
      __DEV__: 'false',
      'process.env.NODE_ENV': '"production"',
      'process.env.EXPO_OS': '"web"',
      'process.env': '{}',
    },
  });
  return result.outputFiles[0].text;
};
