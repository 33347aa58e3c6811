/*
 * Draws the bars of several map tools from the shared Bar parts: two plain headers with a mark and
 * a name, and two rows of buttons for places and addresses. The components hold no state of their
 * own. Each press goes straight to a callback from the props, so what it does is decided by the
 * caller, and the texts come from the translations.
 */
import { useTranslation } from 'react-i18next';
import { QM_GREEN } from '../../core/colors';
import { FileIcons } from '../../icons/files';
import { MapToolIcons } from '../../icons/mapTools';
import { Bar, BarButton, ToolMark } from './Bar';

export const MeasureHeader = () => {
  const { t } = useTranslation();
  return (
    <Bar>
      <ToolMark icon={MapToolIcons.measurementIcon()} name={t('wb:measurement')} />
    </Bar>
  );
};

/**
 * Names a glyph where MeasureHeader passes an icon; ToolMark accepts either.
 */
export const CoordHeader = () => {
  const { t } = useTranslation();
  return (
    <Bar>
      <ToolMark glyph="map-marker" name={t('common:actions:chooseCoords')} />
    </Bar>
  );
};

type AddressActionsProps = { onFindAddress: () => void; onGetDirections: () => void; onCopy: () => void };

/** What can be done with the place where somebody is. */
export const AddressActions = ({ onFindAddress, onGetDirections, onCopy }: AddressActionsProps) => {
  const { t } = useTranslation();
  // Spread into all three buttons so that they share one size; change it here rather than on a
  // single button.
  const size = { width: 26, height: 26 };
  return (
    <Bar>
      <BarButton
        label={t('wb:findAddressLocation')}
        caption={t('wb:address')}
        icon={MapToolIcons.findAddress()}
        {...size}
        onPress={onFindAddress}
      />
      <BarButton
        label={t('wb:getDirectionsLocation')}
        caption={t('wb:directions')}
        icon={MapToolIcons.getDirections()}
        {...size}
        onPress={onGetDirections}
      />
      <BarButton
        label={t('wb:copyCoords')}
        caption={t('common:actions:copy')}
        icon={FileIcons.copyIcon(QM_GREEN)}
        {...size}
        onPress={onCopy}
      />
    </Bar>
  );
};

/**
 * canSetHomeLocation is optional, and leaving it out hides the home button just as false does.
 */
type SearchAddressActionsProps = { onReSearch: () => void; onSetHomeLocation: () => void; canSetHomeLocation?: boolean };

/** What can be done while an address is searched for. */
export const SearchAddressActions = ({ onReSearch, onSetHomeLocation, canSetHomeLocation }: SearchAddressActionsProps) => {
  const { t } = useTranslation();
  return (
    <Bar>
      <BarButton label={t('wb:lookupAddress')} caption={t('wb:lookupAddress')} icon={MapToolIcons.findAddress()} onPress={onReSearch} />
      {canSetHomeLocation && (
        <BarButton
          label={t('wb:setHomeLocation')}
          caption={t('wb:setHomeLocation')}
          icon={MapToolIcons.setHomeIcon()}
          onPress={onSetHomeLocation}
        />
      )}
    </Bar>
  );
};
