import { StyleSheet, Text } from 'react-native';

/** Where nothing is written above: whoever listens hears where they are. The app itself has the first level. */
export const SpokenTitle = ({ text, level = 2 }: { text: string; level?: number }) => (
  <Text role="heading" aria-level={level} style={styles.title}>
    {text}
  </Text>
);

const styles = StyleSheet.create({ title: { position: 'absolute', width: 1, height: 1, overflow: 'hidden' } });
