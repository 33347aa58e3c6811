/*
 * Shows a window with what is known of the first of the given features; the others are not looked
 * at. describe takes data, label and the choice of title from the store, and PreparedData lays the
 * data out.
 */
import isEqual from 'lodash/isEqual';
import { useTranslation } from 'react-i18next';
import { CommonIcons } from '../../icons/common';
import { useSelect } from '../../store/hooks';
import { WindowFrame } from '../windows/WindowFrame';
import { describe, type MetadataInfo } from './metadataInfo';
import { PreparedData } from './PreparedData';

type MetadataProps = { visible?: boolean; onRequestClose: () => void; metadataInfo?: MetadataInfo };

/** All that is known of something on the map. */
export const Metadata = ({ visible = false, onRequestClose, metadataInfo }: MetadataProps) => {
  const { t } = useTranslation();
  // Compared by content, so a result that is rebuilt with equal values doesn't draw the window
  // anew.
  const { data, label, isAttributes } = useSelect((state) => describe(state, metadataInfo?.features[0]), isEqual);
  const title = t(isAttributes ? 'common:labels:attributes' : 'wb:metadata');
  return (
    <WindowFrame visible={visible} icon={CommonIcons.properties()} iconSize={30} title={title} onClose={onRequestClose}>
      <PreparedData data={data} label={label} />
    </WindowFrame>
  );
};
