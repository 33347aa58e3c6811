/** What screens and actions read of the store. The same inputs give the identical result object. */
export * from './sets';
export * from './workspace';
export * from './members';
export * from './resources';
export * from './objects';
export type * from './objectIndex';
export * from './chat';
export * from './roles';
export * from './whiteboards';
