import { createHash } from 'node:crypto';
import { cp, mkdtemp, readFile, rm, symlink, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';
import { Permissions } from '../src/platform/permissionTypes';
import { run } from './run';

const SOURCES = ['app.json', 'app.config.ts', 'package.json', 'tsconfig.json', 'index.ts', 'images', 'modules'];

/** Generates the Android project and throws it away: a plugin that fails, or a permission that the app asks for in vain, fails here. */
export const checkAndroidProject = async () => {
  const folder = await mkdtemp(join(tmpdir(), 'quelmira-'));
  try {
    for (const source of SOURCES) await cp(source, join(folder, source), { recursive: true });
    await symlink(resolve('node_modules'), join(folder, 'node_modules'));
    await run('expo', ['prebuild', '--platform', 'android', '--no-install'], {}, folder);
    const manifest = await readFile(join(folder, 'android/app/src/main/AndroidManifest.xml'), 'utf8');
    const missing = Object.values(Permissions).filter((name) => !manifest.includes(`uses-permission android:name="${name}"`));
    if (missing.length > 0) throw new Error(`The Android manifest lacks ${missing.join(', ')}: add them to app.json`);
    // A scan counts as a look at the position otherwise, and finds nothing for whoever has not allowed the exact one.
    if (!/BLUETOOTH_SCAN"[^>]*neverForLocation/.test(manifest))
      throw new Error('The Android manifest does not say what BLUETOOTH_SCAN is for');
  } finally {
    await rm(folder, { recursive: true, force: true });
  }
};

/** What the project is made from, besides the settings of the build. */
const ORIGINS = ['app.json', 'app.config.ts', 'package-lock.json'];
const MARK = 'android/.origin';

const originOf = async () => {
  const settings = Object.entries(process.env).filter(([name]) => name.startsWith('EXPO_PUBLIC_'));
  const hash = createHash('sha256').update(JSON.stringify(settings.sort()));
  for (const file of ORIGINS) hash.update(await readFile(file));
  return hash.digest('hex');
};

/** Generates the Android project that the app is built from, if what it is made from has changed: the next build begins from nothing. */
export const updateAndroidProject = async () => {
  const origin = await originOf();
  if ((await readFile(MARK, 'utf8').catch(() => '')) === origin) return;
  await run('expo', ['prebuild', '--platform', 'android', '--clean', '--no-install']);
  await writeFile(MARK, origin);
};
