/*
 * Turns one selected map feature into a metadata entry in the toolbar's state, and the window is
 * drawn for as long as that entry is there. External locations, resources and annotations go
 * through a key that is also handed to the host; a feature layer's attributes need none, since the
 * feature itself travels in the entry. Closing gives the host an empty list of keys and clears the
 * state.
 */
import { FeatureType } from '../../data/drawings/kinds';
import { Layer } from '../../data/drawings/layers';
import type { SelectedFeature } from '../../data/drawings/pageContract';
import { copyToClipboard } from '../../ui/copyToClipboard';
import { featureModals } from '../../ui/modalRegistry';
import type { MetadataEntry } from '../../ui/windows';
import { MetadataType, type MetadataInfo } from '../bars/metadataInfo';
import type { ToolbarModule } from './modules';
import { useToolbarState, type Toolbar } from './toolbar';

const { Metadata } = featureModals;

export type InspectingState = {
  /** All that is known of one thing on the map is being read. */
  metadata?: MetadataInfo;
};

/** The key under which the server tells more of it. */
const keyOf = (toolbar: Toolbar, { id, properties, layer }: SelectedFeature) => {
  // The two halves of the id change places: `17@feed` gives the key `feed_17`.
  if (properties.type === FeatureType.EXT_LOCATION) {
    const [item, integration] = id.split('@');
    return { type: MetadataType.ExternalLocation, key: `${integration}_${item}` };
  }
  if (properties.type === FeatureType.RESOURCE) return { type: MetadataType.Resource, key: id };
  // Reached only by what is neither external location nor resource. Off the annotation layer there
  // is no key, and then no window opens.
  return layer.type === Layer.Annotation ? { type: MetadataType.Annotation, key: `${toolbar.host().jid}#${id}` } : undefined;
};

const show = (toolbar: Toolbar, entry: MetadataEntry) => toolbar.set({ metadata: { features: [entry] } });

const handleMetadataOpen = (toolbar: Toolbar, feature: SelectedFeature) => {
  const found = keyOf(toolbar, feature);
  if (!found) return;
  // The window does not wait for an answer: the entry is shown right after the keys are handed
  // over.
  toolbar.host().askForMetadata?.([found.key]);
  show(toolbar, { type: found.type, id: feature.id, metadataIds: [found.key] });
};

export const handleFeatureLayerAttributes = (toolbar: Toolbar, feature: SelectedFeature) => {
  const { id, label, layer } = feature;
  show(toolbar, { type: MetadataType.FeatureLayer, label, id, feature, layer });
};

const MetadataWindow = ({ toolbar }: { toolbar: Toolbar }) => {
  const { metadata } = useToolbarState(toolbar);
  const close = () => {
    toolbar.host().askForMetadata?.([]);
    toolbar.set({ metadata: undefined });
  };
  return metadata ? <Metadata visible metadataInfo={metadata} onRequestClose={close} /> : null;
};

export const inspecting: ToolbarModule = {
  selection: {
    onViewMetadata: handleMetadataOpen,
    onViewFeatureLayerAttributes: handleFeatureLayerAttributes,
    onCopyAddress: (_, { properties }) => void copyToClipboard(String(properties.address ?? '')),
  },
  Windows: MetadataWindow,
};
