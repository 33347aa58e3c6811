import { combineReducers } from 'redux';
import { STORE_REHYDRATE } from '../store/rehydrate';
import type { Action } from '../store/slice';
import { capabilities } from './account/capabilities';
import { language } from './account/language';
import { screenAwake } from './account/screenAwake';
import {
  appVersion,
  authentication,
  iOSBackgroundPushNotifcationMode,
  initialLogin,
  isFirstLogin,
  loginCredentials,
  osVersion,
  passwordMemoryAllowed,
  platform,
  preventAffiliationFlashMessages,
  server,
  servers,
  settings,
  statusColors,
} from './account/slices';
import { upgradePolicy } from './account/upgradePolicy';
import { emergencyAlert } from './alerts/emergencyAlert';
import { notificationConfig } from './alerts/notificationConfig';
import { vigilance } from './alerts/vigilance';
import { camera } from './camera/settings';
import { chat, messageDrafts, newMessages, pendingAttachments } from './chat/slices';
import { mapPresentation } from './drawings/mapPresentation';
import { activeWhiteBoard, featureLayers, iconPalettes, whiteboardViews, whiteboards } from './drawings/slices';
import { containerState, lostConnections, objects, objectsLoading } from './files/objectSlices';
import { carousel, downloads, fileManagerNav, fileNameCount, fileSortType, files, geotagSettings, newFiles } from './files/slices';
import { integrations, locations, metadata, myAlias, myResource, resources, trackingMode, trackingModeTactical } from './positions/slices';
import { audioConfig, pttButtons } from './pushToTalk/devices';
import { pushToTalk } from './pushToTalk/slice';
import { refused } from './refused/slice';
import { sitrepTemplates, sitrepTypes, sitreps } from './reports/slices';
import { permissions } from './rights/permissions';
import { flatRoleDefinitions, roleDefinitions, roles } from './rights/roles';
import { lifecycle } from './sets/lifecycle';
import { affiliations, fetchedAffiliations, invites } from './sets/members';
import { depts, groups, incidents, sites, users } from './sets/records';
import {
  activeGroups,
  defaultDept,
  defaultSite,
  groupFilters,
  groupTabFilters,
  me,
  newGroupUsers,
  newGroups,
  otherGroups,
} from './sets/workspace';
import { tasks } from './tasks/slice';
import { teamLists } from './teamLists/slice';
import { uploads } from './transfers/uploads';
import { videoStream } from './video/slice';
import { previousRoute, route } from './view/route';
import {
  appInForeground,
  hideCommand,
  hideStatusBar,
  loadingSpinner,
  modalMetadata,
  navBarInfo,
  scrollY,
  tab,
  theme,
  toastMsg,
} from './view/slices';

const slices = {
  capabilities,
  camera,
  containerState,
  emergencyAlert,
  server,
  servers,
  loginCredentials,
  initialLogin,
  authentication,
  route,
  previousRoute,
  settings,
  depts,
  groups,
  groupFilters,
  sites,
  users,
  newGroupUsers,
  me,
  newGroups,
  defaultDept,
  defaultSite,
  activeGroups,
  chat,
  newMessages,
  roleDefinitions,
  flatRoleDefinitions,
  roles,
  files,
  newFiles,
  fileNameCount,
  refused,
  uploads,
  geotagSettings,
  loadingSpinner,
  hideStatusBar,
  hideCommand,
  objects,
  featureLayers,
  objectsLoading,
  lostConnections,
  modalMetadata,
  theme,
  tab,
  fileSortType,
  scrollY,
  toastMsg,
  preventAffiliationFlashMessages,
  affiliations,
  activeWhiteBoard,
  whiteboards,
  resources,
  iconPalettes,
  whiteboardViews,
  statusColors,
  sitrepTypes,
  sitreps,
  sitrepTemplates,
  myResource,
  myAlias,
  trackingMode,
  trackingModeTactical,
  appInForeground,
  osVersion,
  platform,
  appVersion,
  integrations,
  navBarInfo,
  messageDrafts,
  pendingAttachments,
  iOSBackgroundPushNotifcationMode,
  passwordMemoryAllowed,
  fetchedAffiliations,
  otherGroups,
  incidents,
  permissions,
  locations,
  vigilance,
  carousel,
  tasks,
  pushToTalk,
  metadata,
  teamLists,
  groupTabFilters,
  videoStream,
  invites,
  isFirstLogin,
  fileManagerNav,
  notificationConfig,
  language,
  downloads,
  upgradePolicy,
  mapPresentation,
  lifecycle,
  screenAwake,
  audioConfig,
  pttButtons,
};

export type State = { [K in keyof typeof slices]: ReturnType<(typeof slices)[K]> };

/** Told to the modules that follow the store; no slice keeps them. */
type Announcement = { type: 'SUBSCRIBE'; subscriptions: unknown } | { type: 'CREATE_NOTIFICATION'; data: { recipient?: string } };
type Rehydrate = { type: typeof STORE_REHYDRATE; payload: State };

/** Everything that can be dispatched. */
export type AppAction = NonNullable<(typeof slices)[keyof typeof slices]['actions']> | Announcement | Rehydrate;

const combined = combineReducers(slices) as (state: State | undefined, action: Action) => State;

/** "@@store/REHYDRATE" replaces the whole state; everything else is the slices' own affair. */
export const rootReducer = (state: State | undefined, action: Action & { payload?: State }): State =>
  action.type === STORE_REHYDRATE && action.payload ? action.payload : combined(state, action);
