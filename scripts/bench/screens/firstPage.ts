import compression from 'compression';
import express from 'express';
import { createServer } from 'node:https';
import type { AddressInfo } from 'node:net';
import { join } from 'node:path';
import { certificate } from '../../../server/certificate';
import { run } from '../../run';
import { slowDown, toolsOf, type Frame, type ScreenMeasurement } from '../chromium';
import type { Figure } from '../measure';

const ONE_TEXT = join(__dirname, '../oneText');
const BUILT = join(__dirname, '../../../dist/oneText');

/** A weak mobile connection, and a phone that is no longer young. */
const LINE = { offline: false, latency: 150, downloadThroughput: 200_000, uploadThroughput: 95_000 };
const SLOWER = 6;
const TURNS = 3;

/** An app that shows one text and nothing else, from the same framework and by the same way. */
const serveOneText = async () => {
  await run('expo', ['export', '--platform', 'web', '--output-dir', BUILT], {}, ONE_TEXT);
  const server = createServer(await certificate(), express().use(compression(), express.static(BUILT)));
  await new Promise<void>((resolve) => void server.listen(0, '127.0.0.1', resolve));
  return { url: `https://localhost:${(server.address() as AddressInfo).port}`, stop: () => server.close() };
};

/** When the page shows a text. A heading for screen readers alone is a point that nobody sees. */
const firstText = () => {
  const texts = document.createTreeWalker(document.getElementById('root') ?? document, NodeFilter.SHOW_TEXT);
  while (texts.nextNode()) {
    const element = texts.currentNode.parentElement!;
    if (element.clientHeight > 1 && element.checkVisibility({ opacityProperty: true })) return performance.now();
  }
  return 0;
};

/** When somebody who has never been there reads the first text, and what has come over the line until then. */
const visit = async ({ browser }: Frame, url: string) => {
  const context = await browser.newContext({ viewport: { width: 412, height: 915 }, isMobile: true, ignoreHTTPSErrors: true });
  const page = await context.newPage();
  const tools = await toolsOf(page);
  let bytes = 0;
  tools.on('Network.dataReceived', ({ encodedDataLength }) => (bytes += encodedDataLength));
  await tools.send('Network.enable');
  await tools.send('Network.emulateNetworkConditions', LINE);
  await slowDown(page, SLOWER);
  await page.goto(url, { waitUntil: 'commit' });
  const text = await page.waitForFunction(firstText);
  const visited = { ms: Number(await text.jsonValue()), kB: bytes / 1000 };
  await context.close();
  return visited;
};

export const measure: ScreenMeasurement = async (frame) => {
  const oneText = await serveOneText();
  const best = async (url: string) => {
    const visits = [];
    for (let turn = 0; turn < TURNS; turn++) visits.push(await visit(frame, url));
    return visits.reduce((one, other) => (other.ms < one.ms ? other : one));
  };
  const least = await best(oneText.url);
  oneText.stop();
  const figures: Figure[] = [];
  const PAGES = { 'somebody new': frame.server.url, 'who has a link to a server': `${frame.server.url}/app?h=${frame.server.address}` };
  for (const [who, url] of Object.entries(PAGES)) {
    const { ms, kB } = await best(url);
    figures.push({ name: `The first text for ${who}, on a weak line`, ms, limit: 2 * least.ms, basis: '2 × an app with one text' });
    figures.push({ name: `What has come until then`, kB, limit: 250 });
  }
  return figures;
};
