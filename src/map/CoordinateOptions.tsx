/*
 * Shows a menu for one point of the map: a heading with the coordinates and a close button, then a
 * row for each thing that can be done. All it needs comes in one object, and the rows call back
 * into that object, except for directions, which go straight to the toolbar's function. It keeps
 * no state of its own.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { QM_GREEN, SEARCH_ICON_COLOR } from '../core/colors';
import { formatLatLon } from '../core/utils';
import { FileIcons } from '../icons/files';
import { MapToolIcons } from '../icons/mapTools';
import { useSelect } from '../store/hooks';
import { CloseButton } from '../ui/CloseButton';
import { SelectOption } from '../ui/SelectOption';
import { SvgUri } from '../ui/SvgUri';
import { centeredRow, font } from '../ui/styles';
import { getDirections } from './toolbar/people';
import type { CoordinateMenu } from './toolbar/places';

/** What can be done with a point on which a finger has rested. People read the latitude first. */
export const CoordinateOptions = ({ coordsOpts }: { coordsOpts: CoordinateMenu }) => {
  const { t } = useTranslation();
  const theme = useSelect((now) => now.theme);
  const { coords, canSetHomeLocation, reverseGeocode, copyToClipboard, onSetHomeLocation, onClose } = coordsOpts;
  // The pair holds the longitude first, the label wants the latitude first: [10, 50] is formatted
  // as (50, 10).
  const [lon, lat] = coords;
  // One text serves as heading, as name for the directions and as what is copied, so people paste
  // just what they saw.
  const label = formatLatLon(lat, lon);
  // The order here is the order on the screen. The text key is also the React key of its row, so
  // no two options may share one. Without the right to set a home, the spread adds nothing and
  // three rows remain.
  const options = [
    { text: 'wb:findAddressLocation', icon: MapToolIcons.findAddress(), onSelect: () => reverseGeocode(coords) },
    {
      text: 'wb:getDirectionsLocation',
      icon: MapToolIcons.getDirections(SEARCH_ICON_COLOR),
      // The point itself goes along unswapped; only the label has the latitude in front.
      onSelect: () => void getDirections(coords, label),
    },
    { text: 'wb:copyCoords', icon: FileIcons.copyIcon(QM_GREEN), onSelect: () => copyToClipboard(label) },
    ...(canSetHomeLocation ? [{ text: 'wb:setHomeLocation', icon: MapToolIcons.setHomeIcon(), onSelect: onSetHomeLocation }] : []),
  ];
  return (
    <View style={styles.menu}>
      <View style={styles.header}>
        <SvgUri width={25} height={25} svgXmlData={MapToolIcons.locationMarkerIcon()} />
        <Text role="heading" style={[styles.label, { color: theme.textColor.HEADING }]}>
          {label}
        </Text>
        <CloseButton color={theme.iconColor} size={20} onPress={onClose} />
      </View>
      {options.map(({ text, icon, onSelect }) => (
        <SelectOption
          key={text}
          option={{ text: t(text), icon, iconWidth: 25, iconHeight: 25, noIcon: true }}
          onSelect={onSelect}
          style={styles.option}
        />
      ))}
    </View>
  );
};

const styles = StyleSheet.create({
  // Below the handle of the control centre.
  menu: { paddingTop: 32, paddingHorizontal: 10 },
  header: { ...centeredRow, gap: 10 },
  label: { flex: 1, ...font.BOLD, fontSize: 20 },
  option: { minHeight: 44, borderBottomWidth: 0, paddingHorizontal: 0 },
});
