import { spawn } from 'node:child_process';
import { prepareFirstPage } from './firstPage';
import { buildPages } from './pages';

/** Expo asks nothing and sends nothing home. */
export const ENVIRONMENT = { EXPO_NO_TELEMETRY: '1', EXPO_OFFLINE: '1', CI: '1' };

/** Runs a command of the project with its output shown; fails when the command does. */
export const run = (command: string, args: string[], env: Record<string, string> = {}, cwd?: string) =>
  new Promise<void>((resolve, reject) => {
    const child = spawn(command, args, { stdio: 'inherit', cwd, env: { ...process.env, ...ENVIRONMENT, ...env } });
    child.on('error', reject);
    child.on('exit', (code) => (code === 0 ? resolve() : reject(new Error(`${command} ${args.join(' ')} failed`))));
  });

export const buildBundle = async (platform: 'web' | 'android') => {
  // The phone's bundle takes the pages in; the browser's folder is emptied before it is filled.
  if (platform === 'android') await buildPages(platform);
  // The tests run the phone's script in an engine that has no use for bytecode, and name the lines where something fails.
  const readable = platform === 'android' ? ['--no-bytecode', '--no-minify'] : [];
  await run('expo', ['export', '--platform', platform, '--output-dir', `dist/${platform}`, ...readable]);
  if (platform === 'android') return;
  await prepareFirstPage('dist/web');
  await buildPages(platform);
};

/** The end of a script: a failure has shown its own output. */
export const finish = (work: Promise<unknown>) =>
  work.catch((error: Error) => {
    console.error(error.message);
    process.exit(1);
  });
