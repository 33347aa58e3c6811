import { StyleSheet } from 'react-native';
import { Spinner } from '../ui/Spinner';
import { SvgUri } from '../ui/SvgUri';
import { Touch } from '../ui/Touch';

export const ON = '#77bc85';
export const OFF = '#f44e51';

type Properties = {
  active: boolean;
  icon: string;
  /** The phone has been asked for it, and has not answered yet. */
  busy?: boolean;
  accessibilityLabel: string;
  onPress: () => void;
};

/** A round control of a call: green while what it stands for is on. */
export const OptionsButton = ({ active, icon, busy = false, accessibilityLabel, onPress }: Properties) => (
  <Touch aria-label={accessibilityLabel} aria-busy={busy} onPress={onPress} style={[styles.button, { backgroundColor: active ? ON : OFF }]}>
    {busy ? <Spinner size="small" color="#fff" /> : <SvgUri height={30} svgXmlData={icon} />}
  </Touch>
);

const styles = StyleSheet.create({
  button: { alignItems: 'center', justifyContent: 'center', width: 50, height: 50, borderRadius: 25 },
});
