/*
 * Chooses the geotag that goes with a new file and reports it to the parent. The first value comes
 * from the position known at mount and the setting remembered in the store. After that, a choice
 * in the options menu or a point picked by hand replaces it, and an effect passes each new value
 * on. The setting is stored for later files, a point picked by hand is not.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text } from 'react-native';
import { ERROR, PENDING, QM_ORANGE } from '../core/colors';
import { updateGeotagSettings } from '../data/files/slices';
import { defaultLocation, myLocation } from '../data/sets/workspaceSelectors';
import { andClose } from '../data/view/menu';
import type { ModalOption } from '../data/view/modalMetadata';
import { showModal } from '../data/view/slices';
import { CommonIcons } from '../icons/common';
import { MapToolIcons } from '../icons/mapTools';
import { dispatch, state } from '../store/access';
import { useSelect } from '../store/hooks';
import { IconButton } from '../ui/IconButton';
import { hasModal } from '../ui/modalRegistry';
import { Modals } from '../ui/modals';
import { centeredRow, font, fontColor, textBaseSize } from '../ui/styles';
import {
  DO_NOT_INCLUDE_LOCATION,
  getGeotagParams,
  HAS_LOCATION_MAPPED,
  HAS_LOCATION_NOT_MAPPED,
  NO_GEOTAG,
  NO_LOCATION,
  type Geotag,
} from './geotag';

/**
 * The setting is used both as the option's value and, behind "mobile:", as the key of the button's
 * text.
 */
const SETTINGS = [
  { setting: HAS_LOCATION_MAPPED, text: 'mobile:includeLocationMapped', icon: MapToolIcons.showOnMapIcon },
  { setting: HAS_LOCATION_NOT_MAPPED, text: 'mobile:includeLocationNotMapped', icon: MapToolIcons.hideOnMapIcon },
  { setting: DO_NOT_INCLUDE_LOCATION, text: 'mobile:doNotIncludeLocation', icon: MapToolIcons.clearMyLocationIcon },
];
const ICON = { iconWidth: 36, iconHeight: 36 };

type Properties = { updateCoordsSettings: (geotag: Geotag) => void; disabled?: boolean };

/** Says where a new file comes from, and lets the user decide what others learn of it. */
export const LocationOptions = ({ updateCoordsSettings, disabled = false }: Properties) => {
  const { t } = useTranslation();
  const theme = useSelect((current) => current.theme);
  // Without a stored setting the location is included and mapped.
  const remembered = useSelect(({ geotagSettings }) => geotagSettings ?? HAS_LOCATION_MAPPED);
  // What is known when the file is shown counts for this file.
  const [position] = useState(() => myLocation(state()));
  // Label and geotag start from the same test, so they agree: without a position both stand for
  // none.
  const [label, setLabel] = useState(position ? remembered : NO_LOCATION);
  const [geotag, setGeotag] = useState(() => (position ? getGeotagParams(remembered, position) : NO_GEOTAG));
  const [isPicking, setPicking] = useState(false);

  // Calls the parent's latest callback without making it a dependency, so a function created anew
  // at each render does not cause another report.
  const report = useEffectEvent(updateCoordsSettings);
  // Runs after mount as well, so the parent learns the first value without any choice. The void
  // keeps the callback's result from being taken for a cleanup function.
  useEffect(() => void report(geotag), [geotag]);

  // Changes both together, for a setting as well as for a point picked by hand, which is always
  // mappable and labelled as mapped.
  const choose = (next: Geotag, text: string) => {
    setGeotag(next);
    setLabel(text);
  };

  const apply = (setting: string) => {
    // Takes the newest position if there is one, else that from mount. The assertion holds because
    // the options are disabled while position is missing.
    choose(getGeotagParams(setting, myLocation(state()) ?? position!), setting);
    // Changes what is remembered, so the next file starts with this setting.
    dispatch(updateGeotagSettings(setting));
    return true;
  };
  const offer = () => {
    const options: ModalOption[] = SETTINGS.map(({ setting, text, icon }) => ({
      ...ICON,
      text: t(text),
      icon: icon(),
      radio: true,
      value: setting,
      disabled: !position,
      onSelect: () => apply(setting),
    }));
    // Closing the options and opening the coordinate dialog belong to one press; the dialog itself
    // is rendered below, outside the options menu.
    const pick = andClose(() => setPicking(true));
    const manual = {
      ...ICON,
      text: t('mobile:manuallySetLocation'),
      icon: MapToolIcons.locationMarkerIcon(),
      noIcon: true,
      onSelect: pick,
    };
    // Not disabled without a position, so a place can still be given by hand where the device
    // knows none.
    if (hasModal('CoordinateModal')) options.push(manual);
    dispatch(showModal({ type: 'select', label: t('mobile:locationOpts'), value: position ? remembered : NO_LOCATION, options }));
  };

  // When false the icon takes the pending colour, whatever the label says. Otherwise it is orange,
  // or the error colour if there is no location.
  const isShown = geotag.mappable && !disabled;
  const text = t(`mobile:${label}`);
  // Read at render without a subscription: a change in the store alone does not render this again.
  // It only sets where the coordinate dialog starts.
  const { lon, lat } = defaultLocation(state());
  return (
    <>
      <IconButton
        svgFunction={CommonIcons.geotag(isShown ? (label === NO_LOCATION ? ERROR : QM_ORANGE) : PENDING)}
        svgWidth={28}
        svgHeight={28}
        btnStyle={styles.button}
        disabled={disabled}
        onPress={offer}
        accessibilityLabel={`${t('mobile:locationOpts')}, ${text}`}
      >
        <Text numberOfLines={1} style={styles.text}>
          {text}
        </Text>
      </IconButton>
      {isPicking && (
        <Modals.CoordinateModal
          visible
          theme={theme}
          defaultValue={[lon, lat]}
          onSubmit={({ longitude, latitude }) => choose({ coords: { lon: longitude, lat: latitude }, mappable: true }, HAS_LOCATION_MAPPED)}
          onRequestClose={() => setPicking(false)}
        />
      )}
    </>
  );
};

const styles = StyleSheet.create({
  button: { ...centeredRow, flexShrink: 1, gap: 8, paddingHorizontal: 8 },
  text: { flexShrink: 1, color: fontColor.PRIMARY, ...font.REGULAR, fontSize: textBaseSize },
});
