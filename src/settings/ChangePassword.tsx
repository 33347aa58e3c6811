/*
 * Takes the current password and the new one twice, checks them on the device and then asks for
 * the change. Confirming first runs the rules, and only entries without a problem reach the
 * sending step. Problems found here and errors from the reply share one line of text under the
 * fields. Success shows a message and closes the window.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, StyleSheet, Text } from 'react-native';
import { flashMessage } from '../core/flashMessage';
import { sameLogin } from '../core/loginNumber';
import { useAuth } from '../session/AuthProvider';
import { useSelect } from '../store/hooks';
import { ClearOfTalk } from '../ui/ClearOfTalk';
import { ConfirmCancelButtons } from '../ui/ConfirmCancelButtons';
import { Base } from '../ui/Inputs';
import { ModalWindow } from '../ui/ModalWindow';
import { ScreenHeader } from '../ui/ScreenHeader';
import { colors, font, textBaseSize } from '../ui/styles';
import { createPasswordChange } from './passwordChange';
import { FIELDS, problemOf, type Entries } from './passwordRules';

export const ChangePassword = ({ visible, onRequestClose }: { visible: boolean; onRequestClose: () => void }) => {
  const { t } = useTranslation();
  const theme = useSelect((state) => state.theme);
  const me = useSelect((state) => state.me);
  const username = useSelect(({ users }) => users[me]?.username);
  const { updatePassword } = useAuth();
  // The initialiser runs once, so every attempt in this window goes through the same function,
  // even after a render that brings another updatePassword.
  const [changePassword] = useState(() => createPasswordChange(updatePassword));
  const [entries, setEntries] = useState<Entries>({ currentPass: '', newPass: '', reNewPass: '' });
  const [error, setError] = useState<string>();
  const [isSending, setIsSending] = useState(false);

  // Drops the error as well, so that the window does not open again with the message of an earlier
  // attempt.
  const close = () => {
    setError(undefined);
    onRequestClose();
  };
  const send = async ({ currentPass, newPass }: Entries) => {
    // Taken before the request, so that the check after it can tell whether the login is still the
    // one that asked.
    const current = sameLogin();
    const reply = await changePassword({ jid: me, current: currentPass, next: newPass });
    // After a change of login the reply belongs to someone who has left, so it may neither show a
    // message nor close anything.
    if (!current()) return;
    // No reply at all gets the general message, since there is no reason from the server to show.
    if (!reply) return setError(t('common:err:sorrySomethingWrong'));
    if (!reply.success) return reply.error && setError(reply.error);
    flashMessage(t('userProfile:passwordChanged'));
    close();
  };
  const confirm = () => {
    // Holds the translation key of the problem found, or nothing if the entries may be sent.
    const problem = problemOf(entries, username);
    // Runs also when there is no problem, which removes the previous message before a new attempt.
    setError(problem && t(problem));
    if (problem) return;
    // A second one would be refused, since the first has changed the password.
    setIsSending(true);
    // The button is released however the request ends, so a failed attempt can be repeated with
    // the entries still in place.
    void send(entries).finally(() => setIsSending(false));
  };

  const title = t('common:actions:changePass');
  return (
    <ModalWindow visible={visible} onRequestClose={close} accessibilityLabel={title}>
      <ClearOfTalk>
        <ScreenHeader label={title} />
        <ScrollView keyboardShouldPersistTaps="handled" style={styles.page} contentContainerStyle={styles.fields}>
          {FIELDS.map((field) => (
            <Base
              key={field}
              label={t(`changePassword:${field}`)}
              value={entries[field]}
              secureTextEntry
              autoCapitalize="none"
              autoComplete={field === 'currentPass' ? 'current-password' : 'new-password'}
              onChange={(text) => setEntries((before) => ({ ...before, [field]: text }))}
            />
          ))}
          <Text accessibilityLiveRegion="polite" style={styles.error}>
            {error}
          </Text>
          <ConfirmCancelButtons theme={theme} confirmBtnDisabled={isSending} handleAction={confirm} handleRequestClose={close} />
        </ScrollView>
      </ClearOfTalk>
    </ModalWindow>
  );
};

/**
 * The error keeps its minimum height while it is empty, so a one-line message does not push the
 * buttons down.
 */
const styles = StyleSheet.create({
  page: { flex: 1 },
  fields: { gap: 10, padding: 10 },
  error: { minHeight: 24, color: colors.warningText, ...font.BOLD, fontSize: textBaseSize },
});
