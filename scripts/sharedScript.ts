import { readFile, writeFile } from 'node:fs/promises';

const SHARED = /<script src="([^"]*\/__common-[^"]*)" defer><\/script>/;

/** Keeps the first page from loading what only later ones need. `src/platform/importing.ts` loads it by the name that is left. */
export const postponeSharedScript = async (file: string) => {
  const page = await readFile(file, 'utf8');
  const [tag, address] = SHARED.exec(page) ?? [];
  if (tag) await writeFile(file, page.replace(tag, '').replace('</head>', `<meta name="shared-script" content="${address}"></head>`));
};
