/*
 * Joins the slices into the one reducer of the store and derives the State type from them. An
 * action reaches rootReducer first: a rehydrate with a payload returns that payload as the new
 * state, and the slices do not see the action. Anything else goes through combineReducers, which
 * hands each slice its own part. CLEAR_STATE has no special case here, so resetting is up to the
 * slices that handle it.
 */
import { combineReducers } from 'redux';
import { lifecycle } from '../../groups/lifecycle';
import { camera } from '../camera';
import { capabilities } from '../capabilities';
import { chat, messageDrafts, newMessages, pendingAttachments } from '../chat/slices';
import { emergencyAlert } from '../emergencyAlert';
import { carousel, downloads, fileManagerNav, fileNameCount, fileSortType, files, geotagSettings, newFiles } from '../files/slices';
import { language } from '../language';
import { mapPresentation } from '../mapPresentation';
import { notificationConfig } from '../notificationConfig';
import { containerState, lostConnections, objects, objectsLoading } from '../objects/slices';
import { permissions } from '../permissions/slice';
import { pushToTalk } from '../pushToTalk';
import { integrations, locations, metadata, myAlias, myResource, resources, trackingMode, trackingModeTactical } from '../resources';
import { previousRoute, route } from '../route';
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
} from '../session';
import {
  activeGroups,
  affiliations,
  defaultDept,
  defaultSite,
  depts,
  fetchedAffiliations,
  flatRoleDefinitions,
  groupFilters,
  groupTabFilters,
  groups,
  incidents,
  invites,
  me,
  newGroupUsers,
  newGroups,
  otherGroups,
  roleDefinitions,
  roles,
  sites,
  teamLists,
  users,
} from '../sets/slices';
import { sitrepTemplates, sitrepTypes, sitreps } from '../sitreps';
import { tasks } from '../tasks/slice';
import {
  appInForeground,
  hideCommand,
  hideStatusBar,
  highlightTextTab,
  loadingSpinner,
  modalMetadata,
  navBarInfo,
  scrollY,
  showStatusMenu,
  tab,
  theme,
  toastMsg,
} from '../ui';
import { upgradePolicy } from '../upgradePolicy';
import { uploads } from '../uploads';
import { videoStream } from '../videoStream';
import { vigilance } from '../vigilance';
import { activeWhiteBoard, featureLayers, iconPalettes, whiteboardViews, whiteboards } from '../whiteboards/slices';
import { STORE_REHYDRATE } from './actions';
import type { Action } from './slice';

/**
 * A slice takes part only when it is listed here, and its key is the name under which its state is
 * stored and read. A rehydrated payload must use the same keys: it is not merged with the current
 * state, so a key it lacks is undefined until the next ordinary action hands that slice undefined.
 * No slice sees the part of another.
 */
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
  uploads,
  geotagSettings,
  loadingSpinner,
  hideStatusBar,
  hideCommand,
  highlightTextTab,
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
  showStatusMenu,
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
};

/**
 * Each key gets the type its reducer returns, so a slice added to the list joins State without a
 * second declaration.
 */
export type State = { [K in keyof typeof slices]: ReturnType<(typeof slices)[K]> };

/**
 * The state may be undefined because Redux calls the reducer that way when a store is created
 * without a preloaded state; each slice is then handed undefined and has to supply its initial
 * value, since combineReducers throws if one returns undefined. The cast only settles the types
 * and checks nothing at run time.
 */
const combined = combineReducers(slices) as (state: State | undefined, action: Action) => State;

/** "@@store/REHYDRATE" replaces the whole state; everything else is the slices' own affair. */
export const rootReducer = (state: State | undefined, action: Action & { payload?: State }): State =>
  action.type === STORE_REHYDRATE && action.payload ? action.payload : combined(state, action);
