// Writes src/icons/glyphs.ts: the ready-made shapes that the icons name as glyphs.NAME. Run it with `npx tsx scripts/glyphs.ts`.
import * as mdi from '@mdi/js';
import { readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import Path from 'svg-path-commander';

const folder = join(__dirname, '../src/icons');
const target = join(folder, 'glyphs.ts');
const sources = readdirSync(folder).map((file) => readFileSync(join(folder, file), 'utf8'));
const names = [...new Set(sources.join().match(/(?<=[ ([]glyphs\.)\w+/g))].sort();

const shapes = names.map((name) => {
  const data = (mdi as Record<string, string>)[`mdi${name[0].toUpperCase()}${name.slice(1)}`];
  if (!data) throw new Error(`There is no ready-made shape "${name}"`);
  const { x, y, width, height } = new Path(data).getBBox();
  const box = [x, y, width, height].map((value) => Number(value.toFixed(2)));
  return `export const ${name}: Shape = [${box.join(', ')}, '${data}'];\n`;
});

const head = `// Written by scripts/glyphs.ts, do not edit.
// Path data of Material Design Icons, Copyright (c) Pictogrammers, Apache License 2.0: https://www.apache.org/licenses/LICENSE-2.0
import type { Shape } from './svg';
`;
writeFileSync(target, `${head}\n${shapes.join('')}`);
