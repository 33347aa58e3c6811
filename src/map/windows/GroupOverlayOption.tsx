/*
 * Shows one set as a row with its icon, its name and three marks for locations, annotations and
 * files. Each mark starts from a property and then lives in the row's own state. A press flips
 * that state and tells the matching handler the set's JID and the new value, so the owner has to
 * record the choice itself.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import { getDisplayName, isUser } from '../../core/jid';
import type { Theme } from '../../core/themes';
import type { SetRecord } from '../../data/sets/types';
import { objectIcon } from '../../icons/choice';
import { MiddleText } from '../../platform/middleText';
import { centeredRow, font } from '../../ui/styles';
import { SvgUri } from '../../ui/SvgUri';
import { Check } from './Check';

/** Told of the set and of how its mark stands now. */
type OverlayPress = (jid: string, selected: boolean) => void;

export type OverlayPresses = { handleLocationsPress: OverlayPress; handleAnnotationsPress: OverlayPress; handleFilesPress: OverlayPress };

type Properties = OverlayPresses & {
  group: SetRecord;
  theme: Theme;
  locationsSelected?: boolean;
  annotationsSelected?: boolean;
  filesSelected?: boolean;
  /** All of it is on the map already, and stays there. */
  forceEnabled?: boolean;
  iconWidth?: number;
  iconHeight?: number;
};

/** What of another set lies on the map. */
export const GroupOverlayOption = ({ group, theme, forceEnabled = false, iconWidth = 25, iconHeight = 25, ...marks }: Properties) => {
  const { t } = useTranslation();
  // The properties count only when the row is mounted; a later change does not move its marks. A
  // row that is unmounted and mounted again starts from them anew, so by then they must contain
  // the earlier presses.
  const [locations, setLocations] = useState(!!marks.locationsSelected);
  const [annotations, setAnnotations] = useState(!!marks.annotationsSelected);
  const [files, setFiles] = useState(!!marks.filesSelected);

  const name = isUser(group) ? t('common:labels:myWorkspace') : getDisplayName(group);
  // Builds one mark. Its label joins the kind of content with the set's name, since neither the
  // kind nor the row can be heard from the mark alone. With `forceEnabled` it shows as checked and
  // takes no press, while the state beneath keeps its value and no handler is told.
  const check = (label: string, checked: boolean, change: (checked: boolean) => void, press: OverlayPress) => (
    <Check
      label={`${t(label)}, ${name}`}
      checked={checked || forceEnabled}
      disabled={forceEnabled}
      onPress={() => {
        // `checked` is the value of this render, so both calls agree: from false, the state
        // becomes true and the handler receives true.
        change(!checked);
        press(group.jid, !checked);
      }}
    />
  );
  return (
    <View style={[styles.row, forceEnabled && styles.forced]}>
      <SvgUri width={iconWidth} height={iconHeight} svgXmlData={objectIcon(group)} />
      <View style={styles.name}>
        <MiddleText style={[styles.text, { color: theme.textColor.SECONDARY }]}>{name}</MiddleText>
      </View>
      {check('wb:userLocations', locations, setLocations, marks.handleLocationsPress)}
      {check('wb:annotations', annotations, setAnnotations, marks.handleAnnotationsPress)}
      {check('common:labels:files', files, setFiles, marks.handleFilesPress)}
    </View>
  );
};

const styles = StyleSheet.create({
  row: { ...centeredRow, height: 60, paddingStart: 15, borderBottomWidth: StyleSheet.hairlineWidth, borderColor: '#555' },
  forced: { opacity: 0.65 },
  name: { flex: 1, flexDirection: 'row', minWidth: 0, paddingHorizontal: 12 },
  text: { ...font.REGULAR, fontSize: 18 },
});
