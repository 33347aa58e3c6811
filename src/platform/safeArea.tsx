import type { ViewProps } from 'react-native';
import { SafeAreaProvider, SafeAreaView } from 'react-native-safe-area-context';

/** Keeps clear of the phone's own bars and of what its camera takes from the screen. */
export const SafeArea = (properties: ViewProps) => (
  <SafeAreaProvider>
    <SafeAreaView {...properties} />
  </SafeAreaProvider>
);
