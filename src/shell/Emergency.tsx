import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Animated, Easing, Pressable, StyleSheet, Text } from 'react-native';
import { Message, type MessageRecord, type MessageRequest } from '../data/chat/message';
import { flashMessage } from '../core/flashMessage';
import { createNotification } from '../data/alerts/notifications';
import { dispatch, state } from '../store/access';
import { useSelect } from '../store/hooks';
import { i18n } from '../i18n';
import { ShellIcons } from '../icons/shell';
import { ChatApi } from '../data/chat/requests';
import { getXmppDate } from '../net/xmpp/time';
import { nativeDriver } from '../platform/animation';
import { cover, font } from '../ui/styles';
import { SvgUri } from '../ui/SvgUri';
import { held, useHold } from './useHold';

/** So long that nobody raises an emergency by accident. */
const HOLD_MS = 2000;

const sendAtOnce = async (message: MessageRequest) => {
  const { success, reason } = await ChatApi.sendMessage(message);
  if (!success) throw new Error(reason);
};

const sendEmergency = () => {
  const { me, myResource, activeGroups } = state();
  const message: Omit<MessageRecord, 'id'> = {
    body: `${Message.UNSAFE_EMERGENCY_ALERT_PREFIX} Emergency Alert`,
    delay: getXmppDate(),
    from: `${me}/${myResource}`,
    to: activeGroups[0],
    type: 'emergency',
  };
  dispatch(createNotification());
  // The queue keeps it until there is a connection. Where nothing can be kept, it has to go at once.
  ChatApi.send(message, true)
    .catch(() => sendAtOnce(message))
    .catch(() => flashMessage(i18n.t('common:msg:failedToSendMessage')));
  flashMessage(i18n.t('emergencyAlert:sending'));
};

const SIGN = 48;

/** The longest word has to fit between the signs, whatever the language and the phone. */
const fontSize = (text: string, width: number) => {
  const longest = Math.max(...text.split(' ').map((word) => word.length));
  return Math.max(12, Math.min(32, (width - 2 * SIGN - 56) / (0.72 * longest)));
};

/** Held down, it calls for help in the active workspace. */
export const Emergency = ({ onSent }: { onSent: () => unknown }) => {
  const { t } = useTranslation();
  const enabled = useSelect((current) => current.emergencyAlert.enabled);
  const [width, setWidth] = useState(0);
  const [progress] = useState(() => new Animated.Value(0));
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const isSent = useRef(false);

  const fill = (toValue: number, duration: number) =>
    Animated.timing(progress, { toValue, duration, easing: Easing.linear, useNativeDriver: nativeDriver }).start();
  const hold = useHold(
    () => {
      fill(1, HOLD_MS);
      isSent.current = false;
      timer.current = setTimeout(() => {
        sendEmergency();
        isSent.current = true;
      }, HOLD_MS);
    },
    () => {
      clearTimeout(timer.current);
      fill(0, 150);
      // Not before: the finger would lift from whatever lies below the panel, and press it.
      if (isSent.current) onSent();
    },
  );
  if (!enabled) return null;
  const text = t('controlCenter:button:emergency');
  const sign = <SvgUri width={SIGN} height={SIGN} svgXmlData={ShellIcons.emergencySign()} />;
  return (
    <Pressable
      role="button"
      pressRetentionOffset={60}
      onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
      style={[held, styles.button]}
      {...hold}
    >
      <Animated.View style={[cover, styles.progress, { transform: [{ scaleX: progress }] }]} />
      {sign}
      <Text maxFontSizeMultiplier={1} style={[styles.text, { fontSize: fontSize(text, width) }]}>
        {text}
      </Text>
      {sign}
    </Pressable>
  );
};

const styles = StyleSheet.create({
  button: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: 8,
    height: 90,
    margin: 15,
    paddingHorizontal: 8,
    borderWidth: 12,
    borderColor: '#8b0000',
    borderRadius: 15,
    backgroundColor: '#ff0000',
    overflow: 'hidden',
  },
  progress: { backgroundColor: '#8b0000' },
  text: { flexShrink: 1, color: '#fff', fontFamily: font.BOLD, textAlign: 'center' },
});
