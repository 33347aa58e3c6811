import { updateAndroidProject } from './androidProject';
import { buildPages } from './pages';
import { finish, run } from './run';

/**
 * Brings the Android project up to date, builds the pages, then runs the app.
 */
const start = async () => {
  await updateAndroidProject();
  await buildPages('android');
  await run('expo', ['run:android', ...process.argv.slice(2)]);
};

finish(start());
