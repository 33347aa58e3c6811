import { View, type ViewProps } from 'react-native';

/** A browser lets no page lie below the bars of the phone. */
export const SafeArea = (properties: ViewProps) => <View {...properties} />;
