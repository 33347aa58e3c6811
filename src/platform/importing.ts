type Import = (module: number, files: Record<number, string> | null, name?: string) => Promise<unknown>;

// eslint-disable-next-line @typescript-eslint/no-require-imports
const load: Import & { prefetch: Import } = require('expo/internal/async-require-module');
const loadFile = (path: string) =>
  (globalThis as unknown as { __loadBundleAsync: (path: string) => Promise<void> }).__loadBundleAsync(path);

/**
 * What several of the files that come later have in common lies in one more file. The page would load that before the app; the build
 * leaves only its name there, and it comes together with the first of those files. The build marks the files that need nothing of it.
 */
const shared = globalThis.document?.querySelector<HTMLMetaElement>('meta[name="shared-script"]')?.content;

const importing: Import = async (module, files, name) => {
  const file = files?.[module];
  if (shared && !file?.endsWith('#alone')) {
    void load.prefetch(module, files, name);
    await loadFile(shared);
  }
  // Without it, `load` would look for the module first, and each file would leave an error in the log, where nobody would find the others.
  if (file) await loadFile(file);
  return load(module, files, name);
};

// The bundler's own code calls it, and knows no exports by name.
module.exports = Object.assign(importing, load);
