import { CERTIFICATE_FILE, certificate } from '../server/certificate';
import { buildBundle, finish, run } from './run';
import { findChromium } from './testing/chromium';

/**
 * Runs the table of measurements once Chromium, the certificate and the web bundle are there, and
 * hands on its arguments.
 */
const bench = async () => {
  await findChromium();
  await certificate();
  await buildBundle('web');
  await run('tsx', ['scripts/bench/table.ts', ...process.argv.slice(2)], { NODE_EXTRA_CA_CERTS: CERTIFICATE_FILE });
};

finish(bench());
