import type { ReactNode } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { LinearGradient } from '../platform/gradient';
import { centeredRow, cover } from './styles';

/** Windows lower than this, such as a phone held across, need their room for what stands above the bar. */
const LOW = 500;

const SHADE = { colors: ['rgba(0,0,0,0.85)', 'rgba(0,0,0,0.9)', '#000'], locations: [0, 0.3, 1] } as const;

/** The bar of buttons at the bottom of a tab. */
export const TabFooter = ({ children }: { children: ReactNode }) => {
  const isLow = useWindowDimensions().height < LOW;
  return (
    <View role="toolbar" style={[styles.bar, isLow && styles.low]}>
      <LinearGradient {...SHADE} style={cover} />
      {children}
    </View>
  );
};

const styles = StyleSheet.create({
  bar: {
    ...centeredRow,
    justifyContent: 'space-evenly',
    paddingVertical: 16,
    borderTopWidth: 2 * StyleSheet.hairlineWidth,
    borderColor: 'rgba(100,100,100,1)',
  },
  low: { paddingVertical: 4 },
});
