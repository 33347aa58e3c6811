// What only a session does to the store: the first page comes without it.
import type { Thunk } from '../../store/access';
import { clearAllNewMessages } from '../chat/slices';
import { setContainersState } from '../files/objectSlices';
import { clearAllNewFiles } from '../files/slices';
import { seenUntil } from '../news/seen';
import { removeConfiguration } from '../pushToTalk/adapter';
import { clearAllNewGroups } from '../sets/clearNewGroups';
import type { ExternalIntegration } from './slices';

const updateExternalIntegrations = (externalIntegration: ExternalIntegration) => ({
  type: 'UPDATE_EXTERNAL_INTEGRATIONS' as const,
  externalIntegration,
});
const removeExternalIntegration = (externalIntegrationType: string, externalIntegrationId: string | number) => ({
  type: 'REMOVE_EXTERNAL_INTEGRATION' as const,
  externalIntegrationType,
  externalIntegrationId,
});

export const clearAllNotifications = (): Thunk => (dispatch) => {
  dispatch(clearAllNewGroups());
  dispatch(clearAllNewFiles());
  dispatch(clearAllNewMessages());
};

/** Marks what is in the store as out of date, from `timestamp` on. What is marked as new stays so, unless forced: then all has been seen. */
export const unsyncState =
  (timestamp: string, force = false): Thunk =>
  (dispatch, getState) => {
    if (force) dispatch(clearAllNotifications());
    if (Object.keys(getState().containerState).length > 0) dispatch(setContainersState(seenUntil(getState(), timestamp)));
    dispatch({ type: 'UNSYNC_STATE', data: { timestamp } });
  };

/** Follows what the server says of its outside services. */
export const updateSettingsExtIntegration =
  (externalIntegration: ExternalIntegration, change: string): Thunk =>
  (dispatch, getState) => {
    const { type, id } = externalIntegration;
    if (change === 'new_integration') dispatch(updateExternalIntegrations(externalIntegration));
    if (change === 'remove_integration' && getState().settings.external_integrations?.[type]) {
      dispatch(removeExternalIntegration(type, id));
      if (getState().pushToTalk.configuration?.integration === id) dispatch(removeConfiguration());
    }
  };
