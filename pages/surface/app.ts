import { PLAIN_OPERATIONS, type PageGlobals, type PageMessage } from '../../src/data/drawings/pageContract';

type Host = { ReactNativeWebView?: { postMessage(text: string): void } };

/** What the app has set before the page starts. */
export const given = globalThis as unknown as Partial<PageGlobals>;

/** Tells the app. */
export const post = (message: PageMessage) => (globalThis as Host).ReactNativeWebView?.postMessage(JSON.stringify(message));

/** What cannot be had must not pass for something without content. */
export const tellUnloaded = ({ name }: { name: string }) => post({ type: 'notify', msg: `${name}: ${given.failedToLoad}` });

type Operations = Record<string, unknown>;

/** Offers the page's operations to the app as `bridge`. What it calls before `init` is kept until then. */
export const offer = (start: () => Operations) => {
  let operations: Operations | undefined;
  const waiting: [name: string, given: unknown[]][] = [];

  const call = (name: string, texts: unknown[]) => {
    const values = PLAIN_OPERATIONS.has(name) ? texts : texts.map((text) => JSON.parse(text as string));
    (operations![name] as (...values: unknown[]) => void)(...values);
  };
  const bridge = new Proxy<Operations>(
    {},
    {
      get: (_, name: string) => {
        if (operations && typeof operations[name] !== 'function') return operations[name];
        return (...texts: unknown[]) => (operations ? call(name, texts) : void waiting.push([name, texts]));
      },
    },
  );
  const init = () => {
    operations = start();
    for (const [name, texts] of waiting) call(name, texts);
    post({ type: 'loaded' });
  };
  Object.assign(window, { bridge, init });
};
