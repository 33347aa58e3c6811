import { X509Certificate } from 'node:crypto';
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { generate } from 'selfsigned';

const folder = join(__dirname, '.data');

/** Where the certificate lies. A Node process trusts the server when NODE_EXTRA_CA_CERTS names this file at its start. */
export const CERTIFICATE_FILE = join(folder, 'certificate.pem');
const KEY_FILE = join(folder, 'key.pem');

const DAY = 24 * 60 * 60 * 1000;

const isGood = () =>
  existsSync(CERTIFICATE_FILE) &&
  existsSync(KEY_FILE) &&
  Date.parse(new X509Certificate(readFileSync(CERTIFICATE_FILE)).validTo) > Date.now() + DAY;

/** Gives the kept certificate, made at the first start, so that a browser asks about it only once. */
export const certificate = async () => {
  if (!isGood()) {
    const made = await generate([{ name: 'commonName', value: 'localhost' }], {
      algorithm: 'sha256',
      notBeforeDate: new Date(Date.now() - DAY),
      notAfterDate: new Date(Date.now() + 800 * DAY),
      extensions: [
        { name: 'basicConstraints', cA: true, critical: true },
        { name: 'keyUsage', digitalSignature: true, keyEncipherment: true, keyCertSign: true, critical: true },
        { name: 'extKeyUsage', serverAuth: true },
        {
          name: 'subjectAltName',
          altNames: [
            { type: 2, value: 'localhost' },
            { type: 7, ip: '127.0.0.1' },
          ],
        },
      ],
    });
    mkdirSync(folder, { recursive: true });
    writeFileSync(KEY_FILE, made.private, { mode: 0o600 });
    writeFileSync(CERTIFICATE_FILE, made.cert);
  }
  return { cert: readFileSync(CERTIFICATE_FILE), key: readFileSync(KEY_FILE) };
};

if (require.main === module) void certificate().then(() => console.log(CERTIFICATE_FILE));
