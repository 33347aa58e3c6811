import { createHash } from 'node:crypto';
import { readdir, readFile, rm, writeFile } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import { splitMainScript } from './mainScript';
import { splitTables } from './tables';

/**
 * The bundler's page loads a main script and what several later files share. This leaves to the first page what it needs itself;
 * `src/platform/importing.ts` loads the shared script by the name that stays in the page.
 */
export const prepareFirstPage = async (folder: string) => {
  const file = join(folder, 'index.html');
  const page = await readFile(file, 'utf8');
  const take = async (name: string) => {
    const [tag, address] = new RegExp(`<script src="([^"]*/${name}-[^"]*)" defer></script>`).exec(page) ?? [];
    if (!tag) throw new Error(`The page has no script "${name}"`);
    const script = await readFile(join(folder, address), 'utf8');
    await rm(join(folder, address));
    return { tag, script, path: dirname(address) };
  };
  const runtime = await take('__expo-metro-runtime');
  const main = await take('index');
  const shared = await take('__common');
  const write = async (name: string, script: string) => {
    const address = `${main.path}/${name}-${createHash('md5').update(script).digest('hex')}.js`;
    await writeFile(join(folder, address), script);
    return address;
  };

  const tables = splitTables(main.script);
  let { first } = tables;
  // Whoever reads another language than English would wait for the shared script before the first text.
  for (const name of await readdir(join(folder, main.path))) {
    const script = await readFile(join(folder, main.path, name), 'utf8');
    if (/^__d\(.*,\[\]\);\s*$/.test(script)) first = first.replaceAll(`/${name}"`, `/${name}#alone"`);
  }
  const sharedAddress = await write('shared', shared.script + tables.later);
  // Before all pictures: the first script comes over the connection that is already open.
  let head = `<meta name="shared-script" content="${sharedAddress}">`;
  for (const [name, script] of Object.entries(splitMainScript(`${runtime.script}\n${first}`)))
    head += `<script src="${await write(name, script)}" defer></script>`;
  const lighter = [runtime, main, shared].reduce((text, { tag }) => text.replace(tag, ''), page);
  await writeFile(
    file,
    lighter.replace('</head>', () => `${head}</head>`),
  );
};
