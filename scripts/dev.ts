import { finish, run } from './run';

/** The bundler that reloads the app on each change; the server hands its pages and scripts on, so that all stays one origin. */
const BUNDLER_PORT = '8081';

process.argv.push('--bundler', BUNDLER_PORT);
finish(Promise.all([run('expo', ['start', '--port', BUNDLER_PORT, '--localhost'], { CI: '' }), import('../server/start')]));
