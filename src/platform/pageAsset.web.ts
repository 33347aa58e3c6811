const scripts = new Map<string, Promise<string>>();

const load = async (name: string) => {
  const response = await fetch(`/pages/${name}.js`);
  if (!response.ok) throw new Error(`There is no page "${name}"`);
  return response.text();
};

/** The script of one of the app's own web pages. Once loaded it is kept, so that the page opens without a connection too. */
export const pageAsset = (name: string): Promise<string> => {
  const script = scripts.get(name) ?? load(name);
  scripts.set(name, script);
  script.catch(() => scripts.delete(name));
  return script;
};
