import { spawn } from 'node:child_process';
import { createServer, type AddressInfo } from 'node:net';
import { setTimeout as sleep } from 'node:timers/promises';
import { serve } from '../server/start';
import { watchPages } from './pages';
import { ENVIRONMENT, finish } from './run';

const freePort = () =>
  new Promise<number>((resolve) => {
    const probe = createServer().listen(0, 'localhost', () => {
      const { port } = probe.address() as AddressInfo;
      probe.close(() => resolve(port));
    });
  });

/** Starts the bundler that follows each change of the app's code. */
const startBundler = async (port: number) => {
  const bundler = spawn('expo', ['start', '--port', String(port), '--localhost'], {
    stdio: ['ignore', 'pipe', 'inherit'],
    env: { ...process.env, ...ENVIRONMENT, CI: '' },
  });
  bundler.on('exit', (code) => process.exit(code ?? 1));
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'] as const)
    process.on(signal, () => {
      bundler.kill();
      process.exit();
    });
  // The bundler's greeting is thrown away: it names an address at which the server does not answer.
  bundler.stdout.resume();
  const isReady = () =>
    fetch(`http://localhost:${port}/status`).then(
      ({ ok }) => ok,
      () => false,
    );
  while (!(await isReady())) await sleep(200);
  bundler.stdout.pipe(process.stdout);
};

const dev = async () => {
  const port = await freePort();
  await watchPages();
  // The server hands the bundler's pages and scripts on, so that all stays one origin.
  await serve(() => startBundler(port), port);
};

finish(dev());
