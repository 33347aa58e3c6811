/*
 * Narrows the department's layers down to those that can be overlays and shows them in the shared
 * layer list. The ids already chosen are read from the store for the given set, with an empty list
 * when there are none, and saving is left to the parent.
 */
import { useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import type { Theme } from '../../core/themes';
import type { MapLayer } from '../../data/drawings/pageContract';
import { MapToolIcons } from '../../icons/mapTools';
import { state } from '../../store/access';
import { overlaysAmong } from '../view';
import { LayerList } from './LayerList';

type Properties = {
  visible: boolean;
  theme: Theme;
  setId: string;
  layers: readonly MapLayer[];
  handleSave: (ids: Set<string>) => void;
  onRequestClose: () => void;
};

/** The department's layers that can lie over the map. */
export const RemoteFeatureLayers = ({ setId, layers, ...list }: Properties) => {
  const { t } = useTranslation();
  // Filtered again only when the parent passes another layers array.
  const rows = useMemo(() => overlaysAmong(layers), [layers]);
  return (
    <LayerList
      {...list}
      icon={MapToolIcons.geotagIcon()}
      title={t('wb:mapFeatureLayers')}
      rows={rows}
      chosen={state().whiteboardViews[setId]?.featureOverlays ?? []}
    />
  );
};
