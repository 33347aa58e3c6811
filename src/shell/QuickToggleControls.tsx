/*
 * Draws a row of round buttons: two switches for push-to-talk, there only when the store holds a
 * configuration for it, and the way to the settings at the end. The switches keep no state of
 * their own. A press dispatches, and the changed pushToTalk state comes back through useSelect and
 * sets how they look.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View, type StyleProp, type ViewStyle } from 'react-native';
import { QM_BLUE, QM_GRAYSCALE_4, QM_LIGHTGRAY, QM_WHITE } from '../core/colors';
import { flashMessage } from '../core/flashMessage';
import { toggleEnabled } from '../data/pushToTalk/adapter';
import { isPttSimulated } from '../data/pushToTalk/selectors';
import { toggleSoftButton } from '../data/pushToTalk/slice';
import { setRoute } from '../data/view/navigation';
import { isAt, ROUTES } from '../data/view/route';
import { i18n } from '../i18n';
import { CommonIcons } from '../icons/common';
import { ShellIcons } from '../icons/shell';
import { dispatch, state } from '../store/access';
import { useSelect } from '../store/hooks';
import { SvgUri } from '../ui/SvgUri';
import { Touch } from '../ui/Touch';
import { font, fontColor, MOVING_RETENTION } from '../ui/styles';

type ToggleProperties = {
  /** Without it, it is a plain button. */
  active?: boolean;
  /**
   * The SVG source itself, already in its colour, not a name or a path.
   */
  icon: string;
  label: string;
  onPress: () => void;
  /**
   * Applied after the active colour, so a background given here wins.
   */
  style?: StyleProp<ViewStyle>;
};

/**
 * Whether `active` is given decides the role: false makes a switch that is off, undefined a button
 * without a checked state. A test for truthiness would turn each switch that is off into a button.
 */
const QuickToggle = ({ active, icon, label, onPress, style }: ToggleProperties) => (
  <Touch
    role={active === undefined ? 'button' : 'switch'}
    aria-label={label}
    aria-checked={active}
    onPress={onPress}
    pressRetentionOffset={MOVING_RETENTION}
    style={styles.cell}
  >
    <View style={[styles.button, active && styles.active, style]}>
      <SvgUri width={30} height={30} svgXmlData={icon} />
    </View>
    <Text style={styles.label}>{label}</Text>
  </Touch>
);

/**
 * Reads the state at the press, not from the last render. While the service is off the soft button
 * stays as it is, and a message tells why. Outside a component there is no hook, so the text comes
 * from i18n directly.
 */
const pressSoftButton = () => {
  if (state().pushToTalk.enabled) dispatch(toggleSoftButton());
  else flashMessage(i18n.t('controlCenter:message:pttServiceDisabled'));
};

export const QuickToggleControls = ({ onClose }: { onClose: () => unknown }) => {
  const { t } = useTranslation();
  // The soft button is drawn as on only while the service is on, too: softButton true with enabled
  // false shows as off.
  const { configuration, enabled, softButton } = useSelect((current) => current.pushToTalk);
  const isSimulated = useSelect(isPttSimulated);
  // The panel is closed in any case; the route is set only when the settings are not already open.
  const openSettings = () => {
    onClose();
    if (!isAt(state().route, ROUTES.settings)) dispatch(setRoute(ROUTES.settings));
  };
  return (
    <>
      {isSimulated && <Text style={styles.note}>{t('controlCenter:message:pttSimulated')}</Text>}
      <View style={styles.row}>
        {configuration && (
          <>
            <QuickToggle
              active={enabled}
              icon={ShellIcons.pushToTalk(QM_WHITE)}
              label={t('controlCenter:button:pttService')}
              onPress={() => dispatch(toggleEnabled())}
            />
            <QuickToggle
              active={enabled && softButton}
              icon={ShellIcons.softButton(QM_WHITE)}
              label={t('controlCenter:button:pttSoftButton')}
              onPress={pressSoftButton}
            />
          </>
        )}
        <View style={styles.end}>
          <QuickToggle
            icon={CommonIcons.cogIcon(QM_WHITE)}
            label={t('common:labels:settings')}
            onPress={openSettings}
            style={styles.settings}
          />
        </View>
      </View>
    </>
  );
};

/**
 * `end` takes what is left of the row, which pushes the settings button to the far edge. When less
 * than its 60 is left, the row wraps.
 */
const styles = StyleSheet.create({
  note: { paddingHorizontal: 15, color: fontColor.SECONDARY, ...font.REGULAR, fontSize: 14 },
  row: { flexDirection: 'row', flexWrap: 'wrap', gap: 10, padding: 10 },
  end: { flex: 1, alignItems: 'flex-end', minWidth: 60 },
  cell: { alignItems: 'center', minWidth: 76, maxWidth: 100, paddingVertical: 5 },
  button: { alignItems: 'center', justifyContent: 'center', width: 40, height: 40, borderRadius: 20, backgroundColor: QM_LIGHTGRAY },
  active: { backgroundColor: QM_BLUE },
  settings: { backgroundColor: QM_GRAYSCALE_4 },
  label: { marginVertical: 2, color: fontColor.SECONDARY, ...font.REGULAR, fontSize: 13, textAlign: 'center' },
});
