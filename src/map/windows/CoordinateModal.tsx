/*
 * Lets the user tap a point on a map in a modal window and hands it over as longitude and
 * latitude. The page in the map reports events; `onEvent` answers by running scripts in it and by
 * storing the tapped position. The text under the map and the submitted value both come from that
 * position, or from the default as long as nothing was tapped. The owner hears of the place only
 * on submitting.
 */
import { useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { MODAL_BACKGROUND, QM_LIGHT_GREEN, QM_WHITE } from '../../core/colors';
import type { Theme } from '../../core/themes';
import { round } from '../../core/utils';
import type { Position } from '../../data/drawings/pageContract';
import { fetchActiveGroupData } from '../../data/sets/loading';
import { dispatch } from '../../store/access';
import { useSelect } from '../../store/hooks';
import { ConfirmCancelButtons } from '../../ui/ConfirmCancelButtons';
import { FontIcon } from '../../ui/FontIcon';
import { ModalWindow } from '../../ui/ModalWindow';
import { centeredRow, font } from '../../ui/styles';
import { useBelowTalk } from '../../ui/talkButton';
import { MapComponent, type MapHandle } from '../MapComponent';
import { markCall, pageCall, panCall } from '../pages';

const FOOTER = 125;

type Properties = {
  theme: Theme;
  /** Where it starts: longitude, latitude. */
  defaultValue: Position;
  /** "home" marks the place as a home. */
  mode?: string;
  onSubmit?: (place: { longitude: number; latitude: number }) => void;
  onRequestClose: () => void;
};

const Picker = ({ theme, defaultValue, mode, onSubmit, onRequestClose }: Properties) => {
  const { t } = useTranslation();
  const map = useRef<MapHandle>(null);
  // Serves as the key of the map, so another active group mounts a fresh one. The tap is kept in
  // this component and outlasts that.
  const workspace = useSelect(({ activeGroups }) => activeGroups[0]);
  // Owners give a new list with each drawing: only other coordinates make another start.
  const start = String(defaultValue);
  // The tap is stored with the start it was made from. With the start "8.5,47.25" and a tap at
  // [8.6, 47.3], `place` is the tap; once the owner passes other coordinates the two starts differ
  // and `place` is the new default, without an effect to reset anything.
  const [tapped, setTapped] = useState<{ start: string; place: Position }>();
  const place = tapped?.start === start ? tapped.place : defaultValue;

  useBelowTalk(FOOTER);
  // React takes what the dispatch returns as the effect's cleanup, so the action has to give back
  // a function or nothing.
  useEffect(() => dispatch(fetchActiveGroupData(true)), []);

  const onEvent = (name: string, value: Position) => {
    const run = (script: string) => map.current?.injectScript(script);
    // Only [0, 0] counts as no place: [0, 51.5] has one part that is not zero, so the map moves
    // there.
    if (name === 'loaded') {
      // Without a place it would leave for the open sea.
      if (place.some(Boolean)) run(panCall(place));
      run(pageCall('setTool', 'coord'));
    }
    if (name === 'handleCoordinates') {
      run(mode === 'home' ? markCall('renderHome', value, t('wb:home')) : markCall('renderSelectionMarker', value));
      setTapped({ start, place: value });
    }
  };
  const submit = () => {
    const [longitude, latitude] = place;
    onSubmit?.({ longitude, latitude });
    onRequestClose();
  };

  // Rounding serves the display alone, and `submit` hands over the full values. A position has
  // longitude first while the text has latitude first: [8.5, 47.25] reads "47.25, 8.5".
  const [lon, lat] = place.map((degrees) => round(degrees, 4));
  return (
    <>
      <View style={styles.map}>
        <MapComponent key={workspace} ref={map} callBack={onEvent} />
      </View>
      <View style={styles.place}>
        <FontIcon name="map-marker" size={22} color={QM_LIGHT_GREEN} />
        <Text accessibilityLiveRegion="polite" style={styles.coordinates}>
          {`${lat}, ${lon}`}
        </Text>
      </View>
      <ConfirmCancelButtons theme={theme} handleAction={submit} handleRequestClose={onRequestClose} style={styles.buttons} />
    </>
  );
};

/** Asks for a point on a map of its own. */
export const CoordinateModal = ({ visible, ...picker }: Properties & { visible: boolean }) => {
  const { t } = useTranslation();
  return (
    <ModalWindow
      visible={visible}
      onRequestClose={picker.onRequestClose}
      backdrop={MODAL_BACKGROUND}
      accessibilityLabel={t(picker.mode === 'home' ? 'wb:setHomeLocation' : 'common:actions:chooseCoords')}
    >
      <Picker {...picker} />
    </ModalWindow>
  );
};

const styles = StyleSheet.create({
  map: { flex: 1 },
  place: { ...centeredRow, justifyContent: 'center', gap: 10, minHeight: 50 },
  coordinates: { color: QM_WHITE, ...font.BOLD, fontSize: 18 },
  buttons: { marginHorizontal: 10 },
});
