/*
 * Learns from the packages' own sources which functions a native module has and what kinds of
 * parameters they take. A module's name leads to its description in Flow or TypeScript, which
 * React Native's codegen parses, or to Java, which is searched with a regular expression. Both
 * ways end in a map from function names to signatures. What was found is remembered, so a source
 * that changes while the process runs is not noticed.
 */
import { FlowParser } from '@react-native/codegen/lib/parsers/flow/parser';
import { TypeScriptParser } from '@react-native/codegen/lib/parsers/typescript/parser';
import memoize from 'lodash/memoize';
import { basename, join } from 'node:path';
import type { Kind, Parameter, Signature } from './signatures';
import { filesBelow, packageFolder, read } from './sources';

/** Each package beside the folder in which it describes its modules. */
const DESCRIBED = {
  'react-native': 'src/private',
  'react-native-ble-manager': 'src',
  'react-native-safe-area-context': 'src/specs',
  'react-native-svg': 'src/fabric',
  'react-native-webview': 'src',
};
/** These have only their Java. */
const UNDESCRIBED = {
  InCallManager: 'react-native-incall-manager/android/src/main/java/com/zxcpoiu/incallmanager/InCallManagerModule.java',
  WebRTCModule: 'react-native-webrtc/android/src/main/java/com/oney/WebRTCModule/WebRTCModule.java',
};

/**
 * From TurboModuleRegistry.getEnforcing<Spec>('DeviceInfo') this takes DeviceInfo.
 */
const NAMES = /TurboModuleRegistry\s*\.get(?:Enforcing)?<\w+>\(\s*'(\w+)'/g;

const descriptions = memoize(() => {
  const files = Object.entries(DESCRIBED).flatMap(([name, folder]) => filesBelow(join(packageFolder(name), folder), /\/Native\w+\.[jt]s$/));
  // The descriptions for iOS have to go first: of two files that name the same module, the later
  // would win in the map.
  const ofAndroid = files.filter((file) => !file.endsWith('IOS.js'));
  return new Map(ofAndroid.flatMap((file) => [...read(file).matchAll(NAMES)].map(([, name]) => [name, file])));
});

/**
 * A type that is not listed becomes 'any' where this is looked up.
 */
const KINDS: Record<string, Kind> = {
  StringTypeAnnotation: 'string',
  BooleanTypeAnnotation: 'boolean',
  FunctionTypeAnnotation: 'function',
  ArrayTypeAnnotation: 'array',
  ObjectTypeAnnotation: 'object',
  GenericObjectTypeAnnotation: 'object',
  TypeAliasTypeAnnotation: 'object',
  NumberTypeAnnotation: 'number',
  DoubleTypeAnnotation: 'number',
  FloatTypeAnnotation: 'number',
  Int32TypeAnnotation: 'number',
};

/** Java takes null for everything but its plain numbers and truth values. */
const parameter = (kind: Kind, takesNull: boolean): Parameter => ({
  kind,
  takesNull: takesNull || (kind !== 'number' && kind !== 'boolean'),
});
/**
 * The fewest is the full count, so an optional parameter does not lower it; being optional only
 * lets it be null.
 */
const exactly = (parameters: Parameter[]): Signature => ({ parameters, fewest: parameters.length });

const fromDescription = (file: string) => {
  const { modules } = (file.endsWith('.ts') ? new TypeScriptParser() : new FlowParser()).parseFile(file);
  const [module] = Object.values(modules);
  if (module.type !== 'NativeModule') throw new Error(`${file} describes no module`);
  // An event becomes a function with one parameter, its listener.
  const events = module.spec.eventEmitters.map(({ name }) => [name, exactly([parameter('function', false)])] as const);
  const methods = module.spec.methods.map(({ name, typeAnnotation }) => {
    const { params } = typeAnnotation.type === 'NullableTypeAnnotation' ? typeAnnotation.typeAnnotation : typeAnnotation;
    const parameters = params.map(({ optional, typeAnnotation: given }) => {
      // The kind is read from inside the wrapper: ?number gives 'number' that takes null, a plain
      // number gives one that does not.
      const isNullable = given.type === 'NullableTypeAnnotation';
      return parameter(KINDS[(isNullable ? given.typeAnnotation : given).type] ?? 'any', optional || isNullable);
    });
    return [name, exactly(parameters)] as const;
  });
  return [...methods, ...events];
};

const JAVA: Record<string, Kind> = {
  String: 'string',
  boolean: 'boolean',
  int: 'number',
  double: 'number',
  Callback: 'function',
  ReadableArray: 'array',
  ReadableMap: 'object',
};
const METHODS = /@ReactMethod(?:\([^)]*\))?\s+public \w+ (\w+)\(([^)]*)\)/g;

const fromJava = (file: string) =>
  [...read(packageFolder(file)).matchAll(METHODS)].map(([, name, list]) => {
    // The last two words of each piece are type and name: 'final String id, Promise promise' gives
    // String and Promise. An empty list gives no types.
    const types = list.split(',').flatMap((text) => text.match(/(\w+) \w+\s*$/)?.[1] ?? []);
    // A promise is what the call gives back.
    return [name, exactly(types.filter((type) => type !== 'Promise').map((type) => parameter(JAVA[type] ?? 'any', false)))] as const;
  });

/** The functions of one of React Native's modules, as the phone has them; undefined when there is no such module. */
export const signaturesOf = memoize((module: string): Map<string, Signature> | undefined => {
  // Looked up first, so the Java counts for these even if a description had the same name.
  if (module in UNDESCRIBED) return new Map(fromJava(UNDESCRIBED[module as keyof typeof UNDESCRIBED]));
  const file = descriptions().get(module);
  return file ? new Map(fromDescription(file)) : undefined;
});

/**
 * All the Kotlin modules become one long text, enough to look for a name in.
 */
const modulesOfAndroid = memoize(() =>
  filesBelow(packageFolder('react-native/ReactAndroid/src/main/java/com/facebook/react'), /Module\.kt$/)
    .map(read)
    .join('\n'),
);

/** React Native also asks for modules that only other systems have. */
export const isOnAndroid = (module: string) => {
  // A module of another package, or one without a description, counts as present. React Native's
  // own must be named in the Kotlin: for NativeDeviceInfo.js the text NativeDeviceInfoSpec has to
  // occur there.
  const file = descriptions().get(module) ?? '';
  const isOwn = file.startsWith(join(packageFolder('react-native'), 'src'));
  return !isOwn || modulesOfAndroid().includes(`${basename(file, '.js')}Spec`);
};
