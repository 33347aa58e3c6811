/*
 * Turns the script of the Android export into Hermes bytecode, with the compiler binary that fits
 * the system this runs on. The export has to be there already, as the script is looked up in its
 * folder.
 */
import { readdir } from 'node:fs/promises';
import { join } from 'node:path';
import { run } from './run';

const FOLDER = 'dist/android/_expo/static/js/android';
const COMPILERS: Partial<Record<NodeJS.Platform, string>> = {
  linux: 'linux64-bin/hermesc',
  darwin: 'osx-bin/hermesc',
  win32: 'win64-bin/hermesc.exe',
};

/** Makes of the phone's script what a phone runs. What its engine cannot read fails here. */
export const compileForPhone = async () => {
  const compiler = COMPILERS[process.platform];
  if (!compiler) throw new Error(`The phone's script cannot be compiled on ${process.platform}`);
  // The name is looked up because only its ending is relied on; the first match is taken.
  const script = (await readdir(FOLDER)).find((name) => name.endsWith('.js'))!;
  const options = ['-O', '-w', '-emit-binary', '-out', 'dist/android/index.android.bundle'];
  await run(join('node_modules/hermes-compiler/hermesc', compiler), [...options, join(FOLDER, script)]);
};
