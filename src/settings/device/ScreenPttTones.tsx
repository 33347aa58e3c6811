/*
 * Shows a sound switch and a vibration switch for each of three push-to-talk events. Both switches
 * of an event are bits of one number in the notification settings: the screen reads them from the
 * store, and a press hands the changed number to `changeCategory`. Nothing is held here, so a
 * switch moves when the store does.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { Flag } from '../../data/alerts/notificationConfig';
import { state } from '../../store/access';
import { useSelect } from '../../store/hooks';
import { HorizontalRule } from '../../ui/HorizontalRule';
import { SettingToggle } from '../../ui/SettingToggle';
import { font, fontColor, textBaseSize } from '../../ui/styles';
import { changeCategory } from '../changeNotifications';
import { Explanation } from '../Explanation';
import { Page } from '../Page';

/**
 * The names serve both as keys of the notification categories and as parts of translation keys:
 * `txStart` leads to `settings:notificationsSettings:ptt:txStart` and, for the description, the
 * same with `Desc` at the end. Renaming one means changing it in those places, too.
 */
const EVENTS = ['txStart', 'rxStart', 'rxEnd'] as const;
const SIGNALS = [
  { flag: Flag.Sound, label: 'mobile:sound' },
  { flag: Flag.Vibration, label: 'mobile:vibrate' },
];

/** What sounds and vibrates as somebody begins or ends to talk. */
export const ScreenPttTones = ({ onPressBack }: { onPressBack: () => void }) => {
  const { t } = useTranslation();
  const categories = useSelect(({ notificationConfig }) => notificationConfig.categories);
  // XOR turns one bit over and leaves the others alone. Were the flags 1 and 2, a category at 3
  // would go to 3 ^ 1 = 2, and with the next press back to 3. The number is read from the store at
  // the time of the press, as the rendered one may be older.
  const toggle = (event: (typeof EVENTS)[number], flag: number) =>
    changeCategory(event, state().notificationConfig.categories[event] ^ flag);
  return (
    <Page label={t('settings:menu:pttTones')} onPressBack={onPressBack}>
      <Explanation text={t('settings:notificationsSettings:generalDescription')} />
      {EVENTS.map((event) => {
        // Names the group as well as the heading: the switches are labelled alike under every
        // event, and a screen reader needs the group to tell them apart.
        const title = t(`settings:notificationsSettings:ptt:${event}`);
        return (
          <View key={event} role="group" aria-label={title}>
            <View style={styles.head}>
              <Text role="heading" style={styles.title}>
                {title}
              </Text>
              <Text style={styles.description}>{t(`settings:notificationsSettings:ptt:${event}Desc`)}</Text>
            </View>
            {SIGNALS.map(({ flag, label }) => (
              <SettingToggle
                key={flag}
                label={t(label)}
                isEnabled={!!(categories[event] & flag)}
                toggleSwitch={() => toggle(event, flag)}
              />
            ))}
            <HorizontalRule />
          </View>
        );
      })}
    </Page>
  );
};

const styles = StyleSheet.create({
  head: { gap: 4, paddingTop: 15, paddingHorizontal: 15 },
  title: { color: fontColor.PRIMARY, ...font.BOLD, fontSize: 18 },
  description: { color: fontColor.SECONDARY, ...font.REGULAR, fontSize: textBaseSize },
});
