/*
 * Runs one proof, named by the first argument of the command line, and hands it the remaining
 * arguments. The certificate is awaited before any proof starts, because the processes that the
 * proofs start are pointed to its file.
 */
import { CERTIFICATE_FILE, certificate } from '../server/certificate';
import { buildBundle, finish, run } from './run';
import { findChromium } from './testing/chromium';

/**
 * Node reads this variable only when a process starts, so it is given to the child processes.
 */
const trusting = { NODE_EXTRA_CA_CERTS: CERTIFICATE_FILE };

const proveInBrowser = async (tests: string, env = {}) => {
  await findChromium();
  await run('jest', [tests], { ...trusting, ...env, PROVE: '1' });
};

/** What takes too long for the tests, which do the same on a small scale. */
const PROOFS: Record<string, (options: string[]) => Promise<void>> = {
  uploads: () => proveInBrowser('e2e/uploads'),
  screens: async (options) => {
    await buildBundle('web');
    await proveInBrowser('e2e/screens', { ONLY: options.join(' ') });
  },
  chance: (options) => run('tsx', ['scripts/chance/play.ts', ...options], trusting),
};

/**
 * `screens a b` runs `screens` with `ONLY` set to `a b`; without arguments it is `uploads`.
 */
const prove = async ([name = 'uploads', ...options]: string[]) => {
  const proof = PROOFS[name];
  if (!proof) throw new Error(`There is no proof "${name}", but: ${Object.keys(PROOFS).join(', ')}`);
  await certificate();
  await proof(options);
};

finish(prove(process.argv.slice(2)));
