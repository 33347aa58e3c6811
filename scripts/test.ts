/*
 * Checks types, lint rules and formatting while both bundles are built, and starts Jest only when
 * all of that has succeeded.
 */
import { CERTIFICATE_FILE, certificate } from '../server/certificate';
import { buildBundle, finish, run } from './run';
import { findChromium } from './testing/chromium';

/** The bundles are there: "npm run build" has made them. */
const BUILT = '--built';

const test = async () => {
  const options = process.argv.slice(2);
  await findChromium();
  await certificate();
  // The builds start right here and run side by side with the checks below.
  const bundles = options.includes(BUILT) ? [] : [buildBundle('web'), buildBundle('android')];
  await Promise.all([run('tsc', ['--noEmit']), run('eslint', ['.']), run('prettier', ['--check', '.']), ...bundles]);
  await run(
    'jest',
    options.filter((option) => option !== BUILT),
    { NODE_EXTRA_CA_CERTS: CERTIFICATE_FILE },
  );
};

finish(test());
