import { useRef, type ReactNode } from 'react';
import { View, type GestureResponderEvent, type StyleProp, type ViewStyle } from 'react-native';

/** Two fingers that move this much apart go from one end to the other. */
const WHOLE_WAY = 250;

const spreadOf = ({ nativeEvent: { touches } }: GestureResponderEvent) =>
  touches.length < 2 ? 0 : Math.hypot(touches[0].pageX - touches[1].pageX, touches[0].pageY - touches[1].pageY);

type Properties = {
  /** Called with a number from 0 to 1 that grows while two fingers move apart. */
  onZoomProgress: (progress: number) => void;
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
};

export const PinchArea = ({ onZoomProgress, style, children }: Properties) => {
  const pinch = useRef({ progress: 0, spread: 0 });

  const move = (event: GestureResponderEvent) => {
    const last = pinch.current;
    const spread = spreadOf(event);
    const change = last.spread && spread ? (spread - last.spread) / WHOLE_WAY : 0;
    const progress = Math.min(Math.max(last.progress + change, 0), 1);
    pinch.current = { progress, spread };
    if (progress !== last.progress) onZoomProgress(progress);
  };
  return (
    <View style={style} onStartShouldSetResponder={() => true} onResponderMove={move} onResponderRelease={move}>
      {children}
    </View>
  );
};
