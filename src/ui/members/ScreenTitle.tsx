/*
 * Lays out a bar with an optional back arrow, a centred heading and whatever children are passed;
 * without `onBack` there is no arrow.
 */
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { QM_LIGHT_GREEN } from '../../core/colors';
import { BackArrow } from '../BackArrow';
import { centeredRow, font } from '../styles';

type Properties = { title: string; onBack?: () => void; children?: ReactNode };

/** The title above a list of members, with the buttons of its screen behind it. */
export const ScreenTitle = ({ title, onBack, children }: Properties) => (
  <View style={styles.bar}>
    {onBack && <BackArrow onPress={onBack} style={styles.back} />}
    <Text role="heading" numberOfLines={2} style={styles.title}>
      {title}
    </Text>
    {children}
  </View>
);

/**
 * The title takes the width that the arrow and the children leave; `minWidth: 0` lets it shrink
 * beside them, and it is cut after two lines.
 */
const styles = StyleSheet.create({
  bar: { ...centeredRow, minHeight: 50, borderBottomWidth: StyleSheet.hairlineWidth, borderColor: '#555' },
  back: { width: 50 },
  title: { flex: 1, minWidth: 0, color: QM_LIGHT_GREEN, ...font.REGULAR, fontSize: 20, textAlign: 'center' },
});
