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
import type { ExternalIntegration } from '../data/account/slices';
import { dispatch } from '../store/access';
import type { TaskKind } from '../data/tasks/integration';
import { TaskManager } from '../data/tasks/taskManager';
import { mapValues } from '../core/utils';
import { PttAdapterFactory } from '../data/pushToTalk/vendors';
import { PttAdapter } from '../data/pushToTalk/adapter';

export type Integrations = Record<string, ExternalIntegration[]>;
/** Type → integration → what it holds for one department. */
type DepartmentData = Record<string, Record<string, object>>;

/** Lays what a department has set up for outside services over what the server says of them. */
export const mergeIntegrations = (given: Integrations | undefined, own: DepartmentData = {}): Integrations | undefined =>
  given &&
  mapValues(given, (list, type) =>
    list.map((integration) => {
      const data = own[type]?.[integration.id];
      return data ? { ...integration, extra: { ...integration.extra, ...data } } : integration;
    }),
  );

const isKnown = <States extends object>(states: States, name: string): name is keyof States & string => Object.hasOwn(states, name);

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
  vendor.setTaskCreator((kind, data) => TaskManager.create(kind as TaskKind, data as never));
  const listeners = {
    SESSION_EVENT: ({ state }: { state: string }) => isKnown(SESSION_STATE, state) && dispatch(setSessionState(SESSION_STATE[state])),
    CHANNEL_EVENT: ({ state, broadcaster }: { state: string; broadcaster?: string }) => {
      if (!isKnown(CHANNEL_STATE, state)) return;
      dispatch(setChannelState(CHANNEL_STATE[state]));
      if (broadcaster) dispatch(setChannelBroadcaster(broadcaster));
    },
  };
  PttAdapter.init(username, password ?? md5(AppConfig.pttPasswordSalt + username), vendor, listeners, on);
};
