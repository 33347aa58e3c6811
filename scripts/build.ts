import { buildBundle, finish } from './run';

const build = async () => {
  await buildBundle('web');
  await buildBundle('android');
};

finish(build());
