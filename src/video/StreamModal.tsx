/*
 * Shows the stream of the first active group in a window, or a line of text when the configuration
 * is not of the signaling type. While it is visible it sees to the permissions for camera and
 * microphone, and it asks to be closed when the user works alone. The answers about permissions
 * live in a ref, outside of what is rendered, and last as long as the component is mounted.
 */
import { useEffect, useEffectEvent, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { QM_LIGHT_GREEN } from '../core/colors';
import { getDisplayName } from '../core/jid';
import type { Theme } from '../core/themes';
import { activeWorkspace } from '../data/sets/workspaceSelectors';
import { CommonIcons } from '../icons/common';
import { TabIcons } from '../icons/tabs';
import { checkPermission, Permissions, requestPermission } from '../platform/permissions';
import { useSelect } from '../store/hooks';
import { ModalWindow } from '../ui/ModalWindow';
import { PushButton } from '../ui/PushButton';
import { absMiddle, centeredRow, font, fontColor, textBaseSize } from '../ui/styles';
import { SvgUri } from '../ui/SvgUri';
import { TamsioVision } from './TamsioVision';

const NEEDED = [Permissions.CAMERA, Permissions.RECORD_AUDIO];

/** Asks one after the other, and again at the next occasion for what has been refused. */
const createQuestions = () => {
  // Kept between calls by the closure, so a permission once known as granted is neither checked
  // nor requested again.
  const known: Record<string, string> = {};
  let isAsking = false;
  return async () => {
    // Renders can follow each other while a question is still open; a second call then returns at
    // once and does not put it twice.
    if (isAsking) return;
    isAsking = true;
    for (const name of NEEDED) {
      // Checked the first time only. What is not granted is requested on each later call: after
      // 'granted' for the camera and a refusal for the microphone, the next one asks for the
      // microphone alone.
      known[name] ??= await checkPermission(name);
      if (known[name] !== 'granted') known[name] = await requestPermission(name);
    }
    isAsking = false;
  };
};

type Properties = { visible: boolean; theme: Theme; onRequestClose: () => void };

/** The window of the live stream of the set that the user works in. */
export const StreamModal = ({ visible, theme, onRequestClose }: Properties) => {
  const { t } = useTranslation();
  const channel = useSelect(({ activeGroups }) => activeGroups[0]);
  const name = useSelect((state) => getDisplayName(activeWorkspace(state) ?? {}));
  // Undefined while there is no configuration, which leads to the text below instead of the
  // stream.
  const type = useSelect(({ videoStream }) => videoStream.configuration?.type);
  // Whoever is taken out of the set works alone again, and streams to nobody.
  const isAlone = useSelect(({ me }) => channel === me);
  const ask = useRef<ReturnType<typeof createQuestions>>(null);

  // What has been learned is no state: each answer would be a reason to ask again.
  useEffect(() => {
    // There is no dependency list, so this runs after each render, and any render of the visible
    // window is an occasion to ask again. The questions are made once, or what is known would be
    // lost.
    ask.current ??= createQuestions();
    if (visible) void ask.current();
  });

  // Calls the newest `onRequestClose` without being a dependency, so a new function from the
  // parent does not run the effect again.
  const leave = useEffectEvent(onRequestClose);
  useEffect(() => {
    // Holds for a window opened while alone as for one that is open when the set is lost.
    if (visible && isAlone) leave();
  }, [visible, isAlone]);

  // The channel is the key of the stream, so a change of group mounts it anew and carries no state
  // over from the former one.
  return (
    <ModalWindow visible={visible} onRequestClose={onRequestClose} accessibilityLabel={`${t('mobile:quickSettings:stream')}: ${name}`}>
      <View style={styles.header}>
        <View style={styles.title}>
          <SvgUri width={32} height={32} svgXmlData={TabIcons.stream(QM_LIGHT_GREEN)} />
          <Text role="heading" numberOfLines={1} style={styles.name}>
            {name}
          </Text>
        </View>
        <PushButton
          recessed
          theme={theme}
          svgFunction={CommonIcons.cancelIcon}
          accessibilityLabel={t('common:actions:close')}
          onPress={onRequestClose}
          style={styles.close}
        />
      </View>
      {type === 'signaling' ? (
        <TamsioVision key={channel} channel={channel} />
      ) : (
        <View style={absMiddle}>
          <Text style={styles.unconfigured}>Unconfigured Video Streaming.</Text>
        </View>
      )}
    </ModalWindow>
  );
};

const styles = StyleSheet.create({
  header: { flexDirection: 'row' },
  title: {
    ...centeredRow,
    flex: 1,
    gap: 10,
    minHeight: 50,
    paddingHorizontal: 10,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: '#ccc',
  },
  name: { flexShrink: 1, color: QM_LIGHT_GREEN, ...font.BOLD, fontSize: 18 },
  close: { width: 50 },
  unconfigured: { color: fontColor.PRIMARY, ...font.REGULAR, fontSize: textBaseSize },
});
