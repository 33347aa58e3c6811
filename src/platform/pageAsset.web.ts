const files = new Map<string, Promise<string>>();

const load = async (name: string) => {
  const response = await fetch(`/pages/${name}`);
  if (!response.ok) throw new Error(`There is no "${name}" for the pages`);
  return response.text();
};

/** A file of the app's own web pages. Once loaded it is kept, so that the page opens without a connection too. */
export const pageAsset = (name: string): Promise<string> => {
  const file = files.get(name) ?? load(name);
  files.set(name, file);
  file.catch(() => files.delete(name));
  return file;
};
