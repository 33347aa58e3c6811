import { build, context, type BuildOptions } from 'esbuild';
import { mkdirSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { basename, dirname, join } from 'node:path';

const root = join(__dirname, '..');
const dist = join(root, 'dist');

/** Each file that lies directly in pages/ becomes the script of one page. */
const options = {
  entryPoints: readdirSync(join(root, 'pages'))
    .filter((name) => /^\w+\.ts$/.test(name))
    .map((name) => join(root, 'pages', name)),
  outdir: join(dist, 'web/pages'),
  bundle: true,
  loader: { '.ttf': 'dataurl', '.css': 'text', '.pfb': 'binary', '.wasm': 'binary' },
  // The web view of a phone that has not been updated for long. The target sees to the language alone, and not to what its engine brings.
  target: 'chrome80',
  inject: [join(root, 'pages/older/standIns.ts')],
  logLevel: 'warning',
} satisfies BuildOptions;

/** What the letters of Chinese, Japanese and Korean documents mean. Many of these count on their reader to know it. */
const characterMaps = () => {
  const folder = join(dirname(require.resolve('pdfjs-dist/package.json')), 'cmaps');
  const names = readdirSync(folder).filter((name) => name.endsWith('.bcmap'));
  return JSON.stringify(Object.fromEntries(names.map((name) => [basename(name, '.bcmap'), readFileSync(join(folder, name), 'base64')])));
};
const MAPS = 'characterMaps.json';
const writeMaps = () => {
  mkdirSync(options.outdir, { recursive: true });
  writeFileSync(join(options.outdir, MAPS), characterMaps());
};

/** In a browser the app loads them from its server, on a phone they are part of it. */
export const buildPages = async (platform: 'web' | 'android') => {
  const { outputFiles } = await build({ ...options, minify: true, write: platform === 'web' });
  if (platform === 'web') return writeMaps();
  const scripts = outputFiles!.map(({ path, text }) => [basename(path), text]);
  mkdirSync(dist, { recursive: true });
  writeFileSync(join(dist, 'pages.json'), JSON.stringify({ ...Object.fromEntries(scripts), [MAPS]: characterMaps() }));
};

/** Builds them for browsers, and anew whenever their code changes. */
export const watchPages = async () => {
  writeMaps();
  await (await context({ ...options, sourcemap: 'inline' })).watch();
};
