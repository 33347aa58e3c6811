import { useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { QM_GRAYSCALE_5, QM_GREEN, QM_ORANGE, QM_WHITE } from '../../core/colors';
import { toggleStamping } from '../../data/drawings/slices';
import { MapToolIcons } from '../../icons/mapTools';
import { dispatch } from '../../store/access';
import { useSelect } from '../../store/hooks';
import { Bar, BarButton, ToolMark } from './Bar';
import { iconName, MapIcon } from './IconPallete';

type IconModalProps = {
  /** The file name of the icon that is put on the map. */
  currentIcon?: string;
  /** Whether it is known where I am. */
  enabled?: boolean;
  onPlaceIcon: () => void;
};

/** The bar of the icon tool. Who leaves it puts the stamp down. */
export const IconModal = ({ currentIcon, enabled = false, onPlaceIcon }: IconModalProps) => {
  const { t } = useTranslation();
  const isStamping = useSelect(({ whiteboards }) => !!whiteboards.isStamping);
  useEffect(() => () => void dispatch(toggleStamping(false)), []);
  return (
    <Bar>
      {currentIcon && (
        <ToolMark name={iconName(currentIcon)}>
          <MapIcon file={currentIcon} size={24} />
        </ToolMark>
      )}
      <BarButton
        label={t('wb:stamp')}
        caption={t('wb:stamp')}
        icon={MapToolIcons.stampIcon(isStamping ? QM_GREEN : QM_WHITE)}
        isOn={isStamping}
        onPress={() => dispatch(toggleStamping())}
      />
      <BarButton
        label={t('wb:placeAtMyLocation')}
        caption={t('wb:placeAtMyLocation')}
        icon={MapToolIcons.locationMarkerIcon(enabled ? QM_ORANGE : QM_GRAYSCALE_5)}
        disabled={!enabled}
        onPress={onPlaceIcon}
      />
    </Bar>
  );
};
