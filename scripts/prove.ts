import { CERTIFICATE_FILE, certificate } from '../server/certificate';
import { finish, run } from './run';
import { findChromium } from './testing/chromium';

/** What takes too long for the tests, which do the same on a small scale. */
const prove = async () => {
  await findChromium();
  await certificate();
  await run('jest', ['e2e/uploads'], { NODE_EXTRA_CA_CERTS: CERTIFICATE_FILE, PROVE: '1' });
};

finish(prove());
