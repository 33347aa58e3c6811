/*
 * Draws the request for a sign of life in one of two forms: a yellow box within the page, or a red
 * layer over the screen once vigilanceState is 'no-response'. Both hold the same text and button,
 * and the button runs checkIn. A press does not take the alert away; that is left to whoever
 * renders it.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, useWindowDimensions, View, type ViewStyle } from 'react-native';
import { isBelowAnother } from '../data/alerts/urgency';
import { AppServices, ServiceRegistry } from '../data/services';
import { useSelect } from '../store/hooks';
import { IconButton } from '../ui/IconButton';
import { Layer } from '../ui/Layer';
import { useHasWindow } from '../ui/ModalWindow';
import { btnBase, font, STATUS_BAR_HEIGHT } from '../ui/styles';
import { useTalkAside } from '../ui/talkButton';
import { UrgentText } from '../ui/Urgent';
import { ROOM_BELOW } from './FloatButton';

/** Asks a lone worker for a sign of life. It goes when the server has taken note of one. */
export const LoneWorkerAlert = ({ vigilanceState }: { vigilanceState: string }) => {
  const { t } = useTranslation();
  const { height } = useWindowDimensions();
  const covered = useSelect(isBelowAnother('overdueSign'));
  const hidesStrip = useSelect((state) => state.hideStatusBar);
  // The layer starts below the status strip only where there is one: neither inside a modal window
  // nor while the state hides it.
  const hasStrip = !useHasWindow() && !hidesStrip;
  const [waits, setWaits] = useState(false);
  const checkIn = async () => {
    // At once: without a connection the answer does not get through, and the state stays.
    ServiceRegistry.Notification.endSignOfLife();
    // A second press while an answer is on its way still ends the signal above, but sends nothing
    // more.
    if (waits) return;
    setWaits(true);
    await AppServices.LoneWorker.checkIn();
    setWaits(false);
  };
  const isOverdue = vigilanceState === 'no-response';
  // Called in both forms with a flag, since a hook must not stand behind a condition.
  useTalkAside(isOverdue);
  const color = isOverdue ? '#fff' : '#000';
  const text = t(isOverdue ? 'mobile:loneWorkerRespOverdue' : 'mobile:loneWorkerRespRequired');
  const content = (
    <>
      <UrgentText style={[styles.text, { color }]}>{text}</UrgentText>
      {waits && <Text style={[styles.text, { color }]}>{t('mobile:loneWorkerNotSent')}</Text>}
      <IconButton
        iconName="check"
        iconColor={color}
        iconSize={32}
        btnStyle={[styles.button, { borderColor: color }]}
        onPress={checkIn}
        accessibilityLabel={t('common:actions:confirm')}
      />
    </>
  );
  // It covers the screen, so nothing behind it may be pressed unseen.
  return isOverdue ? (
    <Layer
      style={[styles.box, styles.overdue, hasStrip && styles.belowStrip, height < ROOM_BELOW && styles.high]}
      accessibilityLabel={text}
      covered={covered}
    >
      {content}
    </Layer>
  ) : (
    <View style={styles.box}>{content}</View>
  );
};

const box = { zIndex: 999, padding: 15, backgroundColor: '#ffff00' } satisfies ViewStyle;

/**
 * In the layer's style array the later entry wins: overdue replaces the yellow of box, and in a
 * window lower than ROOM_BELOW high moves the content from the middle to the top.
 */
const styles = StyleSheet.create({
  box,
  belowStrip: { top: STATUS_BAR_HEIGHT },
  overdue: { justifyContent: 'center', backgroundColor: '#ff0000' },
  high: { justifyContent: 'flex-start' },
  text: { marginBottom: 10, ...font.BOLD, fontSize: 20, textAlign: 'center' },
  button: { ...btnBase, flex: 0, alignSelf: 'center', width: 200, paddingVertical: 12, borderWidth: 2 },
});
