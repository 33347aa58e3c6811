/*
 * Builds the bar of actions for the current selection. The caller passes flags for what is allowed
 * and callbacks for what to do; buttonsFor combines them with the kinds and locks of the selected
 * features into one ordered list, and SelectionModal draws the entries that are both shown and
 * have a callback. Some entries have no flag and depend on the selection alone. No state is kept
 * here: the list is made again at each render, and a press goes straight to the caller.
 */
import { useTranslation } from 'react-i18next';
import { QM_GREEN, QM_LIGHT_GREEN, QM_WHITE, SWITCH_DISABLED } from '../../core/colors';
import { bareJid } from '../../core/jid';
import { FeatureType } from '../../data/drawings/kinds';
import { LayerConfig } from '../../data/drawings/layers';
import type { SelectedFeature } from '../../data/drawings/pageContract';
import { CommonIcons } from '../../icons/common';
import { FileIcons } from '../../icons/files';
import { MapToolIcons } from '../../icons/mapTools';
import { Bar, BarButton, type BarButtonProps } from './Bar';
import { ColorSwatch } from './ColorSwatch';
import { GridSize } from './GridSize';

/**
 * What the caller allows. A flag may be narrowed further by the selection, as with line style,
 * which also needs a single unlocked drawing. Two do more than show a button or do not show one:
 * canOpen also disables deletion, and canSetLineEndings is merely handed to onLineStyle.
 */
type Flag =
  | 'canDelete'
  | 'canTransform'
  | 'canFollow'
  | 'canGetNavMenu'
  | 'canEdit'
  | 'canOpen'
  | 'isGrid'
  | 'canColor'
  | 'canSetLineStyle'
  | 'canSetLineEndings'
  | 'canSetTextSize'
  | 'canViewMetadata'
  | 'canViewFeatureLayerAttributes'
  | 'canToggleLabel'
  | 'canLock'
  | 'canGetDirections'
  | 'canCopyAddress'
  | 'canSetHomeLocation'
  | 'canHide';
/**
 * A flag left out is undefined and counts as not allowed.
 */
type Flags = { [flag in Flag]?: boolean };
type Press = () => void;
/**
 * Receives the first selected feature, through withFeature.
 */
type PressFeature = (feature: SelectedFeature) => void;

/** A button whose callback is missing is not drawn. */
type Callbacks = {
  onDelete?: Press;
  onTransform?: Press;
  /**
   * This and the next two serve selections of several things; their buttons are not offered for a
   * single one.
   */
  onViewResources?: Press;
  onViewExternalLocations?: Press;
  onViewListFeatureLayer?: Press;
  onViewProfile?: (jid: string) => void;
  /**
   * Gets the id unshortened, the same form that trackedResource is compared with.
   */
  setTracking?: (id: string) => void;
  onNavMenu?: Press;
  onEdit?: Press;
  onList?: Press;
  onOpen?: Press;
  onAnnotations?: Press;
  onGridSize?: Press;
  onGridOrigin?: Press;
  onColor?: Press;
  /**
   * Told whether endings may be set as well, from canSetLineEndings; a missing flag is passed as
   * false.
   */
  onLineStyle?: (hasEndings: boolean) => void;
  onTextSize?: Press;
  onViewMetadata?: PressFeature;
  onViewFeatureLayerAttributes?: PressFeature;
  toggleLabel?: PressFeature;
  onLock?: Press;
  onGetDirections?: PressFeature;
  onCopyAddress?: PressFeature;
  onSetHomeLocation?: PressFeature;
  onHide?: Press;
};

export type SelectionModalProps = Flags &
  Callbacks & {
    /** Never empty. */
    selection: readonly SelectedFeature[];
    /**
     * This and the two sizes below only feed what the buttons show, such as the swatch; they do
     * not decide which buttons appear.
     */
    color: string;
    gridSize: number;
    textSize: number;
    /**
     * Id of the resource being followed. When it equals the id of the first selected feature, the
     * follow button turns into unfollow.
     */
    trackedResource?: string | null;
    /** Whether the selected drawing has its handles. */
    isTransforming?: boolean;
    /** Whether the label of the one selected thing is hidden. */
    labelToggled?: boolean;
  };
/**
 * isShown is for this file alone and is taken off before the rest goes to BarButton.
 */
type Button = BarButtonProps & { isShown?: boolean };

const { RESOURCE, EXT_LOCATION, FILE } = FeatureType;

/**
 * Makes an entry for each action, shown or not, and leaves the sorting out to SelectionModal.
 * Whatever is not needed by name stays in rest, flags and callbacks alike.
 */
