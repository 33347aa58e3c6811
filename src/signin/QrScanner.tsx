/*
 * Shows the back camera over the whole screen and hands on the first code of what the camera
 * reports. The permission hook asks as soon as the page mounts, and its status decides, together
 * with the camera device, what is drawn: the picture with its frame and zoom label, a spinner, or
 * an explanation. A pinch sets the zoom twice, as an animated value for the camera and as plain
 * state for the label.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Animated, StyleSheet, Text, View } from 'react-native';
import { MODAL_BACKGROUND, QM_DARK_GREEN, QM_GRAYSCALE_1, QM_GREEN, QM_LIGHT_GREEN, QM_ORANGE } from '../core/colors';
import { askPermissions } from '../platform/askPermissions';
import { Camera, useCameraDevice } from '../platform/camera';
import { Permissions, type PermissionStatus } from '../platform/permissions';
import { useSelect } from '../store/hooks';
import { Spinner } from '../ui/Spinner';
import { Touch } from '../ui/Touch';
import { PageHeader } from '../ui/PageHeader';
import { offerSettings } from '../ui/offerSettings';
import { absMiddle, cover, font, textBaseSize } from '../ui/styles';
import { PinchArea } from '../ui/PinchArea';

/**
 * Side of the square frame in the middle. The camera is not told of it, so it only helps with
 * aiming.
 */
const AIM = 260;

/** Nothing until the first answer is there. */
const useCameraPermission = () => {
  const { t } = useTranslation();
  // Only a counter: each rise makes the effect run again, so the question can be put once more
  // even when the status has stayed the same.
  const [requests, setRequests] = useState(0);
  const [status, setStatus] = useState<PermissionStatus>();

  // As an effect event it reads the current `t` without being a dependency. Otherwise a new `t`
  // would ask for the permission again.
  const explain = useEffectEvent(() => offerSettings(t('common:msg:noAccessCamera'), t('common:labels:camera'), t));
  useEffect(() => {
    // Belongs to one run of the effect. An answer that comes after unmounting, or after a newer
    // request, neither sets the status nor opens the alert.
    let open = true;
    void askPermissions([Permissions.CAMERA]).then(({ [Permissions.CAMERA]: answer }) => {
      if (!open) return;
      setStatus(answer);
      if (answer !== 'granted') explain();
    });
    return () => {
      open = false;
    };
  }, [requests]);
  // Counts on from the value of this render, so two presses before the next render ask only once.
  return { status, request: () => setRequests(requests + 1) };
};

type Code = { value: string };
type Properties = {
  title: string;
  /** Called again and again while a code is in sight. */
  onBarCodeRead: (code: Code) => void;
  onBack: () => void;
};

/** Reads QR codes with the back camera, over the whole screen. What they mean is up to its owner. */
export const QrScanner = ({ title, onBarCodeRead, onBack }: Properties) => {
  const { t } = useTranslation();
  const theme = useSelect((state) => state.theme);
  const { status, request } = useCameraPermission();
  const device = useCameraDevice('back');
  // Seeds the animated value and the label on the first render; without a camera both begin at 1.
  const start = device?.neutralZoom ?? 1;
  // The picture follows this by itself; only the label is drawn anew.
  const [zoom] = useState(() => new Animated.Value(start));
  const [factor, setFactor] = useState(start);
  const isScanning = !!device && status === 'granted';

  const changeZoom = (progress: number) => {
    if (!device) return;
    // The share of the pinch is scaled by the maximum, raised by the minimum and cut at the
    // maximum. With a range of 1 to 8, a progress of 0.5 gives 5, while 1 would give 9 and is held
    // at 8.
    const next = Math.min(progress * device.maxZoom + device.minZoom, device.maxZoom);
    zoom.setValue(next);
    setFactor(next);
  };

  return (
    <View style={styles.screen}>
      {isScanning && <Camera device={device} zoom={zoom} onCodesRead={([code]) => onBarCodeRead(code)} style={cover} />}
      <PageHeader title={title} theme={theme} onBack={onBack} style={styles.band} />
      {isScanning ? (
        <>
          <PinchArea onZoomProgress={changeZoom} style={absMiddle}>
            <View style={styles.aim} />
          </PinchArea>
          <Text style={[styles.band, styles.zoom]}>{factor.toFixed(1)} X</Text>
        </>
      ) : (
        <View style={absMiddle}>
          {!status && <Spinner color="#fff" />}
          {status && !device && <Text style={styles.text}>{t('common:msg:cameraNotFound')}</Text>}
          {status && device && (
            <View style={styles.card}>
              <Text style={[styles.text, styles.problem]}>{t('common:msg:noAccessCamera')}</Text>
              <Touch onPress={request} style={styles.request}>
                <Text style={[styles.text, styles.requestText]}>{t('common:actions:requestAccess')}</Text>
              </Touch>
            </View>
          )}
        </View>
      )}
    </View>
  );
};

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: MODAL_BACKGROUND },
  band: { backgroundColor: 'rgba(0, 0, 0, 0.75)' },
  aim: { width: AIM, height: AIM, borderWidth: 2, borderColor: QM_DARK_GREEN },
  zoom: { padding: 15, color: QM_LIGHT_GREEN, ...font.REGULAR, fontSize: textBaseSize, textAlign: 'center' },
  card: { gap: 24, margin: 24, padding: 24, borderRadius: 20, backgroundColor: QM_GRAYSCALE_1 },
  text: { color: '#fff', ...font.REGULAR, fontSize: 18, lineHeight: 25, textAlign: 'center' },
  problem: { color: QM_ORANGE },
  request: { padding: 12, borderWidth: 1, borderRadius: 14, borderColor: QM_GREEN },
  requestText: { color: QM_GREEN },
});
