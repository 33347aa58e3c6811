import { parseArgs } from 'node:util';
import { startServer } from './server';

const readOptions = () => {
  try {
    const options = { port: { type: 'string' }, large: { type: 'boolean' }, controls: { type: 'boolean' } } as const;
    return parseArgs({ options }).values;
  } catch (error) {
    console.error(`${(error as Error).message}\nThere are --port NUMBER, --large and --controls.`);
    return process.exit(1);
  }
};

const readPort = (text: string) => {
  const port = Number(text);
  if (Number.isInteger(port) && port >= 0 && port <= 65535) return port;
  console.error(`"${text}" is no port: it must be a whole number up to 65535.`);
  return process.exit(1);
};

/** Starts the server as the command line says. The app is made ready only when the port has turned out to be free. */
export const serve = async (prepareApp?: () => Promise<void>, bundler?: number) => {
  const { port: wanted, controls: withControls, large: isLarge } = readOptions();
  const port = readPort(wanted || process.env.PORT || '8443');
  const { url, accounts } = await startServer({ port, bundler, withControls, isLarge }).catch((error: NodeJS.ErrnoException) => {
    const next = port + 1;
    const inUse = `Port ${port} is in use. Choose another one: add "-- --port ${next}" to the command, or set PORT=${next}.`;
    console.error(error.code === 'EADDRINUSE' ? inUse : error);
    return process.exit(1);
  });
  await prepareApp?.();
  console.log(`\nQuelmira is ready at ${url}`);
  console.log('The browser asks once about the self-signed certificate: accept it.');
  console.log(`Sample accounts, all with the password "password": ${accounts.join(', ')}. README.md tells who is who.`);
  if (withControls) console.log('Its test controls are open to everybody on this machine (--controls).');
  // A test that has started the server waits for its address, and takes it along when it ends.
  process.send?.(url);
  process.on('disconnect', () => process.exit());
  // Only a process that exits by itself clears away what it has stored.
  for (const signal of ['SIGTERM', 'SIGINT'] as const) process.on(signal, () => process.exit());
};

if (require.main === module) void serve();
