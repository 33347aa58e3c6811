import { useDeferredValue } from 'react';
import { Text, View, type TextProps, type ViewProps } from 'react-native';

/** Has a phone read out what comes onto the screen. It reads only what changes there, so this changes a moment later. */
export const useReadOut = () => useDeferredValue<'polite' | 'assertive'>('assertive', 'polite');

/** What has to be heard at once. Browsers go by the role. */
export const UrgentText = (props: TextProps) => <Text role="alert" accessibilityLiveRegion={useReadOut()} {...props} />;
export const UrgentView = (props: ViewProps) => <View role="alert" accessibilityLiveRegion={useReadOut()} {...props} />;
