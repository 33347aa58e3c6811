import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';

const PACKAGES = join(__dirname, '../../../node_modules');

/** The folders of all packages, also of those that belong to an organisation. */
export const packages = (): string[] =>
  readdirSync(PACKAGES).flatMap((name) =>
    name.startsWith('@') ? readdirSync(join(PACKAGES, name)).map((inner) => join(PACKAGES, name, inner)) : join(PACKAGES, name),
  );

export const packageFolder = (name: string) => join(PACKAGES, name);

/** All files below a folder whose path ends so. */
export const filesBelow = (folder: string, end: RegExp): string[] =>
  !existsSync(folder)
    ? []
    : readdirSync(folder, { withFileTypes: true }).flatMap((entry) => {
        const path = join(folder, entry.name);
        if (entry.isDirectory()) return filesBelow(path, end);
        return end.test(path) ? path : [];
      });

export const read = (file: string) => readFileSync(file, 'utf8');
