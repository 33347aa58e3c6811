const MODULE = /^__d\([^]*?,(\d+),(\[[\d,]*\]|\{.*\})\);$/gm;
const RUN = /^__r\(\d+\);$/gm;

/**
 * On a weak line the first page's script is on its way for seconds, and then a slow phone works on it for one more. So it comes in two
 * pieces: the framework, which the entry imports first, already runs while the app's own code is still coming.
 */
export const splitMainScript = (script: string) => {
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
  // Its first line lets the engine prepare all functions while the script is still coming, and not one by one when they are called.
  const starting = (modules: string, starts: string[]) =>
    `//# allFunctionsCalledOnLoad\n${modules}queueMicrotask(()=>{${starts.join('')}});`;
  return {
    framework: starting(script.slice(0, second.index), first),
    index: starting(script.slice(second.index).replace(RUN, ''), runs.slice(-1)),
  };
};
