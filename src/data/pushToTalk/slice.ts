/*
 * Holds the push-to-talk configuration beside what the service reports of its session and channel.
 * The creators at the end build the actions that the reducers take. Session and channel are kept
 * as numbers out of the two tables, while a PttEvent carries its state by name, so the name must
 * be looked up before it is dispatched.
 */
import { slice } from '../../store/slice';

/**
 * Zero is a real state in both tables, so compare with === and not by truthiness.
 */
export const SESSION_STATE = { DISCONNECTED: 0, CONNECTED: 1, CONNECTING: 2, RECONNECTING: 3, UNAUTHORIZED: 4 } as const;
export const CHANNEL_STATE = { OPEN: 0, STARTING: 1, BROADCASTING: 2, BUSY: 3, ERROR: 4 } as const;

/** What the push-to-talk client reports: a state by its name and, while somebody talks, who. */
export type PttEvent = { state: string; broadcaster?: string };
type PttConfiguration = { integration: string | number; type: string };
export type PushToTalk = {
  configuration: PttConfiguration | null;
  enabled: boolean;
  softButton: boolean;
  session: number;
  channel: { state?: number; broadcaster?: string } | null;
};

type PttAction =
  | { type: 'PTT_CONFIGURATION'; configuration: PttConfiguration }
  | { type: 'PTT_REMOVE_CONFIGURATION' | 'PTT_TOGGLE_SOFT_BUTTON' }
  | { type: 'PTT_SESSION_STATE' | 'PTT_CHANNEL_STATE'; state: number }
  | { type: 'PTT_CHANNEL_BROADCASTER'; id: string }
  | { type: 'PTT_ENABLED_STATE'; state: boolean }
  | { type: 'PTT_SETTINGS'; settings: Partial<PushToTalk> };

const START: PushToTalk = { configuration: null, enabled: true, softButton: true, session: SESSION_STATE.DISCONNECTED, channel: null };

export const pushToTalk = slice<PushToTalk, PttAction>(START, {
  PTT_CONFIGURATION: (current, { configuration }) => ({ ...current, configuration }),
  PTT_SESSION_STATE: (current, { state }) => {
    // Only a channel that exists is marked: { state: 2, broadcaster: 'ann' } becomes { state: 3,
    // broadcaster: 'ann' }, while null stays null.
    const lost = state === SESSION_STATE.DISCONNECTED && current.channel;
    return { ...current, session: state, channel: lost ? { ...lost, state: CHANNEL_STATE.BUSY } : current.channel };
  },
  PTT_CHANNEL_BROADCASTER: (current, { id }) => ({ ...current, channel: { ...current.channel, broadcaster: id } }),
  // OPEN starts a fresh object, so the last broadcaster disappears with it; the other states keep
  // whoever was reported.
  PTT_CHANNEL_STATE: (current, { state }) => ({
    ...current,
    channel: state === CHANNEL_STATE.OPEN ? { state } : { ...current.channel, state },
  }),
  PTT_ENABLED_STATE: (current, { state }) => ({ ...current, enabled: state }),
  PTT_TOGGLE_SOFT_BUTTON: (current) => ({ ...current, softButton: !current.softButton }),
  PTT_SETTINGS: (current, { settings }) => ({ ...current, ...settings }),
  // The whole state goes back, so enabled and softButton are true again, whatever the user had
  // set.
  PTT_REMOVE_CONFIGURATION: () => START,
  CLEAR_STATE: () => START,
});

/**
 * Returns the record unchanged; the type parameter checks it against PttAction and keeps its
 * narrow type.
 */
const action = <A extends PttAction>(record: A) => record;

export const setConfiguration = (configuration: PttConfiguration) => action({ type: 'PTT_CONFIGURATION', configuration });
export const setSettings = (settings: Partial<PushToTalk>) => action({ type: 'PTT_SETTINGS', settings });
export const setSessionState = (state: number) => action({ type: 'PTT_SESSION_STATE', state });
export const setChannelState = (state: number) => action({ type: 'PTT_CHANNEL_STATE', state });
export const setChannelBroadcaster = (id: string) => action({ type: 'PTT_CHANNEL_BROADCASTER', id });
export const setEnabledState = (state: boolean) => action({ type: 'PTT_ENABLED_STATE', state });
export const toggleSoftButton = () => action({ type: 'PTT_TOGGLE_SOFT_BUTTON' });
