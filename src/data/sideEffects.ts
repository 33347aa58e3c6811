import { NotifyModule } from '../platform/notify';
import { Passive, type SideEffectModule } from '../store/passive';
import { saveRemotely } from './account/remoteSettings';
import { EncryptedStore } from './encryptedStore';
import type { ObjectMap } from './files/types';
import { askWhatWaited } from './reports/conflicts';
import { fetchKinds } from './reports/kinds';
import { AppServices, ServiceRegistry } from './services';
import { addPendingAction } from './sets/lifecycle';
import { mapCommandSubscriber } from './drawings/mapSync';
import type { SetRecord } from './sets/types';
import { prepareRoutesBy } from './view/navigation';
import { prepareRoute } from './view/shownData';

/** Open maps and images see a change before anybody else reacts to it. */
const WhiteboardBridge: SideEffectModule = {
  ACTIONS: { has: () => true },
  process: mapCommandSubscriber.post,
};

const NotificationSettings: SideEffectModule = {
  ACTIONS: new Set(['SET_NOTIFICATION_CONFIG']),
  process: ({ payload }) => ServiceRegistry.Notification.setNativeConfiguration(payload),
};

/** The alarm sounds as long as the alert stands: until an answer, until it is cleared or until a log-out. */
const EmergencyAlert: SideEffectModule = {
  ACTIONS: new Set([
    'EMERGENCY_ALERT/ALERT',
    'EMERGENCY_ALERT/RESTORE',
    'EMERGENCY_ALERT/ALERT_CLEAR',
    'EMERGENCY_ALERT/ALERT_RESPOND',
    'CLEAR_STATE',
  ]),
  process: (_, __, { emergencyAlert: { alert } }) => {
    const service = AppServices.EmergencyAlert;
    if (alert) {
      service.start(alert);
      ServiceRegistry.Notification.startEmergencyAlarm();
    } else {
      [...service.activeEmergencies].forEach((id) => service.stop(id));
      NotifyModule.cancelEmergencyAlarm();
    }
  },
};

/** A lone worker hears the question, until the state changes or a log-out. */
const LoneWorker: SideEffectModule = {
  ACTIONS: new Set(['SET_VIGILANCE_STATE', 'CLEAR_STATE']),
  process: (_, previous, { vigilance }) => {
    if (vigilance !== 'pending' && vigilance !== 'no-response') ServiceRegistry.Notification.endSignOfLife();
    else if (vigilance !== previous.vigilance) ServiceRegistry.Notification.askForSignOfLife(vigilance === 'no-response');
  },
};

/** They follow the user from device to device. */
const RemoteSettings: SideEffectModule = {
  ACTIONS: new Set(['MAP_PRESENTATION/RESET', 'MAP_PRESENTATION/SET_DEFAULT', 'MAP_PRESENTATION/UPDATE']),
  process: saveRemotely,
};

const Capabilities: SideEffectModule = {
  ACTIONS: new Set(['SET_SETTINGS']),
  process: (_, __, { capabilities }) => ServiceRegistry.Capabilities.set(capabilities),
};

/** Puts a set that is about to be deleted in front of the user, once until the log-out. */
const InactivityWarning = (): SideEffectModule => {
  const notified = new Set<string>();
  return {
    ACTIONS: new Set(['UPDATE_GROUPS', 'UPDATE_INCIDENTS', 'CLEAR_STATE']),
    process: (action, _, __, dispatch) => {
      if (action.type === 'CLEAR_STATE') notified.clear();
      const sets: Record<string, SetRecord> = action.groups ?? action.incidents ?? {};
      for (const [jid, set] of Object.entries(sets)) {
        if (notified.has(jid) || set.incident || set.lifecycleStatus?.state !== 'inactive') continue;
        notified.add(jid);
        dispatch(addPendingAction(jid));
      }
    },
  };
};

/** Of the questions about reports that two people have changed, the next one comes when the app-wide modal is free. */
const ReportConflicts: SideEffectModule = {
  ACTIONS: new Set(['SET_KEYBOARD_MODAL_METADATA']),
  process: (_, __, ___, dispatch) => void dispatch(askWhatWaited()),
};

const ReportKinds: SideEffectModule = {
  ACTIONS: new Set(['UPDATE_OBJECTS']),
  process: ({ objects }: { objects: ObjectMap }, _, { sitrepTypes }, dispatch) => {
    const isUnknown = (kind?: string | null) => kind && !sitrepTypes[kind];
    const kinds = Object.values(objects).flatMap(({ sitreptype: kind }) => (isUnknown(kind) ? kind! : []));
    if (kinds.length > 0) dispatch(fetchKinds(kinds));
  },
};

const nothing: SideEffectModule = { ACTIONS: new Set(), process: () => {} };

/** In the order in which they are told. */
export const PassiveModules = {
  WhiteboardBridge,
  NotificationSettings,
  EmergencyAlert,
  EncryptedStore,
  LocalConfig: nothing,
  LoneWorker,
  PushToTalk: nothing,
  RemoteSettings,
  Capabilities,
  InactivityWarning: InactivityWarning(),
  ReportConflicts,
  ReportKinds,
};

export const registerSideEffects = () => {
  Object.values(PassiveModules).forEach(Passive.add);
  prepareRoutesBy(prepareRoute);
};
