import { createHash } from 'node:crypto';
import { readFile, rm, writeFile } from 'node:fs/promises';
import { join } from 'node:path';

const MAIN = /<script src="([^"]*\/)index-[^"]*\.js" defer><\/script>/;
const MODULE = /^__d\([^]*?,(\d+),(\[[\d,]*\]|\{.*\})\);$/gm;
const RUN = /^__r\(\d+\);$/gm;

/**
 * On a weak line the first page's script is on its way for seconds, and then a slow phone works on it for one more. So it comes in two
 * files: the framework, which the entry imports first, already runs while the app's own code is still coming.
 */
export const splitMainScript = async (folder: string) => {
  const page = await readFile(join(folder, 'index.html'), 'utf8');
  const [tag, path] = MAIN.exec(page) ?? [];
  if (!tag) throw new Error('The page has no main script');
  const file = join(folder, tag.split('"')[1]);
  const script = await readFile(file, 'utf8');

  const found = [...script.matchAll(MODULE)].map(({ index, 1: id, 2: imports }) => ({
    index,
    id: Number(id),
    imports: JSON.parse(imports),
  }));
  const known = new Set(found.map(({ id }) => id));
  const modules = found.map(({ imports, ...module }) => ({
    ...module,
    needs: (Object.values(imports) as number[]).filter((id) => known.has(id)),
  }));
  const [entry, ...others] = modules;
  /** What runs early may need nothing that comes later. */
  const isWhole = (cut: { id: number; index: number }) =>
    others.every(({ id, index, needs }) => (index < cut.index ? id < cut.id && needs.every((need) => need < cut.id) : id >= cut.id));
  const second = others.filter((module) => entry.needs.includes(module.id) && module.index < script.length / 2 && isWhole(module)).at(-1);
  if (!second) throw new Error('The main script has no part that can run by itself');

  const runs = script.match(RUN)!;
  const first = [...runs.slice(0, -1), ...entry.needs.filter((id) => id < second.id).map((id) => `__r(${id});`)];
  // The engine reads the whole script once more when something asks on which of its lines it is, as React does while it starts. What
  // runs after the script is on none of them.
  const write = async (name: string, modules: string, starts: string[]) => {
    const text = `${modules}queueMicrotask(()=>{${starts.join('')}});`;
    const address = `${path}${name}-${createHash('md5').update(text).digest('hex')}.js`;
    await writeFile(join(folder, address), text);
    return `<script src="${address}" defer></script>`;
  };
  const tags = [
    await write('framework', script.slice(0, second.index), first),
    await write('index', script.slice(second.index).replace(RUN, ''), runs.slice(-1)),
  ];
  await rm(file);
  await writeFile(
    join(folder, 'index.html'),
    page.replace(tag, () => tags.join('')),
  );
};
