/*
 * Lists the drawing layers under one node of a set's files and lets the user choose among them.
 * `layersIn` turns the file index into sorted rows, and `LayerList` keeps the ticks and saves
 * them. Each row ends with a button whose menu offers to import that layer.
 */
import uniqBy from 'lodash/uniqBy';
import { useTranslation } from 'react-i18next';
import { QM_GREEN } from '../../core/colors';
import type { Theme } from '../../core/themes';
import { naturalSort } from '../../core/utils';
import { isImportable } from '../../data/drawings/importMessages';
import type { ObjectIndex } from '../../data/files/objectIndex';
import { indexedObjects } from '../../data/files/selectors';
import type { NodeId } from '../../data/files/types';
import { andClose } from '../../data/view/menu';
import { showModal } from '../../data/view/slices';
import { i18n } from '../../i18n';
import { CommonIcons } from '../../icons/common';
import { FileIcons } from '../../icons/files';
import { dispatch, state } from '../../store/access';
import { useSelect } from '../../store/hooks';
import { IconButton } from '../../ui/IconButton';
import { isKeptLayer } from '../overlays';
import { LayerList } from './LayerList';

/** The layers among a set's files, without what is deleted. */
const layersIn = (index: ObjectIndex, root?: NodeId) => {
  // A root that the index does not know gives an empty list.
  const layers = (index.rootNodeId.get(root) ?? []).filter((entry) => isKeptLayer(entry, index));
  // Entries that share a JID count once, by the first of them, because the JID becomes the row's
  // id and with it the list key and the mark of what is chosen.
  const rows = uniqBy(layers, ({ jid }) => jid).map((layer) => ({
    id: layer.jid,
    name: layer.name,
    source: layer.featureslayerobject_data?.geojson_data_source,
  }));
  // The steps before have made a new array, so sorting in place does not disturb the index.
  return rows.sort((a, b) => naturalSort(a.name, b.name));
};
type Row = ReturnType<typeof layersIn>[number];

type Properties = {
  visible: boolean;
  theme: Theme;
  nodeId?: NodeId;
  /**
   * Names the stored view whose chosen layers are ticked at the start. Later changes to that view
   * do not move the ticks of an open list.
   */
  setId: string;
  handleSave: (jids: Set<string>) => void;
  handleImport: (jid: string, name: string) => void;
  onRequestClose: () => void;
};

/** The layers of drawings among a set's files: each can lie over the map, or become drawings of it. */
export const FeatureLayerObjects = ({ nodeId, setId, handleImport, ...list }: Properties) => {
  const { t } = useTranslation();
  const index = useSelect(indexedObjects);

  // Whether the layer can be imported is decided when the menu opens, from the state at that
  // moment.
  const openOptions = ({ id, name, source }: Row) => {
    const toMap = {
      text: i18n.t('common:actions:importFeatureLayer'),
      icon: CommonIcons.uploadIcon(),
      noIcon: true,
      disabled: !isImportable(source, state()),
      onSelect: andClose(() => handleImport(id, name)),
    };
    dispatch(showModal({ type: 'select', label: name, options: [toMap] }));
  };
  return (
    <LayerList
      {...list}
      icon={FileIcons.featureLayer()}
      title={t('wb:featureLayerObjects')}
      rows={layersIn(index, nodeId)}
      chosen={state().whiteboardViews[setId]?.featureLayerObjects ?? []}
      renderEnd={(row, save) => (
        <IconButton
          iconLibrary="Ionicons"
          iconName="ellipsis-horizontal"
          iconSize={28}
          iconColor={QM_GREEN}
          btnStyle={MORE}
          onPress={() => {
            // Takes over the ticks made so far and asks for this list to close before the menu is
            // shown, so going on to the menu does not lose them.
            save();
            openOptions(row);
          }}
          accessibilityLabel={`${t('common:labels:options')}, ${row.name}`}
        />
      )}
    />
  );
};

/**
 * Read only when a row is rendered, by which time the module has been evaluated, so it may stand
 * below its use.
 */
const MORE = { width: 60, minHeight: 56 };
