import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { QM_GREEN, QM_ORANGE, QM_WHITE } from '../core/colors';
import { Touch } from '../ui/Touch';
import { useIsAcross } from '../ui/useIsAcross';
import { font, HANDLE_HEIGHT, touchTarget } from '../ui/styles';

type ChipProps = { visible?: boolean; active?: boolean; text: string; onPress: () => void };

const TEXTS = { loading: 'wb:loadingDrawings', failed: 'wb:drawingsNotLoaded' };

/** Says that not everything that people have drawn is here. */
export const DrawingsChip = ({ missing }: { missing?: keyof typeof TEXTS }) => {
  const { t } = useTranslation();
  return missing ? (
    <View role="status" pointerEvents="none" style={styles.target}>
      <View style={[styles.chip, styles.warning]}>
        <Text style={styles.text}>{t(TEXTS[missing])}</Text>
      </View>
    </View>
  ) : null;
};

/** Says how something stands, and changes it. */
export const Chip = ({ visible = true, active = false, text, onPress }: ChipProps) =>
  visible ? (
    <Touch aria-pressed={active} style={styles.target} onPress={onPress}>
      <View style={[styles.chip, active && styles.active]}>
        <Text style={[styles.text, active && styles.activeText]}>{text}</Text>
      </View>
    </Touch>
  ) : null;

type RowProps = { visible?: boolean; style?: ViewStyle; children: ReactNode };

/** At the end of the map, one below the other. They begin below the handle of the tab bar, which long ones would reach; across they stand beside it. */
export const MapChipRow = ({ visible = true, style, children }: RowProps) => {
  const isAcross = useIsAcross();
  if (!visible) return null;
  return (
    <View pointerEvents="box-none" style={[styles.row, isAcross && styles.beside, style]}>
      {children}
    </View>
  );
};

const styles = StyleSheet.create({
  row: { position: 'absolute', top: HANDLE_HEIGHT, end: 10, alignItems: 'flex-end' },
  beside: { top: 2, flexDirection: 'row-reverse', gap: 8 },
  target: touchTarget,
  chip: {
    paddingVertical: 5,
    paddingHorizontal: 12,
    borderRadius: 14,
    borderWidth: 1,
    borderColor: QM_WHITE,
    backgroundColor: 'rgba(0,0,0,0.75)',
  },
  active: { borderColor: QM_GREEN },
  warning: { borderColor: QM_ORANGE },
  text: { color: QM_WHITE, ...font.BOLD, fontSize: 14 },
  activeText: { color: QM_GREEN },
});
