/** A call in Kotlin as Expo's modules are written: `AsyncFunction("name") { key: String -> … }`. */
export interface Call {
  word: string;
  /** `Name` of `Class<Name>`. */
  of?: string;
  /** What stands in its round brackets. */
  given: string;
  /** What stands in its curly brackets. */
  body: string;
}

const CALL = /\b([A-Z]\w*)(?:<(\w+)[\w<>?, ]*>)?(?=\s*[({])/g;
const NOISE = /\/\/.*|\/\*[\s\S]*?\*\/|"""[\s\S]*?"""|"(?:\\.|[^"\\\n])*"/g;

/** Comments go, and no text holds a bracket any more, so that brackets can be counted. */
export const withoutNoise = (source: string) => source.replace(NOISE, (text) => (text.startsWith('/') ? '' : text.replace(/[(){}]/g, '_')));

/** What stands between the bracket at this place and the one that closes it. */
const inside = (source: string, at: number) => {
  let depth = 0;
  for (let end = at; end < source.length; end++) {
    if ('({'.includes(source[end])) depth++;
    if (')}'.includes(source[end]) && --depth === 0) return source.slice(at + 1, end);
  }
  throw new Error('A bracket is never closed');
};

/** The calls that stand directly in a body, without those inside them. */
export const callsIn = (source: string): Call[] => {
  const calls: Call[] = [];
  const pattern = new RegExp(CALL);
  for (let found = pattern.exec(source); found; found = pattern.exec(source)) {
    let end = pattern.lastIndex;
    /** The brackets of this kind, when they come next. */
    const take = (start: RegExp) => {
      const [before] = start.exec(source.slice(end, end + 100)) ?? [];
      if (before === undefined) return '';
      const text = inside(source, end + before.length);
      end += before.length + text.length + 2;
      return text;
    };
    calls.push({ word: found[1], of: found[2], given: take(/^\s*(?=\()/), body: take(/^\s*(?:Coroutine\s*)?(?=\{)/) });
    pattern.lastIndex = end;
  }
  return calls;
};

const TYPED = String.raw`\w+\s*:\s*([\w.]+(?:<(?:[^<>]|<[^<>]*>)*>)?\??)`;
const HEAD = new RegExp(String.raw`^\s*(?:${TYPED}\s*,?\s*)+->`);

/** The types of `key: String, options: Options? ->`, or of the function to which the call refers. */
export const typesOf = ({ given, body }: Call, source: string): string[] => {
  const [, reference] = /::(\w+)\s*$/.exec(given) ?? [];
  const [, list] = (reference && new RegExp(`fun ${reference}\\(([^)]*)\\)`).exec(source)) || [];
  const head = list ?? HEAD.exec(body)?.[0] ?? '';
  return [...head.matchAll(new RegExp(TYPED, 'g'))].map(([, type]) => type);
};
