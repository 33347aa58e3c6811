import { checkAndroidProject } from './androidProject';
import { compileForPhone } from './hermes';
import { buildBundle, finish } from './run';

const build = async () => {
  await buildBundle('web');
  await buildBundle('android');
  await compileForPhone();
  await checkAndroidProject();
};

finish(build());