const buttonsFor = (properties: SelectionModalProps): Button[] => {
  const { selection, canOpen, isGrid, color, gridSize, textSize, trackedResource, labelToggled, ...rest } = properties;
  // The buttons for one thing act on this feature, and its id is read without a check, so an empty
  // selection would throw here.
  const [feature] = selection;
  const isSingle = selection.length === 1;
  // Also false for several things, so the entries that ask for it vanish as soon as a second one
  // is selected.
  const isUnlocked = isSingle && !feature.properties.lock;
  // Deliberately false for a single thing, which has buttons of its own. One person gets 'View
  // Profile'; the same person beside a drawing gets 'Users'.
  const some = (matches: (feature: SelectedFeature) => boolean) => !isSingle && selection.some(matches);
  const someOf = (kind: string) => some(({ properties: { type } }) => type === kind);
  const isFollowed = feature.id === trackedResource;
  // The button says what it will do: one drawing that is open is enough for all to be locked.
  const { INTERNAL_MOVABLE_FEATURES: lockable } = LayerConfig;
  // Only kinds that can be locked count, and read-only ones are passed over. An open rect beside a
  // locked one gives true, so the button locks. A person beside a locked rect gives false, so it
  // unlocks, as the person is no lockable kind.
  const locks = selection.some(({ properties: { type, lock, QM_READ_ONLY } }) => lockable.has(type) && !lock && !QM_READ_ONLY);

  // Taken out as constants because TypeScript keeps a check such as onViewProfile && … inside an
  // arrow function for a constant, but not for a property of rest.
  const { onViewProfile, setTracking, onLineStyle, onViewMetadata, onViewFeatureLayerAttributes } = rest;
  const { toggleLabel, onGetDirections, onCopyAddress, onSetHomeLocation } = rest;
  // Keeps a missing callback undefined instead of wrapping it; a wrapper would count as a callback
  // and the button would be drawn with nothing to do.
  const withFeature = (press?: PressFeature) => press && (() => press(feature));

  // The order here is the order on the bar. A lock on the drawing itself holds back only the two
  // grid entries, line style and text size; for the other flagged actions the caller must leave
  // out the flag if a locked drawing should not offer them.
  return [
    {
      isShown: rest.canDelete,
      label: 'wb:deleteSelection',
      caption: 'common:actions:delete',
      glyph: 'trash',
      color: 'red',
      disabled: canOpen,
      onPress: rest.onDelete,
    },
    {
      isShown: rest.canTransform,
      label: 'wb:transformSelection',
      caption: 'common:actions:move',
      icon: MapToolIcons.transformIcon(),
      isOn: rest.isTransforming,
      onPress: rest.onTransform,
    },
    {
      isShown: someOf(RESOURCE),
      label: 'common:labels:users',
      caption: 'common:labels:users',
      icon: CommonIcons.individualIncidentIcon('white'),
      onPress: rest.onViewResources,
    },
    {
      isShown: someOf(EXT_LOCATION),
      label: 'common:labels:externalLocations',
      caption: 'common:labels:locations',
      icon: MapToolIcons.externalLocationsIcon(),
      onPress: rest.onViewExternalLocations,
    },
    {
      isShown: some(({ layer }) => LayerConfig.ATTRIBUTES_LAYERS.has(layer?.type)),
      label: 'common:labels:attributes',
      caption: 'common:labels:attributes',
      icon: MapToolIcons.featureIcon(),
      onPress: rest.onViewListFeatureLayer,
    },
    {
      isShown: isSingle && feature.properties.type === RESOURCE,
      label: 'common:actions:viewProfile',
      caption: 'common:nouns:profile',
      icon: CommonIcons.individualIncidentIcon('white'),
      onPress: onViewProfile && (() => onViewProfile(bareJid(feature.id))),
    },
    {
      isShown: rest.canFollow,
      label: isFollowed ? 'wb:unfollow' : 'wb:follow',
      caption: isFollowed ? 'wb:unfollow' : 'wb:follow',
      icon: isFollowed ? MapToolIcons.trackUserIcon(SWITCH_DISABLED) : MapToolIcons.trackUserIcon(),
      isOn: isFollowed,
      onPress: setTracking && (() => setTracking(feature.id)),
    },
    {
      isShown: rest.canGetNavMenu,
      label: 'common:labels:location',
      caption: 'common:labels:location',
      icon: MapToolIcons.showOnMapIcon(),
      onPress: rest.onNavMenu,
    },
    {
      isShown: rest.canEdit,
      label: 'wb:setNotes',
      caption: 'common:labels:notes',
      icon: CommonIcons.notesIcon(),
      onPress: rest.onEdit,
    },
    {
      isShown: someOf(FILE),
      label: 'common:labels:files',
      caption: 'common:labels:files',
      glyph: 'list-ul',
      color: '#fff',
      onPress: rest.onList,
    },
    {
      isShown: canOpen,
      label: 'common:actions:open',
      caption: 'common:actions:open',
      glyph: 'folder-open',
      color: '#fff',
      onPress: rest.onOpen,
    },
    {
      isShown: some(({ properties: { type } }) => LayerConfig.ANNOTATION_TYPES.has(type)),
      label: 'wb:annotations',
      caption: 'wb:annotations',
      glyph: 'star',
      color: '#fff',
      onPress: rest.onAnnotations,
    },
    {
      isShown: isGrid && isUnlocked,
      label: 'wb:gridSize',
      caption: 'wb:gridSize',
      children: <GridSize size={gridSize} />,
      onPress: rest.onGridSize,
    },
    {
      isShown: isGrid && isUnlocked,
      label: 'wb:gridOriginSet',
      caption: 'wb:gridOrigin',
      icon: MapToolIcons.gridOriginTopLeft(QM_LIGHT_GREEN),
      width: 32,
      height: 32,
      onPress: rest.onGridOrigin,
    },
    {
      isShown: rest.canColor && isSingle,
      label: 'wb:setPenColor',
      caption: 'common:labels:color',
      children: <ColorSwatch color={color} />,
      onPress: rest.onColor,
    },
    {
      isShown: rest.canSetLineStyle && isUnlocked,
      label: 'wb:lineStyle',
      caption: 'wb:lineStyle',
      icon: MapToolIcons.lineWidthToolIcon(),
      width: 38,
      height: 24,
      onPress: onLineStyle && (() => onLineStyle(!!rest.canSetLineEndings)),
    },
    {
      isShown: rest.canSetTextSize && isUnlocked,
      label: 'wb:textSize',
      caption: 'wb:textSize',
      icon: MapToolIcons.textSizeToolIcon(QM_WHITE, textSize),
      width: 36,
      onPress: rest.onTextSize,
    },
    {
      isShown: rest.canViewMetadata,
      label: 'wb:metadata',
      caption: 'common:labels:details',
      icon: CommonIcons.properties(),
      width: 30,
      height: 30,
      onPress: withFeature(onViewMetadata),
    },
    {
      isShown: rest.canViewFeatureLayerAttributes,
      label: 'common:labels:attributes',
      caption: 'common:labels:attributes',
      icon: CommonIcons.properties(),
      onPress: withFeature(onViewFeatureLayerAttributes),
    },
    {
      isShown: rest.canToggleLabel,
      label: labelToggled ? 'wb:showLabel' : 'wb:hideLabel',
      caption: labelToggled ? 'wb:showLabel' : 'wb:hideLabel',
      icon: labelToggled ? MapToolIcons.showLabelsAlt(SWITCH_DISABLED) : MapToolIcons.showLabelsAlt(),
      onPress: withFeature(toggleLabel),
    },
    {
      isShown: rest.canLock,
      label: locks ? 'wb:lockSelection' : 'wb:unlockSelection',
      caption: locks ? 'wb:lock' : 'wb:unlock',
      icon: isUnlocked ? CommonIcons.lockIcon() : CommonIcons.unlockIcon(),
      onPress: rest.onLock,
    },
    {
      isShown: rest.canGetDirections,
      label: 'wb:getDirectionsLocation',
      caption: 'wb:directions',
      icon: MapToolIcons.getDirections(),
      onPress: withFeature(onGetDirections),
    },
    {
      isShown: rest.canCopyAddress,
      label: 'common:actions:copyToClipboard',
      caption: 'common:actions:copy',
      icon: FileIcons.copyIcon(QM_GREEN),
      onPress: withFeature(onCopyAddress),
    },
    {
      isShown: rest.canSetHomeLocation,
      label: 'wb:setHomeLocation',
      caption: 'wb:home',
      icon: MapToolIcons.setHomeIcon(),
      onPress: withFeature(onSetHomeLocation),
    },
    {
      isShown: rest.canHide,
      label: 'common:actions:hideOnMap',
      caption: 'chat:action:hide',
      icon: MapToolIcons.hideOnMapIcon(),
      onPress: rest.onHide,
    },
  ];
};

/** What can be done with what is selected. */
export const SelectionModal = (properties: SelectionModalProps) => {
  // Labels and captions come as translation keys. The untranslated label is the React key, so a
  // change of language does not remount the buttons. An allowed action without a callback is left
  // out: canHide alone, without onHide, draws nothing.
  const { t } = useTranslation();
  return (
    <Bar>
      {buttonsFor(properties).map(
        ({ isShown, label, caption, ...button }) =>
          isShown && button.onPress && <BarButton key={label} label={t(label)} caption={caption && t(caption)} {...button} />,
      )}
    </Bar>
  );
};
