import { md5 } from 'js-md5';
import { AppConfig } from '../core/config';
import {
  CHANNEL_STATE,
  SESSION_STATE,
  setChannelBroadcaster,
  setChannelState,
  setConfiguration,
  setSessionState,
} from '../data/pushToTalk/slice';
import type { Integrations } from '../data/account/integrations';
import { ServiceRegistry } from '../data/services';
import { Adapter } from '../data/video/adapters';
import { setConfiguration as setVideoConfiguration } from '../data/video/slice';
import { CrashReporter } from '../platform/crash';
import { dispatch } from '../store/access';
import type { TaskKind } from '../data/tasks/integration';
import { TaskManager } from '../data/tasks/taskManager';
import { PttAdapterFactory } from '../data/pushToTalk/vendors';
import { PttAdapter } from '../data/pushToTalk/adapter';

const isKnown = <States extends object>(states: States, name: string): name is keyof States & string => Object.hasOwn(states, name);

const createTask = (kind: string, data: unknown) => TaskManager.create(kind as TaskKind, data as never);

/** Tells by a tone when I may talk, and when somebody else begins and ends. */
const createSignals = () => {
  let isHeard = false;
  return (state: string, broadcaster?: string) => {
    const { Notification } = ServiceRegistry;
    const wasHeard = isHeard;
    isHeard = state === 'BUSY' && (!!broadcaster || wasHeard);
    if (state === 'BROADCASTING') Notification.signal('txStart');
    else if (isHeard && !wasHeard) Notification.signal('rxStart');
    else if (wasHeard && state === 'OPEN') Notification.signal('rxEnd');
  };
};

/** Sets up the push-to-talk service of the server, when it has one. Earlier versions signed in there with the account's own password. */
export const configurePushToTalk = (
  username: string,
  password: string | undefined,
  integrations: Integrations | undefined,
  on: boolean,
) => {
  const vendor = PttAdapterFactory.create(integrations);
  if (!vendor) return;
  dispatch(setConfiguration({ integration: vendor.getId(), type: vendor.getType() }));
  vendor.setTaskCreator(createTask);
  const signal = createSignals();
  const listeners = {
    SESSION_EVENT: ({ state }: { state: string }) => isKnown(SESSION_STATE, state) && dispatch(setSessionState(SESSION_STATE[state])),
    CHANNEL_EVENT: ({ state, broadcaster }: { state: string; broadcaster?: string }) => {
      if (!isKnown(CHANNEL_STATE, state)) return;
      signal(state, broadcaster);
      dispatch(setChannelState(CHANNEL_STATE[state]));
      if (broadcaster) dispatch(setChannelBroadcaster(broadcaster));
    },
  };
  PttAdapter.init(username, password ?? md5(AppConfig.pttPasswordSalt + username), vendor, listeners, on);
};

/** Sets up live video, when the server has a service for it. Nobody waits until it is connected: rooms come up by themselves then. */
export const configureVideoStream = (integrations: Integrations | undefined) => {
  const adapter = Adapter.create(integrations);
  if (!adapter) return;
  const { VideoStream } = ServiceRegistry;
  dispatch(setVideoConfiguration({ integration: adapter.getId(), type: adapter.getType() }));
  adapter.setTaskCreator(createTask);
  VideoStream.init(adapter).catch(CrashReporter.report);
  VideoStream.connect().catch(CrashReporter.report);
};
