/*
 * Breaks the current selection down into lists by kind and shows them in a modal. Each exported
 * function filters the selection and says what a press does, while `list` names, sorts and shows
 * the rows. Pressing a file opens it; pressing an annotation, person or external location narrows
 * the selection to that one. Features of outside layers take two steps, first the layer and then
 * the feature, with the second list built from the groups made for the first.
 */
import groupBy from 'lodash/groupBy';
import uniqBy from 'lodash/uniqBy';
import { StyleSheet, View } from 'react-native';
import { bareJid } from '../../core/jid';
import { naturalSort } from '../../core/utils';
import { FeatureType, kindOf } from '../../data/drawings/kinds';
import { LayerConfig } from '../../data/drawings/layers';
import type { SelectedFeature } from '../../data/drawings/pageContract';
import type { ModalOption } from '../../data/view/modalMetadata';
import { showModal } from '../../data/view/slices';
import { i18n } from '../../i18n';
import { getFeatureTypeIcon, objectIcon } from '../../icons/choice';
import { MapToolIcons } from '../../icons/mapTools';
import { dispatch, state } from '../../store/access';
import { EncryptedImage } from '../../ui/EncryptedImage';
import { SvgUri } from '../../ui/SvgUri';
import { mapLayers } from '../view';
import { openFile } from './files';
import { handleFeatureLayerAttributes } from './inspecting';
import { isOneOf } from './permissions';
import { selectionOf } from './selection';
import { clearSelection, type Toolbar } from './toolbar';

const { ICON, EXT_LOCATION, FILE, RESOURCE } = FeatureType;

/**
 * Cuts from the last dot on: `truck.big.png` gives `truck.big`. A name without a dot stays whole,
 * and a missing one gives an empty text.
 */
const withoutExtension = (name = '') => name.replace(/\.[^.]*$/, '');

const nameOf = ({ id, properties }: SelectedFeature) => {
  // The first that applies wins: the feature's own label, the file name of an icon, the translated
  // name of its kind, and last the part of the id before the `@`, so `12@feed` reads `12`.
  const { type, label, iconName } = properties;
  if (label) return label;
  if (type === ICON) return withoutExtension(iconName);
  const kind = kindOf(type);
  return kind ? i18n.t(kind.name) : id.split('@')[0];
};

const drawingOf = ({ id, properties, layer }: SelectedFeature) => {
  // The layer is asked before the type, so a feature of an outside layer gets the common drawing
  // whatever its type says.
  if (LayerConfig.ATTRIBUTES_LAYERS.has(layer.type)) return MapToolIcons.featureIcon();
  if (properties.type === FILE) return objectIcon(state().objects.get(id));
  if (properties.type === RESOURCE) return objectIcon({ type: 'user' });
  if (properties.type === EXT_LOCATION) return MapToolIcons.externalLocationsIcon();
  return getFeatureTypeIcon(properties.type);
};

const SIDE = 32;

const renderIcon = ({ value: feature }: ModalOption) => {
  const { type, icon, uri, iconName } = feature.properties;
  // `icon` goes before `uri`. An icon that has neither is drawn like the other kinds.
  const address = icon ?? uri;
  return (
    <View style={styles.icon}>
      {type === ICON && address ? (
        <EncryptedImage key={address} tag="mapIcon" name={iconName ?? address} url={address} style={styles.image} />
      ) : (
        <SvgUri width={SIDE} height={SIDE} svgXmlData={drawingOf(feature)} />
      )}
    </View>
  );
};

type Press = (feature: SelectedFeature) => void;

const list = (label: string, features: SelectedFeature[], press: Press, textOf = nameOf) => {
  const options = features
    .map((feature) => ({ text: textOf(feature), value: feature, noIcon: true, onSelect: () => (press(feature), true) }))
    .sort((a, b) => naturalSort(a.text, b.text));
  dispatch(showModal({ type: 'select', label, options, renderIcon }));
};

/** Holds only this one any more. */
const handleFeatureSelect =
  (toolbar: Toolbar, layerId?: string): Press =>
  ({ id }) => {
    // Clearing comes first, so that it does not follow the new selection.
    clearSelection(toolbar);
    toolbar.call('selectFeatureById', id, layerId);
  };

const isAnnotation = ({ properties }: SelectedFeature) => LayerConfig.ANNOTATION_TYPES.has(properties.type);

export const listFiles = (toolbar: Toolbar) =>
  list(i18n.t('common:labels:files'), selectionOf(toolbar).filter(isOneOf(FILE)), ({ id }) => openFile(toolbar, id));

export const listAnnotations = (toolbar: Toolbar) =>
  list(i18n.t('wb:annotations'), selectionOf(toolbar).filter(isAnnotation), handleFeatureSelect(toolbar));

/** Somebody with two devices is one person. */
export const listResources = (toolbar: Toolbar) => {
  // `a@b/1` and `a@b/2` share the bare jid `a@b`. `uniqBy` keeps the first, so a press selects
  // that device's feature.
  const people = uniqBy(selectionOf(toolbar).filter(isOneOf(RESOURCE)), ({ id }) => bareJid(id));
  list(i18n.t('common:labels:users'), people, handleFeatureSelect(toolbar));
};

export const listExternalLocations = (toolbar: Toolbar) =>
  list(i18n.t('common:labels:externalLocations'), selectionOf(toolbar).filter(isOneOf(EXT_LOCATION)), handleFeatureSelect(toolbar));

/** Features of outside layers: first the layers, then what has been hit of one of them. */
export const listFeatureLayersFeatures = (toolbar: Toolbar) => {
  // A group exists only once a feature has fallen into it, so `features[0]` below is there for
  // every layer.
  const layers = groupBy(
    selectionOf(toolbar).filter(({ layer }) => LayerConfig.ATTRIBUTES_LAYERS.has(layer.type)),
    ({ layer }) => layer.id,
  );
  const nameOfLayer = (id: string) => {
    // The map's own layers are asked first, then the stored objects. An id known to neither gives
    // an empty name.
    const name = mapLayers(state()).find((layer) => layer.id === id)?.name ?? state().objects.get(id)?.name;
    return withoutExtension(name);
  };
  // The feature passed in only stands for its layer; the rows come from the whole group under that
  // id.
  const open: Press = ({ layer: { id } }) => {
    const select = handleFeatureSelect(toolbar, id);
    // Those without an id of their own cannot be found again on the map.
    const press: Press = (feature) => (feature.id ? select(feature) : handleFeatureLayerAttributes(toolbar, feature));
    // Rows show the feature's own `label` here, not the one from its properties that `nameOf`
    // would look for.
    list(nameOfLayer(id), layers[id], press, ({ label }) => label);
  };
  // Sorted by name before the count is put in front; otherwise `(2) Zoo` would come before `(10)
  // Alpha`.
  const options = Object.entries(layers)
    .map(([id, features]) => ({ source: nameOfLayer(id), features }))
    .sort((a, b) => naturalSort(a.source, b.source))
    .map(({ source, features }) => ({
      text: `(${features.length}) ${source}`,
      value: features[0],
      noIcon: true,
      // The next list takes the place of this one.
      onSelect: () => (open(features[0]), false),
    }));
  dispatch(showModal({ type: 'select', label: i18n.t('common:labels:attributes'), options, renderIcon }));
};

const styles = StyleSheet.create({ icon: { marginEnd: 15 }, image: { width: SIDE, height: SIDE } });
