import { build } from 'esbuild';
import { join } from 'node:path';
import type { Page } from 'playwright-core';

const root = join(__dirname, '../..');
const endings = ['.tsx', '.ts', '.jsx', '.js'];

const start = (file: string) => `
  import { AppRegistry } from 'react-native';
  import Page from ${JSON.stringify(`./${file}`)};
  AppRegistry.registerComponent('page', () => Page);
  AppRegistry.runApplication('page', { rootTag: document.getElementById('root') });
`;

/** Builds a page that exists only for tests, from a file whose default export is its component: one HTML text with everything inside. */
export const bundlePage = async (file: string) => {
  const result = await build({
    stdin: { contents: start(file), resolveDir: root },
    bundle: true,
    write: false,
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
  const script = result.outputFiles[0].text.replace(/<\/(?=script)/gi, '<\\/');
  return `<!doctype html>
<html lang="en">
  <head>
    <meta charset="utf-8" />
    <meta name="viewport" content="width=device-width, initial-scale=1" />
    <style>html, body, #root { height: 100%; margin: 0; background: #000; overflow: hidden } #root { display: flex }</style>
  </head>
  <body>
    <div id="root"></div>
    <script>${script}</script>
  </body>
</html>`;
};

/** Opens such a page on a secure origin of its own, where storage and the like work as in the app. */
export const openPage = async (page: Page, file: string) => {
  const body = await bundlePage(file);
  await page.route('https://page.test/**', (route) => route.fulfill({ contentType: 'text/html', body }));
  await page.goto('https://page.test/');
};
