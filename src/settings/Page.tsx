import type { ReactNode } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { ScreenHeader } from '../ui/ScreenHeader';
import { TALK_TOP } from '../ui/talkButton';

type Properties = { label: string; onPressBack: () => void; children: ReactNode };

/** A page of rows, whose last one can be moved out from under the talk button. */
export const Page = ({ label, onPressBack, children }: Properties) => (
  <View style={styles.page}>
    <ScreenHeader label={label} onPressBack={onPressBack} />
    <ScrollView keyboardShouldPersistTaps="handled" contentContainerStyle={styles.rows}>
      {children}
    </ScrollView>
  </View>
);

const styles = StyleSheet.create({ page: { flex: 1 }, rows: { paddingBottom: TALK_TOP.window } });
