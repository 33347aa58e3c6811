/** What the store knows of the organisation: its sets, who belongs to them, my roles there, and where I work. */
export type * from './types';
export * from './records';
export * from './members';
export * from './roles';
export * from './workspace';
export { clearAllNewGroups } from './clearNewGroups';
