/*
 * Builds both bundles and checks the Android project side by side; only the phone compilation
 * waits, for the Android bundle.
 */
import { checkAndroidProject } from './androidProject';
import { compileForPhone } from './hermes';
import { buildBundle, finish } from './run';

const build = () => Promise.all([buildBundle('web'), buildBundle('android').then(compileForPhone), checkAndroidProject()]);

finish(build());
