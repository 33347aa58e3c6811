import { buildPages } from './pages';
import { finish, run } from './run';

const start = async () => {
  await buildPages('android');
  await run('expo', ['run:android', ...process.argv.slice(2)]);
};

finish(start());
