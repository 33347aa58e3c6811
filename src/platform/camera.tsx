import { CameraView } from 'expo-camera';
import { hasPlatformFeatureAsync } from 'expo-device';
import { useEffect, useState } from 'react';
import { createDevices, within, type CameraDevice, type CameraPosition, type CameraProps } from './cameraTypes';

export type { CameraDevice, CameraFormat, CameraPosition, CameraProps } from './cameraTypes';

// The system does not tell how near a camera gets; most reach this.
const devices = createDevices(8);
const features = { back: 'android.hardware.camera', front: 'android.hardware.camera.front' };

/** The camera on that side of the device, nothing when there is none. Until that is known, there is one. */
export const useCameraDevice = (position: CameraPosition): CameraDevice | undefined => {
  const [missing, setMissing] = useState<CameraPosition>();
  useEffect(() => {
    hasPlatformFeatureAsync(features[position]).then(
      (there) => setMissing(there ? undefined : position),
      () => undefined,
    );
  }, [position]);
  return missing === position ? undefined : devices[position];
};

/** The live picture of a camera. */
export const Camera = ({ device, zoom, onCodesRead, style }: CameraProps) => {
  const [factor, setFactor] = useState(device.neutralZoom);
  useEffect(() => {
    const id = zoom?.addListener(({ value }) => setFactor(value));
    return () => {
      if (id) zoom?.removeListener(id);
    };
  }, [zoom]);
  return (
    <CameraView
      style={style}
      facing={device.position}
      zoom={(within(factor, device) - device.minZoom) / (device.maxZoom - device.minZoom)}
      barcodeScannerSettings={{ barcodeTypes: ['qr'] }}
      onBarcodeScanned={onCodesRead && (({ data }) => onCodesRead([{ value: data }]))}
    />
  );
};
