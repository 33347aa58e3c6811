/*
 * Draws two cards that share one frame: one says that the screen is being shared, the other that
 * nobody broadcasts. The second also offers to start with the camera or the screen. It keeps no
 * state: a press goes to `call`, and `opening` from the call's state tells which button waits.
 */
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { ToggleCamera, TogglePresent } from '../icons/calls';
import { font, fontColor, textBaseSize } from '../ui/styles';
import type { Call, CallState } from './call';
import { OptionsButton } from './OptionsButton';

/**
 * The children come below the text and may be left out, as the card for screen sharing does.
 */
const Notice = ({ title, text, children }: { title: string; text: string; children?: ReactNode }) => (
  <View style={styles.notice}>
    <Text role="heading" style={styles.title}>
      {title}
    </Text>
    <Text style={styles.text}>{text}</Text>
    {children}
  </View>
);

export const ScreenSharing = () => {
  const { t } = useTranslation();
  return <Notice title={t('stream:screenSharing')} text={t('stream:screenSharingDescription')} />;
};

export const NoBroadcaster = ({ call, opening }: { call: Call } & Pick<CallState, 'opening'>) => {
  const { t } = useTranslation();
  // The same buttons stand at the bottom.
  const title = t('stream:noBroadcaster');
  // At most one button is busy, since `opening` names a single source; when it is null neither is.
  // The title is added to both labels so that a screen reader tells these buttons from the ones at
  // the bottom.
  return (
    <Notice title={title} text={t('stream:noBroadcasterStartNow')}>
      <View style={styles.buttons}>
        <OptionsButton
          active
          icon={ToggleCamera(true)}
          busy={opening?.source === 'camera'}
          accessibilityLabel={`${t('stream:broadcast')}, ${title}`}
          onPress={call.toggleCamera}
        />
        <OptionsButton
          active
          icon={TogglePresent(true)}
          busy={opening?.source === 'screen'}
          accessibilityLabel={`${t('stream:present')}, ${title}`}
          onPress={call.togglePresent}
        />
      </View>
    </Notice>
  );
};

const styles = StyleSheet.create({
  notice: {
    alignSelf: 'center',
    alignItems: 'center',
    gap: 12,
    maxWidth: 320,
    padding: 16,
    borderRadius: 14,
    backgroundColor: 'rgba(20,20,20,0.9)',
  },
  title: { color: fontColor.PRIMARY, ...font.BOLD, fontSize: 18, textDecorationLine: 'underline' },
  text: { color: fontColor.PRIMARY, ...font.REGULAR, fontSize: textBaseSize, textAlign: 'center' },
  buttons: { flexDirection: 'row', gap: 30 },
});
