/*
 * Turns a pinch into a zoom factor between the device's limits, hands it to the shared animated
 * value and shows it as a number over the children.
 */
import { useState, type ReactNode } from 'react';
import { Animated, StyleSheet, Text, View } from 'react-native';
import type { CameraDevice } from '../platform/camera';
import { PinchArea } from '../ui/PinchArea';
import { font, textBaseSize } from '../ui/styles';

type Properties = { device: CameraDevice; zoom: Animated.Value; children: ReactNode };

/** Two fingers anywhere between the bars zoom the picture. Only the factor is drawn anew. Give it the device as its key. */
export const CameraZoom = ({ device, zoom, children }: Properties) => {
  const { minZoom, maxZoom, neutralZoom } = device;
  // Read from the device once per mount; with a neutral zoom above 0 the text begins at 1.0.
  const [factor, setFactor] = useState(neutralZoom);
  const change = (progress: number) => {
    // With limits 1 and 10, a progress of 0.5 gives 6, and from 0.9 on the result stays at 10.
    const next = Math.min(progress * maxZoom + minZoom, maxZoom);
    zoom.setValue(next);
    setFactor(next);
  };
  return (
    <PinchArea onZoomProgress={change} style={styles.area}>
      <View style={styles.factor}>
        <Text style={styles.text}>{(neutralZoom > 0 ? factor / neutralZoom : factor).toFixed(1)}</Text>
      </View>
      {children}
    </PinchArea>
  );
};

const styles = StyleSheet.create({
  area: { flex: 1, alignItems: 'center', paddingTop: 12 },
  factor: { paddingHorizontal: 12, paddingVertical: 6, borderRadius: 16, backgroundColor: 'rgba(0,0,0,0.5)' },
  text: { color: '#fff', ...font.BOLD, fontSize: textBaseSize },
});
