// Writes the ready-made shapes that the icons name as glyphs.NAME: those of src/icons/firstPage.ts into firstGlyphs.ts, so that the
// first page comes with them alone, the others into glyphs.ts. Run it with `npx tsx scripts/glyphs.ts`.
import * as mdi from '@mdi/js';
import { readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import Path from 'svg-path-commander';

const folder = join(__dirname, '../src/icons');
const FIRST = 'firstPage.ts';

const namesIn = (files: string[]) => {
  const code = files.map((file) => readFileSync(join(folder, file), 'utf8')).join();
  return [...new Set(code.match(/(?<=[ ([]glyphs\.)\w+/g))].sort();
};

const shape = (name: string) => {
  const data = (mdi as Record<string, string>)[`mdi${name[0].toUpperCase()}${name.slice(1)}`];
  if (!data) throw new Error(`There is no ready-made shape "${name}"`);
  const { x, y, width, height } = new Path(data).getBBox();
  const box = [x, y, width, height].map((value) => Number(value.toFixed(2)));
  return `export const ${name}: Shape = [${box.join(', ')}, '${data}'];\n`;
};

const head = `// Written by scripts/glyphs.ts, do not edit.
// Path data of Material Design Icons, Copyright (c) Pictogrammers, Apache License 2.0: https://www.apache.org/licenses/LICENSE-2.0
import type { Shape } from './svg';
`;
const write = (file: string, names: string[], start = '') =>
  writeFileSync(join(folder, file), `${head}${start}\n${names.map(shape).join('')}`);

const first = namesIn([FIRST]);
const others = namesIn(readdirSync(folder).filter((file) => file !== FIRST)).filter((name) => !first.includes(name));
write('firstGlyphs.ts', first);
write('glyphs.ts', others, "export * from './firstGlyphs';\n");
