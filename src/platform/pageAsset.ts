/** The script of one of the app's own web pages, which `pages/` holds under this name. */
export const pageAsset = async (name: string): Promise<string> => {
  // Written by the build just before the app's own bundle.
  const script = require('../../dist/pages.json')[name];
  if (!script) throw new Error(`There is no page "${name}"`);
  return script;
};
