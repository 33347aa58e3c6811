import { isDeepStrictEqual } from 'node:util';
import { runInThisContext } from 'node:vm';
import fontGlyphs from '../src/icons/fontGlyphs.json';
import texts from '../src/i18n/en.json';

type Table = { [name: string]: Table | string | number };

const TABLE = /(?<=^__d\(function\([\w,]+\)\{\w+\.exports=)\{.*\}(?=\},(\d+),\[\]\);$)/gm;
const LITERAL = /(?<=(['"`]))([\w:-]+)(\1|\$\{)/g;

/** What is wanted of a table, and the rest of it. */
const halves = (table: Table, isWanted: (path: string) => boolean, path = ''): [Table, Table] => {
  const [first, later]: [Table, Table] = [{}, {}];
  for (const [name, value] of Object.entries(table)) {
    if (typeof value === 'object') [first[name], later[name]] = halves(value, isWanted, `${path}${name}:`);
    else (isWanted(path + name) ? first : later)[name] = value;
  }
  return [first, later];
};

/** The texts that could be names, and the beginnings of those that a value completes. */
const namesIn = (modules: string[]) => {
  const [whole, starts] = [new Set<string>(), [] as string[]];
  for (const [, , name, end] of modules.join().matchAll(LITERAL)) {
    if (end === '${' || name.endsWith(':')) starts.push(name);
    else whole.add(name);
  }
  return { whole, starts };
};

/**
 * The main script has all English texts and all glyphs, and the first page shows a few of them. So the script keeps those that its own
 * code names; `later` adds the others to the same tables.
 */
export const splitTables = (script: string) => {
  const modules = script.replace(TABLE, '').split('\n__d(');
  const named = namesIn(modules);
  const icons = namesIn(modules.filter((code) => /FontIcon|[iI]con(Name)?:/.test(code)));
  const isText = (path: string) => named.whole.has(path.replace(/_other$/, '')) || named.starts.some((start) => path.startsWith(start));
  const isGlyph = (path: string) => {
    const [, , glyph] = path.split(':');
    return !glyph || icons.whole.has(glyph);
  };

  const additions: string[] = [];
  const first = script.replace(TABLE, (text, id) => {
    const table = runInThisContext(`(${text})`) as Table;
    const isWanted = isDeepStrictEqual(table, texts) ? isText : isDeepStrictEqual(table, fontGlyphs) ? isGlyph : undefined;
    if (!isWanted) return text;
    const [wanted, rest] = halves(table, isWanted);
    additions.push(`add(__r(${id}),${JSON.stringify(rest)});`);
    return JSON.stringify(wanted);
  });
  if (additions.length !== 2) throw new Error('The main script lacks the texts or the glyphs');
  const add = 'const add=(to,from)=>{for(const name in from)to[name]instanceof Object?add(to[name],from[name]):to[name]=from[name]};';
  return { first, later: `(()=>{${add}${additions.join('')}})();` };
};
