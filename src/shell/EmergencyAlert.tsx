import { useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { Trans } from 'react-i18next/TransWithoutContext';
import { Keyboard, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { bareJid, nameOrJid } from '../core/jid';
import { respond } from '../data/alerts/respond';
import { stripsNow } from '../data/alerts/urgency';
import { setByJid } from '../data/sets/selectors';
import { CommonIcons } from '../icons/common';
import type { State } from '../store/access';
import { useSelect } from '../store/hooks';
import { Layer } from '../ui/Layer';
import { SvgUri } from '../ui/SvgUri';
import { Touch } from '../ui/Touch';
import { centeredRow, font } from '../ui/styles';
import { useTalkAside, useTalkSide } from '../ui/talkButton';
import { UrgentView } from '../ui/Urgent';
import { ROOM_BELOW } from './FloatButton';

const targetOf = ({ emergencyAlert: { alert, events } }: State) => (alert ? events[alert]?.target : undefined) ?? '';

const senderName = (state: State) => {
  const target = targetOf(state);
  return nameOrJid(setByJid(state, bareJid(target)), target);
};

/** A colleague's call for help, over every screen until I respond. */
export const EmergencyAlert = () => {
  const { t } = useTranslation();
  const set = useSelect(({ emergencyAlert }) => emergencyAlert.alert);
  const target = useSelect(targetOf);
  const name = useSelect(senderName);
  const { width, height } = useWindowDimensions();
  const isLandscape = width > height;
  // With the question for a sign of life.
  const sharesRoom = useSelect((state) => stripsNow(state).length > 0);
  const side = useTalkSide();
  useTalkAside();
  // In a low window an open keyboard would leave no room for the alert.
  useEffect(() => Keyboard.dismiss(), []);

  return (
    // A second call takes the place of the first. The finger that was on its way to that one must not answer this one.
    <Layer
      key={`${set} ${target}`}
      style={[styles.layer, (height < ROOM_BELOW || sharesRoom) && styles.high, sharesRoom && !!side && { paddingEnd: side }]}
      accessibilityLabel={t('emergencyAlert:title')}
    >
      <View style={[styles.box, isLandscape && styles.wide]}>
        <UrgentView style={styles.texts}>
          <View style={styles.title}>
            <SvgUri width={28} height={28} svgXmlData={CommonIcons.alert('#fff')} />
            <Text role="heading" style={styles.strong}>
              {t('emergencyAlert:title')}
            </Text>
          </View>
          <View>
            <Trans
              i18nKey="emergencyAlert:body"
              values={{ name }}
              components={[<Text key="by" style={styles.text} />, <Text key="name" numberOfLines={2} style={styles.strong} />]}
            />
          </View>
        </UrgentView>
        <Touch onPress={() => set && respond(set, target)} style={[styles.button, isLandscape && styles.beside]}>
          <Text style={styles.respond}>{t('emergencyAlert:respond')}</Text>
        </Touch>
      </View>
    </Layer>
  );
};

const strong = { ...font.BOLD, fontSize: 20 };

const styles = StyleSheet.create({
  layer: { zIndex: 999, justifyContent: 'center', padding: 15, backgroundColor: '#000000D9' },
  high: { justifyContent: 'flex-start' },
  box: { gap: 15, padding: 15, borderWidth: 3, borderColor: '#fff', backgroundColor: '#ff0000' },
  wide: { flexDirection: 'row' },
  texts: { flexShrink: 1, flexGrow: 1, gap: 12 },
  title: { ...centeredRow, gap: 10 },
  strong: { ...strong, color: '#fff' },
  // White on this red has little contrast: weight and size make up for it.
  text: { color: '#fff', ...font.BOLD, fontSize: 19, lineHeight: 28 },
  button: { alignItems: 'center', justifyContent: 'center', minHeight: 72, backgroundColor: '#fff' },
  beside: { width: '45%' },
  respond: { ...strong, color: '#ff0000' },
});
