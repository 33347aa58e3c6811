import { ApiEndpoints } from '../../net/endpoints';
import { fetchAccepted, messageOf, post, type RequestError } from '../../net/request';
import { buildEndpoint } from '../../net/servers';
import type { Thunk } from '../../store/access';
import {
  entityKey,
  type Entity,
  type EventsReport,
  type Extended,
  type ExtensionReply,
  type LifecycleEvent,
  type StatusReport,
} from './lifecycle';

const LifecycleApi = {
  extendInactivity: (jid: string, type?: string) =>
    fetchAccepted<ExtensionReply>(buildEndpoint(ApiEndpoints.LIFECYCLE_GROUP_EXTEND), post({ jid, entity_type: type })),

  getEntityEvents: async (type: string | undefined, jid: string) => {
    const fields = { entity_jid: jid, entity_type: type };
    const url = buildEndpoint(ApiEndpoints.LIFECYCLE_ENTITY_EVENTS);
    const { items } = await fetchAccepted<{ items?: LifecycleEvent[] }>(url, post(fields));
    // They are drawn right after the log-in: one that is no record would end the app each time.
    return Array.isArray(items) ? items.filter(Boolean) : undefined;
  },
};

/** Tells the store that a request has begun, and how it ended. */
const reported =
  <A>(
    type: 'lifecycleStatus/extendInactivity' | 'lifecycleEvents/fetchEntityEvents',
    arg: A,
    request: () => Promise<unknown>,
  ): Thunk<Promise<void>> =>
  async (dispatch) => {
    const report = (step: 'pending' | 'fulfilled' | 'rejected', result?: object) =>
      dispatch({ type: `${type}/${step}`, meta: { arg, at: Date.now() }, ...result } as StatusReport | EventsReport);
    report('pending');
    try {
      report('fulfilled', { payload: await request() });
    } catch (error) {
      report('rejected', { error: { message: messageOf(error as RequestError) } });
    }
  };

/** What has happened to a set so far. */
export const fetchEntityEvents = ({ type, jid }: Entity) =>
  reported('lifecycleEvents/fetchEntityEvents', { type, jid }, async () => ({
    entityKey: entityKey({ type, jid }),
    events: await LifecycleApi.getEntityEvents(type, jid),
  }));

/** Moves the day on which the server deletes a set in which nothing happens. */
export const extendInactivity =
  ({ id, type }: Extended): Thunk<Promise<void>> =>
  (dispatch) =>
    dispatch(
      reported('lifecycleStatus/extendInactivity', { id, type }, async () => {
        const status = await LifecycleApi.extendInactivity(id, type);
        void dispatch(fetchEntityEvents({ type, jid: id }));
        return { id, status };
      }),
    );
