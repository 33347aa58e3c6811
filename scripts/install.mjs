// Runs before anything is installed, so it is plain Node and uses no package.
import { spawnSync } from 'node:child_process';
import { readFileSync } from 'node:fs';

const packagesOf = (file) => {
  try {
    return JSON.parse(readFileSync(file, 'utf8')).packages;
  } catch {
    return {};
  }
};

const wanted = packagesOf('package-lock.json');
const installed = packagesOf('node_modules/.package-lock.json');
// An optional package may belong to another system.
const lacks = Object.entries(wanted).some(([path, { version, optional }]) => path && !optional && installed[path]?.version !== version);

if (lacks) {
  console.log('Installing what the app needs ...');
  const { status } = spawnSync('npm', ['ci'], { stdio: 'inherit', shell: process.platform === 'win32' });
  process.exit(status ?? 1);
}
