/*
 * Asks whether to log out and then ends the session through signOut. Where remembering is allowed
 * there are two ways out, one that remembers and one that forgets; otherwise confirming always
 * forgets. Either choice puts a busy notice in place of the question, and cancelling goes back.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { QM_LIGHT_GREEN } from '../core/colors';
import { goBack } from '../data/view/navigation';
import { useAuth } from '../session/AuthProvider';
import { useSelect } from '../store/hooks';
import { Buttons } from '../ui/Buttons';
import { ClearOfTalk } from '../ui/ClearOfTalk';
import { ConfirmCancelButtons } from '../ui/ConfirmCancelButtons';
import { LogoBlock, useIsLow } from '../ui/Logo';
import { Spinner } from '../ui/Spinner';
import { absMiddle, font } from '../ui/styles';

const LoggingOut = () => {
  const { t } = useTranslation();
  return (
    <View style={styles.busy}>
      <Text style={styles.busyText}>{t('mobile:loggingOut')}</Text>
      <Spinner color="#fff" />
    </View>
  );
};

/** Asks before the session ends. What follows takes the user to the log-in. */
export const Logout = () => {
  const { t } = useTranslation();
  const theme = useSelect((current) => current.theme);
  // Both the site and the default department have to allow it. Compared with true, a department
  // that is not listed, or a missing list, counts as a no.
  const canRemember = useSelect(({ passwordMemoryAllowed: { site, depts }, defaultDept }) => !!site && depts?.[defaultDept] === true);
  const { signOut } = useAuth();
  const [isLeaving, setLeaving] = useState(false);
  // On a small phone the way back would lie under the talk button.
  const isLow = useIsLow();

  const leave = (forget: boolean) => {
    // Nothing here sets this back: the buttons are gone with the next render, so a further tap
    // cannot start a second sign-out, and the notice stays until the screen itself is replaced.
    setLeaving(true);
    void signOut(forget);
  };
  if (isLeaving) return <LoggingOut />;
  return (
    <ClearOfTalk>
      <ScrollView contentContainerStyle={styles.screen}>
        {!isLow && <LogoBlock size={80} nameSize={26} />}
        <Text style={[styles.question, { color: theme.textColor.PRIMARY }]}>{t('mobile:wantToLogout')}</Text>
        {canRemember ? (
          <View>
            <Buttons.Default title={t('mobile:logoutAndRemember')} onPress={() => leave(false)} />
            <Buttons.Default title={t('mobile:logoutAndForget')} onPress={() => leave(true)} />
            <Buttons.Text title={t('mobile:cancelLogout')} onPress={goBack} />
          </View>
        ) : (
          <ConfirmCancelButtons theme={theme} handleAction={() => leave(true)} handleRequestClose={goBack} />
        )}
      </ScrollView>
    </ClearOfTalk>
  );
};

/**
 * With flexGrow the content fills at least the height of the scroll view and can be centred;
 * content that is taller scrolls.
 */
const styles = StyleSheet.create({
  screen: { flexGrow: 1, justifyContent: 'center', gap: 24, padding: 20 },
  question: { ...font.REGULAR, fontSize: 22, textAlign: 'center' },
  busy: { ...absMiddle, gap: 20 },
  busyText: { color: QM_LIGHT_GREEN, ...font.REGULAR, fontSize: 18 },
});
