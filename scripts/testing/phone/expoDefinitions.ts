import memoize from 'lodash/memoize';
import { join } from 'node:path';
import { callsIn, typesOf, withoutNoise, type Call } from './kotlin';
import type { Kind, Signature } from './signatures';
import { filesBelow, packages, read } from './sources';

/** What an Expo module, or one of its classes, offers on the phone. */
export interface Definition {
  functions: Map<string, Signature & { isAsync: boolean }>;
  /** Constants and properties. */
  values: Set<string>;
  /** The module gives constants that are known only when it runs. */
  hasMore: boolean;
  classes: Map<string, Definition>;
  views: Map<string, ViewDefinition>;
}
export interface ViewDefinition {
  props: string[];
  events: string[];
  functions: Map<string, Signature>;
}

const KINDS: Record<string, Kind> = {
  String: 'string',
  Boolean: 'boolean',
  Int: 'number',
  Long: 'number',
  Double: 'number',
  Float: 'number',
  List: 'array',
  Map: 'object',
  ReadableArguments: 'object',
};

const signatureOf = (types: string[]): Signature => {
  const parameters = types.map((type) => ({ kind: KINDS[type.replace(/[?<].*/, '')] ?? 'any', takesNull: type.endsWith('?') }));
  return { parameters, fewest: parameters.findLastIndex(({ takesNull }) => !takesNull) + 1 };
};

/** Some names are constants. */
const nameIn = (source: string, { given, of = '' }: Call) => {
  const [, text, constant] = /^\s*(?:"(\w+)"|(\w+))/.exec(given) ?? [];
  return text ?? new RegExp(`\\b${constant}\\b[^=\n]*= *"(\\w+)"`).exec(source)?.[1] ?? constant ?? of;
};

/** What a part of a definition says that stands in a function of its own. */
const bodyOf = (source: string, { word, given }: Call) => {
  const start = given ? -1 : source.search(new RegExp(`fun [^\n]*\\.${word}\\(\\) \\{`));
  return start < 0 ? '' : source.slice(source.indexOf('{', start), source.indexOf('\n}', start));
};

const definitionOf = (calls: Call[], source: string, className = ''): Definition => {
  const nameOf = (call: Call) => nameIn(source, call);
  const of = (...words: string[]) => calls.filter(({ word }) => words.includes(word));
  /** A list of names can have one of its own. */
  const texts = ({ given }: Call) => {
    const [list = given] = new RegExp(`\\b${given.trim()} = arrayOf\\([^)]*\\)`).exec(source) ?? [];
    return [...list.matchAll(/"(\w+)"/g)].map(([, text]) => text);
  };
  // A promise is what the call gives back.
  const given = (call: Call) => typesOf(call, source).filter((type) => type !== 'Promise');

  const functions = of('Function', 'AsyncFunction').map((call) => {
    // The object itself may come first.
    const types = given(call).filter((type, index) => !(index === 0 && type === className));
    return [nameOf(call), { ...signatureOf(types), isAsync: call.word === 'AsyncFunction' }] as const;
  });
  const inner = (call: Call) =>
    [nameOf(call), definitionOf(callsIn(call.body), source, call.of ?? /(\w+)::class/.exec(call.given)?.[1])] as const;
  const view = (call: Call) => {
    const parts = callsIn(call.body).flatMap((part) => [part, ...callsIn(bodyOf(source, part))]);
    const [props, events] = ['Prop', 'Events'].map((word) => parts.filter((part) => part.word === word).flatMap(texts));
    // The view itself comes first.
    const own = parts
      .filter(({ word }) => word === 'AsyncFunction')
      .map((part) => [nameOf(part), signatureOf(given(part).slice(1))] as const);
    return [nameOf(call), { props, events, functions: new Map(own) }] as const;
  };
  return {
    functions: new Map(functions),
    values: new Set(of('Constant', 'Property').map(nameOf)),
    hasMore: of('Constants').length > 0,
    classes: new Map(of('Class').map(inner)),
    views: new Map(of('View').map(view)),
  };
};

/** Every Expo module that is built into the phone's app, by its name. */
export const expoDefinitions = memoize(() => {
  const folders = [...packages(), ...['background'].map((name) => join(__dirname, '../../../modules', name))];
  const files = folders.flatMap((folder) => filesBelow(join(folder, 'android/src/main'), /\.kt$/));
  return new Map(
    files.flatMap((file) => {
      const text = read(file);
      if (!/\bModuleDefinition\s*\{/.test(text)) return [];
      const source = withoutNoise(text);
      const calls = callsIn(callsIn(source.slice(source.search(/\bModuleDefinition\s*\{/)))[0].body);
      const name = calls.find(({ word }) => word === 'Name');
      return name ? [[nameIn(source, name), definitionOf(calls, source)] as const] : [];
    }),
  );
});
