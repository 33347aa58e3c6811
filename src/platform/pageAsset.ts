/** A file of the app's own web pages: the script of one of them, or what it needs now and then. */
export const pageAsset = async (name: string): Promise<string> => {
  // Written by the build just before the app's own bundle.
  const content = require('../../dist/pages.json')[name];
  if (!content) throw new Error(`There is no "${name}" for the pages`);
  return content;
};
