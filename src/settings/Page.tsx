/*
 * Gives the settings pages their common shape: a header with a way back above a scrolling list.
 * Taps on a row work while the keyboard is open, and the list's padding comes from a hook that
 * runs on every render.
 */
import type { ReactNode } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { Shield } from '../ui/Layer';
import { ScreenHeader } from '../ui/ScreenHeader';
import { useRowsClearOfTalk } from '../ui/talkButton';

type Properties = { label: string; onPressBack: () => void; children: ReactNode };

/** A page of rows. */
export const Page = ({ label, onPressBack, children }: Properties) => (
  <View style={styles.page}>
    <ScreenHeader label={label} onPressBack={onPressBack} />
    <ScrollView keyboardShouldPersistTaps="handled" contentContainerStyle={useRowsClearOfTalk()}>
      {children}
    </ScrollView>
    <Shield />
  </View>
);

const styles = StyleSheet.create({ page: { flex: 1 } });
