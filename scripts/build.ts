import { checkAndroidProject } from './androidProject';
import { buildBundle, finish } from './run';

const build = async () => {
  await buildBundle('web');
  await buildBundle('android');
  await checkAndroidProject();
};

finish(build());
