import { parseArgs } from 'node:util';
import { startServer } from './server';

const readOptions = () => {
  try {
    const options = {
      port: { type: 'string' },
      large: { type: 'boolean' },
      controls: { type: 'boolean' },
      bundler: { type: 'string' },
    } as const;
    return parseArgs({ options }).values;
  } catch (error) {
    console.error(`${(error as Error).message}\nThere are --port NUMBER, --large, --controls and --bundler PORT.`);
    return process.exit(1);
  }
};
const values = readOptions();

const asPort = (text: string) => {
  const port = Number(text);
  if (Number.isInteger(port) && port >= 0 && port <= 65535) return port;
  console.error(`"${text}" is no port: it must be a whole number up to 65535.`);
  process.exit(1);
};
const port = asPort(values.port ?? process.env.PORT ?? '8443');
const bundler = values.bundler ? asPort(values.bundler) : undefined;

startServer({ port, bundler, withControls: values.controls, isLarge: values.large }).then(
  ({ url }) => {
    console.log(`Quelmira is ready at ${url}`);
    console.log('The browser asks once about the self-signed certificate: accept it.');
    if (values.controls) console.log('Its test controls are open to everybody on this machine (--controls).');
    // A test that has started the server waits for its address, and takes it along when it ends.
    process.send?.(url);
    process.on('disconnect', () => process.exit());
  },
  (error: NodeJS.ErrnoException) => {
    const inUse = error.code === 'EADDRINUSE';
    console.error(inUse ? `Port ${port} is in use. Choose another one with "--port ${port + 1}" or PORT=${port + 1}.` : error);
    process.exit(1);
  },
);
