import type { State } from '../../store/access';

type Urgent = {
  isNow: (state: State) => boolean;
  /** A strip shares the screen with everything, half of it with the app-wide modal alone. */
  room: 'strip' | 'half' | 'all';
};

/**
 * What is urgent: each lies above those before it, and all of them above everything else. The call for help comes last. It can be
 * answered without a connection, while a sign of life may not get through.
 */
const ALERTS = {
  signOfLife: { isNow: ({ vigilance }) => vigilance === 'pending', room: 'strip' },
  overdueSign: { isNow: ({ vigilance }) => vigilance === 'no-response', room: 'all' },
  callForHelp: { isNow: ({ emergencyAlert }) => !!emergencyAlert.alert, room: 'half' },
} satisfies Record<string, Urgent>;
export type Alert = keyof typeof ALERTS;

const NAMES = Object.keys(ALERTS) as Alert[];
const now = (state: State) => NAMES.filter((name) => ALERTS[name].isNow(state));
const takes = (room: Urgent['room']) => (name: Alert) => ALERTS[name].room === room;

export const stripsNow = (state: State) => now(state).filter(takes('strip'));
/** All others, in the order in which they lie over each other. */
export const alertsNow = (state: State) => now(state).filter((name) => !takes('strip')(name));
/** Questions, notices and windows wait for it. */
export const isUrgent = (state: State) => alertsNow(state).length > 0;
export const isBelowAnother = (name: Alert) => (state: State) => now(state).at(-1) !== name;

/** There is room for the app-wide modal beside one alert, unless that takes all of the screen. */
export const modalWaits = (state: State) => now(state).length > 1 || now(state).some(takes('all'));
