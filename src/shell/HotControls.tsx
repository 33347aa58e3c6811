/*
 * Draws the row of quick settings and hands the kind of the pressed one to onOpen; showing the
 * window is left to the caller. The buttons come from a fixed table, in its order. The store
 * decides whether streaming is among them, and the translated labels decide the letter size of the
 * whole row.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { QM_LIGHT_GREEN } from '../core/colors';
import { CommonIcons } from '../icons/common';
import { TabIcons } from '../icons/tabs';
import { useSelect } from '../store/hooks';
import { SvgUri } from '../ui/SvgUri';
import { Touch } from '../ui/Touch';
import { ModalKind } from '../ui/modalKinds';
import { font, MOVING_RETENTION } from '../ui/styles';

/**
 * The kind is also the React key of its button, so it may occur only once. The icon is a function,
 * called when the button is drawn.
 */
const SETTINGS = [
  { kind: ModalKind.Stream, icon: TabIcons.stream, label: 'mobile:quickSettings:stream' },
  { kind: ModalKind.Status, icon: CommonIcons.statusIcon, label: 'mobile:quickSettings:status' },
  { kind: ModalKind.Notes, icon: CommonIcons.notesIcon, label: 'mobile:quickSettings:notes' },
  { kind: ModalKind.Tracking, icon: CommonIcons.trackingIcon, label: 'mobile:quickSettings:tracking' },
  { kind: ModalKind.Alias, icon: CommonIcons.aliasIcon, label: 'mobile:quickSettings:alias' },
];

/** A label of more letters would push the last button off a narrow screen. */
const LONG = 8;

/** The quick settings; each opens a window of its own. */
export const HotControls = ({ onOpen }: { onOpen: (kind: ModalKind) => void }) => {
  const { t } = useTranslation();
  // Streaming needs a video configuration and an active group that is not my own entry. Without an
  // active group the comparison holds as long as "me" is set, and the configuration alone decides.
  const canStream = useSelect(({ activeGroups, me, videoStream }) => activeGroups[0] !== me && !!videoStream.configuration);
  // One long label makes all of them small, so that the row keeps a single size: 8 letters stay at
  // 17, a ninth brings every label to 15. The label for streaming counts even while its button is
  // left out.
  const isLong = SETTINGS.some(({ label }) => t(label).length > LONG);
  return (
    <View style={styles.row}>
      {SETTINGS.map(
        ({ kind, icon, label }) =>
          (kind !== ModalKind.Stream || canStream) && (
            <Touch key={kind} onPress={() => onOpen(kind)} pressRetentionOffset={MOVING_RETENTION} style={styles.setting}>
              <View style={styles.frame}>
                <SvgUri width={32} height={32} svgXmlData={icon()} />
              </View>
              <Text numberOfLines={1} maxFontSizeMultiplier={1.5} style={[styles.label, isLong && styles.small]}>
                {t(label)}
              </Text>
            </Touch>
          ),
      )}
    </View>
  );
};

/**
 * Five settings take at least 5 * 64 + 4 * 4 = 336 points; in a narrower row the last one wraps.
 */
const styles = StyleSheet.create({
  // Large letters may need a second row.
  row: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'space-evenly', columnGap: 4, rowGap: 10, marginVertical: 10 },
  setting: { alignItems: 'center', gap: 4, minWidth: 64 },
  frame: { padding: 15, borderWidth: StyleSheet.hairlineWidth, borderColor: 'rgba(255,255,255,0.3)', borderRadius: 15 },
  label: { color: QM_LIGHT_GREEN, ...font.BOLD, fontSize: 17 },
  small: { fontSize: 15 },
});
