/*
 * Works out what the user may do with the active set and with what is selected. The answers come
 * from the state and features passed in, and nothing is changed here. `selectionRights` joins
 * three questions into one record of flags: whether the user may edit on this host, whether the
 * feature itself can be changed, and whether its kind has the field concerned.
 */
import { FeatureType, kindOf, type Kind } from '../../data/drawings/kinds';
import { Layer, LayerConfig } from '../../data/drawings/layers';
import type { SelectedFeature } from '../../data/drawings/pageContract';
import { holds } from '../../data/rights/mayDo';
import { activeWorkspace } from '../../data/sets/workspaceSelectors';
import type { State } from '../../store/access';
import type { ToolbarHost } from './toolbar';

const { EXT_LOCATION, FILE, RESOURCE, MARKER } = FeatureType;

/** Whether a feature is of one of these kinds. */
export const isOneOf = (...types: string[]) => {
  // The set is built once for each list of types, and the test that is returned can be used again
  // for many features.
  const known = new Set<string | undefined>(types);
  return ({ properties }: { properties: { type?: string } }) => known.has(properties.type);
};

/**
 * These types do not count as drawings, even when they lie in the annotation layer.
 */
const isForeign = isOneOf(EXT_LOCATION, FILE, RESOURCE);

export const isReadOnly = ({ properties }: SelectedFeature) => !!properties.QM_READ_ONLY;
const isDrawn = (feature: SelectedFeature) => feature.layer.type === Layer.Annotation && !isForeign(feature);
/** Drawings that others have locked, or that come from outside the app, stay as they are. */
export const isChangeable = (feature: SelectedFeature) => isDrawn(feature) && !feature.properties.lock && !isReadOnly(feature);

/** A coordinate of exactly 0 is none. */
const hasPlace = ({ geometry }: SelectedFeature) => !!geometry.coordinates[0] && !!geometry.coordinates[1];

/** On a map everybody draws; an image has rights of its own. */
export const canEdit = ({ objects }: State, { type, jid }: ToolbarHost) =>
  type === 'map' || 'objects.change_object' in (objects.get(jid)?.permissions ?? {});

/** Whether I may change the active set, such as its home location. My own workspace is mine. */
export const canEditProfile = (state: State) => {
  // One's own workspace needs no right. For a set of type `group` the right asked for is
  // `groups.manage_group`; without an active set the answer is false.
  const set = activeWorkspace(state);
  return !!set && (set.type === 'user' || holds(state, set.jid, set.type!, `${set.type}s.manage_${set.type}`));
};

/**
 * The right to lock is read from the map of the active workspace, not from the host as in
 * `canEdit`.
 */
const canLock = (state: State) => 'objects.lock_annotation' in (state.objects.get(activeWorkspace(state)?.map ?? '')?.permissions ?? {});

/** What can be done with what is selected: each is a button. */
export const selectionRights = (state: State, host: ToolbarHost, selection: SelectedFeature[]) => {
  const mayDraw = canEdit(state, host);
  // With none or several selected this is undefined, and the flags built on it become false.
  const one = selection.length === 1 ? selection[0] : undefined;
  const isOne = (...types: string[]) => !!one && isOneOf(...types)(one);
  const kind = kindOf(one?.properties.type);
  const mayChange = mayDraw && !!one && isChangeable(one);
  // A line width button, for example, needs a single changeable drawing whose kind lists
  // `lineWidth`.
  const mayChangeIts = (field: Kind['fields'][number]) => mayChange && !!kind?.fields.includes(field);
  // One changeable drawing among three is enough for colour and delete to be offered.
  const canChange = mayDraw && selection.some(isChangeable);
  const isAnnotation = one?.layer.type === Layer.Annotation && LayerConfig.ANNOTATION_TYPES.has(one.properties.type);
  const isBeacon = isOne(RESOURCE) && one!.id.endsWith('/beacon');
  // `canLock` does not use `isChangeable`: that is false for a locked drawing, and the button
  // would vanish just when somebody wants to unlock it.
  return {
    canEdit: mayDraw && !!kind?.hasNotes,
    canOpen: isOne(FILE),
    canColor: canChange,
    canDelete: canChange,
    canLock: selection.some((feature) => isDrawn(feature) && !isReadOnly(feature)) && canLock(state),
    canTransform: mayChange && !!kind && kind.handles !== 'none',
    isGrid: mayChangeIts('gridSize'),
    canSetLineStyle: mayChangeIts('lineWidth'),
    canSetLineEndings: mayChangeIts('lineEnd'),
    canSetTextSize: mayChangeIts('textSize'),
    canFollow: isOne(EXT_LOCATION, RESOURCE),
    canToggleLabel: !!one && (isForeign(one) || !!kind?.hasNotes) && !!(one.properties.label || one.properties.notes),
    canViewMetadata: !!state.capabilities.Tracking?.Metadata?.Query?.Beacons && (isOne(EXT_LOCATION) || isBeacon || isAnnotation),
    canViewFeatureLayerAttributes: !!one && LayerConfig.ATTRIBUTES_LAYERS.has(one.layer.type),
    canHide: one?.id === 'home' || one?.id === 'lookupMarker',
    canCopyAddress: isOne(MARKER) && !!one!.properties.address,
    canGetDirections: isOne(MARKER) && hasPlace(one!),
    canGetNavMenu: isOne(RESOURCE) && hasPlace(one!),
    canSetHomeLocation: one?.id === 'lookupMarker' && canEditProfile(state),
  };
};
