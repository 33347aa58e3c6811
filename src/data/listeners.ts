/*
 * Ties the connection and the server's pushes to the store. XmppClient.listen gets the callbacks
 * for the life of the socket, which release pushes while it closes and subscriptions once it has
 * closed. listenToPushes gets one handler for each kind of push. Such a handler is given a batch
 * and either passes it on whole or walks through it entry by entry, so the order within a batch
 * matters where one entry replaces another.
 */
import { XmppClient } from '../net/xmpp/client';
import { dispatch, state } from '../store/access';
import { updateSettingsExtIntegration } from './account/sessionActions';
import { setVigilanceState } from './alerts/vigilance';
import { notifyMessages } from './chat/actions';
import { receiveDrawings } from './drawings/receive';
import { receiveFiles } from './files/receive';
import { handleFrame } from './frames';
import { receiveResources } from './positions/receive';
import { updateIntegrationResources, updateMetadata } from './positions/slices';
import { closeSubscriptions, openSubscriptions } from './positions/subscriptions';
import { forceLocationUpdate } from './positions/tracking';
import { listenToPushes, releasePushes } from './pushes';
import { receiveSitreps } from './reports/receive';
import { ServiceRegistry } from './services';
import { receiveAffiliations, receiveInvites, updateProfiles } from './sets/receive';
import { setQuickTexts } from './sets/records';
import { TaskManager } from './tasks/taskManager';

/** Brings everything that the server pushes into the store. */
export const configureListeners = () => {
  XmppClient.listen({
    opened: () => {
      // The server keeps them with the log-in: those that the app has opened since the last socket closed were for the former one.
      closeSubscriptions();
      openSubscriptions();
    },
    received: handleFrame,
    closing: releasePushes,
    closed: closeSubscriptions,
  });
  listenToPushes({
    profile: (profiles) => dispatch(updateProfiles(profiles)),
    affiliation: (pushes) => dispatch(receiveAffiliations(pushes)),
    invite: (invites) => dispatch(receiveInvites(invites)),
    file: (files) => dispatch(receiveFiles(files)),
    sitrep: receiveSitreps,
    drawing: receiveDrawings,
    message: (messages) => dispatch(notifyMessages(messages)),
    // Only the last list of a batch is kept, under the department that is the default at that
    // moment. The `!` relies on a batch having at least one entry.
    quickTexts: (lists) => dispatch(setQuickTexts(state().defaultDept, lists.at(-1)!)),
    resource: receiveResources,
    locationRequest: forceLocationUpdate,
    externalLocations: (feeds) =>
      feeds.forEach(({ integrationId, resources }) => dispatch(updateIntegrationResources(integrationId, resources))),
    // One dispatch for the whole batch: where records share a key, the later one wins, so {a: 1}
    // and {a: 2, b: 3} give {a: 2, b: 3}.
    metadata: (records) => dispatch(updateMetadata(Object.assign({}, ...records))),
    vigilance: (states) => {
      // States of other people are passed over. Of several for me the last one counts, and without
      // one the store stays as it is.
      const mine = states.findLast(({ jid }) => jid === state().me);
      if (mine) dispatch(setVigilanceState(mine.state));
    },
    upload: (uploads) => uploads.forEach(({ id, update }) => ServiceRegistry.Upload.remoteUpdate(id, update)),
    task: (tasks) => tasks.forEach(({ id, result }) => TaskManager.resolve(id, result)),
    integration: (changes) => changes.forEach(({ integration, change }) => dispatch(updateSettingsExtIntegration(integration, change))),
  });
};
