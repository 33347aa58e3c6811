import { notifyMessages } from './chat/actions';
import { removePendingFile } from './files/actions';
import {
  clearLocation,
  TRACKING_AUTO,
  TRACKING_INCOGNITO,
  TRACKING_MANUAL,
  updateIntegrationResources,
  updateMetadata,
  type ResourceUpdate,
} from './positions/slices';
import { myPrimaryResource } from './positions/selectors';
import { ServiceRegistry } from './services';
import { setQuickTexts } from './sets/records';
import { updateSettingsExtIntegration } from './account/actions';
import { dispatch, state, type Thunk } from '../store/access';
import { TaskManager } from './tasks/taskManager';
import { setVigilanceState } from './alerts/vigilance';
import { addFeatures } from './drawings/slices';
import type { AnnotationFeature } from './drawings/feature';
import { CrashReporter } from '../platform/crash';
import { batchUpdateResources, myFullJid } from './positions/resources';
import { forceLocationUpdate, setTrackingMode } from './positions/tracking';
import { handleFrame } from './frames';
import { closeSubscriptions, openSubscriptions } from './positions/subscriptions';
import { deliverPushes, listenToPushes, type Pushes } from './pushes';
import { XmppClient } from '../net/xmpp/client';
import { receiveFiles } from './files/receive';
import { receiveAffiliations, receiveInvites, updateProfiles } from './sets/receive';

let getSitrep: (jid: string) => Thunk<Promise<unknown>> = () => async () => undefined;

/** Who knows situation reports loads one that has come or changed. */
export const registerSitrepLoader = (load: typeof getSitrep) => {
  getSitrep = load;
};

const isSet = (coordinate: unknown) => coordinate !== undefined && coordinate !== null && coordinate !== '';

/** Somebody, or I on another screen, has set or taken away my position by hand: the phone must not go on reporting its own. */
const followMyPosition = (push: Pushes['resource']) => {
  const { trackingMode } = state();
  if ('retracted' in push) {
    if (isSet(myPrimaryResource(state())?.lon)) void setTrackingMode(TRACKING_INCOGNITO);
  } else if (push.resource.mode === 'manual' && push.resource.source !== 'gps') {
    if (trackingMode === TRACKING_AUTO || trackingMode === TRACKING_INCOGNITO) void setTrackingMode(TRACKING_MANUAL);
  }
};

const receiveResources = (pushes: Pushes['resource'][]) => {
  const mine = myFullJid(state());
  const updates: ResourceUpdate[] = [];
  const retracted = new Set<string>();
  for (const push of pushes) {
    if (push.id === mine) followMyPosition(push);
    if ('retracted' in push) retracted.add(push.id);
    else {
      updates.push(push);
      if ('lat' in push.resource) retracted.delete(push.id);
    }
  }
  dispatch(batchUpdateResources(updates));
  for (const id of retracted) dispatch(clearLocation(id));
};

const receiveDrawings = (drawings: Pushes['drawing'][]) => {
  const added: Record<string, Record<string, AnnotationFeature>> = {};
  const removed: Record<string, Set<string>> = {};
  for (const drawing of drawings) {
    const { jid } = drawing;
    const [adds, removes] = [(added[jid] ??= {}), (removed[jid] ??= new Set())];
    if ('removed' in drawing) {
      delete adds[drawing.removed];
      removes.add(drawing.removed);
    } else {
      adds[drawing.feature.id] = drawing.feature;
      removes.delete(drawing.feature.id);
    }
  }
  for (const jid of Object.keys(added)) {
    if (Object.keys(added[jid]).length > 0) dispatch(addFeatures(jid, added[jid]));
    if (removed[jid].size > 0) dispatch({ type: 'REMOVE_FEATURES', jid, features: [...removed[jid]] });
  }
};

/** Brings everything that the server pushes into the store. */
export const configureListeners = () => {
  XmppClient.listen({
    opened: () => {
      // The server keeps them with the log-in: those that the app has opened since the last socket closed were for the former one.
      closeSubscriptions();
      openSubscriptions();
    },
    received: handleFrame,
    closing: deliverPushes,
    closed: closeSubscriptions,
  });
  listenToPushes({
    profile: (profiles) => dispatch(updateProfiles(profiles)),
    affiliation: (pushes) => dispatch(receiveAffiliations(pushes)),
    invite: (invites) => dispatch(receiveInvites(invites)),
    file: (files) => dispatch(receiveFiles(files)),
    sitrep: (sitreps) => {
      for (const jid of new Set(sitreps.map((sitrep) => sitrep.jid))) dispatch(getSitrep(jid)).catch(CrashReporter.report);
      for (const sitrep of sitreps) dispatch(removePendingFile(sitrep));
    },
    drawing: receiveDrawings,
    message: (messages) => dispatch(notifyMessages(messages)),
    quickTexts: (lists) => dispatch(setQuickTexts(state().defaultDept, lists.at(-1)!)),
    resource: receiveResources,
    locationRequest: forceLocationUpdate,
    externalLocations: (feeds) =>
      feeds.forEach(({ integrationId, resources }) => dispatch(updateIntegrationResources(integrationId, resources))),
    metadata: (records) => dispatch(updateMetadata(Object.assign({}, ...records))),
    vigilance: (states) => {
      const mine = states.findLast(({ jid }) => jid === state().me);
      if (mine) dispatch(setVigilanceState(mine.state));
    },
    upload: (uploads) => uploads.forEach(({ id, update }) => ServiceRegistry.Upload.remoteUpdate(id, update)),
    task: (tasks) => tasks.forEach(({ id, result }) => TaskManager.resolve(id, result)),
    integration: (changes) => changes.forEach(({ integration, change }) => dispatch(updateSettingsExtIntegration(integration, change))),
  });
};
