import memoize from 'lodash/memoize';
import type { Page } from 'playwright-core';
import { scriptElement } from '../../src/core/pageScript';
import { bundleScript } from './script';

const start = (file: string) => `
  import { AppRegistry } from 'react-native';
  import Page from ${JSON.stringify(`./${file}`)};
  AppRegistry.registerComponent('page', () => Page);
  AppRegistry.runApplication('page', { rootTag: document.getElementById('root') });
`;

/** Builds a page that exists only for tests, from a file whose default export is its component: one HTML text with everything inside. */
export const bundlePage = memoize(async (file: string) => {
  const script = scriptElement(await bundleScript(start(file)));
  return `<!doctype html>
<html lang="en">
  <head>
    <meta charset="utf-8" />
    <meta name="viewport" content="width=device-width, initial-scale=1" />
    <style>html, body, #root { height: 100%; margin: 0; background: #000; overflow: hidden } #root { display: flex }</style>
  </head>
  <body>
    <div id="root"></div>
    ${script}
  </body>
</html>`;
});

/** Opens such a page on a secure origin of its own, where storage and the like work as in the app. */
export const openPage = async (page: Page, file: string) => {
  const body = await bundlePage(file);
  await page.route('https://page.test/**', (route) => route.fulfill({ contentType: 'text/html', body }));
  await page.goto('https://page.test/');
};

/** What the page holds in memory, with what its scripts have read of files. */
export const memory = async (page: Page) => {
  const tools = await page.context().newCDPSession(page);
  await tools.send('HeapProfiler.collectGarbage');
  const { usedSize, backingStorageSize } = await tools.send('Runtime.getHeapUsage');
  await tools.detach();
  return usedSize + backingStorageSize;
};
