import { CERTIFICATE_FILE, certificate } from '../server/certificate';
import { buildBundle, finish, run } from './run';
import { findChromium } from './testing/chromium';

const test = async () => {
  await findChromium();
  await certificate();
  await Promise.all([run('tsc', ['--noEmit']), run('eslint', ['.']), run('prettier', ['--check', '.']), buildBundle('web')]);
  await run('jest', process.argv.slice(2), { NODE_EXTRA_CA_CERTS: CERTIFICATE_FILE });
};

finish(test());
