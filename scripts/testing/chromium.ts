import { execFileSync } from 'node:child_process';
import { accessSync, constants } from 'node:fs';
import { delimiter, join } from 'node:path';
import { chromium, type Browser } from 'playwright-core';
import { LONGEST_STEP } from './until';

const onPath = (name: string) =>
  (process.env.PATH ?? '')
    .split(delimiter)
    .map((folder: string) => join(folder, name))
    .find((file: string) => {
      try {
        accessSync(file, constants.X_OK);
        return true;
      } catch {
        return false;
      }
    });

const installed = () => process.env.CHROMIUM ?? ['chromium', 'chromium-browser', 'google-chrome'].map(onPath).find(Boolean);

/** The browser for the tests; as root on Debian it is installed when it is missing. */
export const findChromium = () => {
  const found = installed();
  if (found) return found;
  if (process.getuid?.() === 0 && onPath('apt-get')) {
    const options = { stdio: 'inherit', env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' } } as const;
    execFileSync('apt-get', ['update', '-q'], options);
    execFileSync('apt-get', ['install', '-qy', 'chromium'], options);
  }
  const added = installed();
  if (!added) throw new Error('The browser tests need Chromium: install it (Debian: "apt install chromium"), or name it in CHROMIUM.');
  return added;
};

/** Its camera, microphone and their permissions are made up, and it asks nobody outside for anything. */
export const launchChromium = async () => {
  const browser = await chromium.launch({
    executablePath: findChromium(),
    args: [
      '--use-fake-device-for-media-stream',
      '--use-fake-ui-for-media-stream',
      // Without permission to film, pages hide their address behind a name that nobody resolves here.
      // A page that a test has written itself counts as one from outside, which may not ask this machine.
      // Each window keeps two more pages ready for its address bar, which cost as much as the app's own.
      '--disable-features=WebRtcHideLocalIpsWithMdns,LocalNetworkAccessChecks,WebUIOmniboxPopup,WebUIOmniboxAimPopup',
      '--disable-background-networking',
      '--disable-component-update',
      '--disable-sync',
      '--disable-quic',
    ],
  });
  browser.on('context', (context) => context.setDefaultTimeout(LONGEST_STEP));
  return browser;
};

/** After each test: what it has left open would take the time of the next one, and ask the same server. */
export const closePages = (browser: Browser) => Promise.all(browser.contexts().map((context) => context.close()));
