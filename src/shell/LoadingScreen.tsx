/*
 * Shows nothing but the logo, with padding below that lifts it a little.
 */
import { StyleSheet, View } from 'react-native';
import { Logo } from '../ui/Logo';
import { absMiddle } from '../ui/styles';

export const LoadingScreen = () => (
  <View style={styles.screen}>
    <Logo />
  </View>
);

const styles = StyleSheet.create({ screen: { ...absMiddle, paddingBottom: 25 } });
