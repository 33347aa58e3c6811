/*
 * Opens a window in which a push-to-talk button is learnt, from the start of the detection to the
 * stored configuration. A hook runs the detection for as long as the window is mounted and turns
 * what the Bluetooth side reports into a state; the window derives its text, its colour and
 * whether the button can be added from that state. Confirming does not close the window by itself:
 * the detection then has to resolve, and its end calls `onDiscovery`. Closing by hand calls the
 * same callback, and the unmounting stops the detection.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { MODAL_BACKGROUND, PTT_BUTTON } from '../../core/colors';
import { addPttButton } from '../../data/pushToTalk/devices';
import { BluetoothManager, ButtonDiscoveryState } from '../../platform/bluetooth';
import { CrashReporter } from '../../platform/crash';
import { dispatch } from '../../store/access';
import { useSelect } from '../../store/hooks';
import { Buttons } from '../../ui/Buttons';
import { ClearOfTalk } from '../../ui/ClearOfTalk';
import { ModalWindow } from '../../ui/ModalWindow';
import { PushButton } from '../../ui/PushButton';
import { ScreenHeader } from '../../ui/ScreenHeader';
import { Spinner } from '../../ui/Spinner';
import { font, fontColor, textBaseSize } from '../../ui/styles';
import { useIsAcross } from '../../ui/useIsAcross';

const { Unknown, Ready, Down, Discovered } = ButtonDiscoveryState;

/**
 * Being a Record over the enum, this fails to compile when a state has no entry. `text` is the end
 * of a translation key: Down leads to `ptt:discovery:state:down`. Without a `color` the ring stays
 * unfilled.
 */
const LOOKS: Record<ButtonDiscoveryState, { text: string; color?: string }> = {
  [Unknown]: { text: 'unknown' },
  [Ready]: { text: 'ready' },
  [Down]: { text: 'down', color: PTT_BUTTON.BROADCASTING },
  [Discovered]: { text: 'detected', color: PTT_BUTTON.OPEN },
};

/** Learns a button, and keeps what it has learnt with the account. Only the one that still runs may stop or end anything. */
const useDiscovery = (address: string, onEnd: () => void) => {
  const [state, setState] = useState(Unknown);
  // Calls the latest `onEnd` without making it a dependency of the effect. Callers may pass a new
  // arrow function at each render, which as a dependency would break off the detection and start
  // it again every time.
  const end = useEffectEvent(onEnd);

  useEffect(() => {
    // Belongs to this one run of the effect. Once the cleanup has cleared it, late reports no
    // longer set the state, and a late failure can't stop the detection that a following run has
    // begun.
    let isCurrent = true;
    const learn = async () => {
      // The callback follows the progress; the promise gives the finished configuration.
      const config = await BluetoothManager.startDetectDeviceConfiguration(address, ({ payload }) => isCurrent && setState(payload.state));
      // Neither this line nor the next looks at `isCurrent`, so a configuration that still arrives
      // after the window has closed is kept as well.
      BluetoothManager.updateDeviceConfiguration(config.DEVICE_ADDRESS, config);
      dispatch(addPttButton(config));
    };
    const fail = (reason: unknown) => {
      // The cleanup has already stopped this detection, and another may be running by now.
      if (!isCurrent) return;
      // A rejection with something other than an Error ends the detection without a report.
      if (reason instanceof Error) CrashReporter.report(reason);
      BluetoothManager.stopDetectDeviceConfiguration();
    };
    // With `catch` before `then`, success and failure both come to `end`, so the window closes in
    // either case, unless the cleanup has run before.
    void learn()
      .catch(fail)
      .then(() => isCurrent && end());
    // Runs after a detection that ended by itself, too, so the stop is also called when there is
    // nothing left to learn.
    return () => {
      isCurrent = false;
      BluetoothManager.stopDetectDeviceConfiguration();
    };
  }, [address]);
  return state;
};

/** Has the person press a button, so that the app knows it from then on. */
export const Discovery = ({ address, onDiscovery }: { address: string; onDiscovery: () => void }) => {
  const { t } = useTranslation();
  const theme = useSelect((state) => state.theme);
  const isAcross = useIsAcross();
  const state = useDiscovery(address, onDiscovery);
  const { text, color } = LOOKS[state];
  const title = t('ptt:discovery:title');

  return (
    <ModalWindow visible onRequestClose={onDiscovery} backdrop={isAcross ? undefined : MODAL_BACKGROUND} accessibilityLabel={title}>
      <ClearOfTalk style={!isAcross && styles.window}>
        <View style={isAcross ? styles.page : [styles.box, { borderColor: theme.borderColor.LIGHT, backgroundColor: theme.modalColor }]}>
          <ScreenHeader label={title} {...(isAcross ? { onPressBack: onDiscovery } : { onClose: onDiscovery })} />
          <ScrollView contentContainerStyle={[styles.content, isAcross && styles.across]}>
            <View style={[styles.part, isAcross && styles.half]}>
              <Text style={styles.text}>{t('ptt:discovery:msg:config')}</Text>
              <Text style={styles.text}>{t('ptt:discovery:msg:info')}</Text>
              {state === Unknown ? (
                <Spinner color="#fff" style={styles.indicator} />
              ) : (
                <View style={[styles.indicator, styles.ring, { backgroundColor: color }]} />
              )}
            </View>
            <View style={[styles.part, isAcross && styles.half]}>
              <Text accessibilityLiveRegion="polite" style={[styles.text, styles.state]}>
                {t(`ptt:discovery:state:${text}`)}
              </Text>
              <PushButton
                theme={theme}
                text={t('ptt:discovery:action:add')}
                disabled={state !== Discovered}
                onPress={BluetoothManager.confirmDetectDeviceConfiguration}
                style={styles.wide}
              />
              <Buttons.Text title={t('ptt:discovery:action:copyLog')} onPress={BluetoothManager.copyDetectDeviceLog} />
            </View>
          </ScrollView>
        </View>
      </ClearOfTalk>
    </ModalWindow>
  );
};

/**
 * `ring` goes on top of `indicator`: a radius of 50 on 100 by 100 makes a circle. The spinner
 * takes up the same 100 by 100, so nothing moves when the first report replaces it.
 */
const styles = StyleSheet.create({
  window: { padding: 10 },
  page: { flex: 1 },
  box: { flexShrink: 1, borderWidth: 1 },
  content: { gap: 15, padding: 15 },
  across: { flexDirection: 'row' },
  half: { flex: 1 },
  part: { alignItems: 'center', gap: 15 },
  text: { color: fontColor.PRIMARY, ...font.REGULAR, fontSize: textBaseSize, textAlign: 'center' },
  indicator: { width: 100, height: 100 },
  ring: { borderWidth: 4, borderRadius: 50, borderColor: '#fff' },
  state: { alignSelf: 'stretch', padding: 12, borderWidth: 1, borderColor: fontColor.SECONDARY },
  wide: { alignSelf: 'stretch' },
});
