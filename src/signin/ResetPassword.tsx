/*
 * Takes a user name or an e-mail address, checks the input and sends one of the two to the server.
 * The step goes from open to asking and on to asked; only a missing answer leads back to open.
 * Once asked, the page closes by itself after a pause. The confirm button works only while the
 * step is open.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, StyleSheet, Text } from 'react-native';
import { MODAL_BACKGROUND, QM_LIGHT_GREEN } from '../core/colors';
import { flashMessage } from '../core/flashMessage';
import { NO_ANSWER } from '../net/request';
import { AuthApi } from '../session/sessionApi';
import { useSelect } from '../store/hooks';
import { useBackKey } from '../ui/backKey';
import { ConfirmCancelButtons } from '../ui/ConfirmCancelButtons';
import { Inputs } from '../ui/Inputs';
import { font } from '../ui/styles';
import { isEmailValid, validateUsername } from '../ui/validators';

/**
 * How long the last notice can be read before the page closes by itself.
 */
const RETURN_MS = 5000;

/** Asks the server for a mail with which the password can be set anew. */
export const ResetPassword = ({ onBack }: { onBack: () => void }) => {
  const { t } = useTranslation();
  const theme = useSelect((state) => state.theme);
  const [username, setUsername] = useState('');
  const [email, setEmail] = useState('');
  const [errors, setErrors] = useState<{ username?: string; email?: string }>({});
  const [step, setStep] = useState<'open' | 'asking' | 'asked'>('open');

  useBackKey(onBack);
  // The owner may pass a new `onBack` with each render. As an effect event it is called in its
  // latest form and does not start the timer anew.
  const leave = useEffectEvent(onBack);
  useEffect(() => {
    if (step !== 'asked') return;
    const timer = setTimeout(() => leave(), RETURN_MS);
    // Whoever leaves earlier takes the timer along, so `onBack` is not called a second time.
    return () => clearTimeout(timer);
  }, [step]);

  const ask = async () => {
    // One of the two fields is enough; only when both are empty does it end here, before any
    // check.
    if (!username && !email) return flashMessage(t('mobile:fillOutRequiredFields'));
    // No result means that the name is fine: the empty array leaves `key` undefined, and so no
    // error text is made.
    const [key, values] = validateUsername(username) ?? [];
    const found = {
      username: key && t(`validators:${key}`, { ...values }),
      email: isEmailValid.condition(email) ? undefined : isEmailValid.reason,
    };
    // Set even when nothing was found, which clears the messages of an earlier try.
    setErrors(found);
    // Either error stops the request, also one in the field that would not be sent.
    if (found.username || found.email) return;

    setStep('asking');
    try {
      await AuthApi.resetPasswordRequest(username || email);
    } catch (error) {
      // A refusal looks like success: it must not tell which accounts exist.
      if ((error as Error).message === NO_ANSWER) {
        flashMessage(t('common:err:sorrySomethingWrong'));
        return setStep('open');
      }
    }
    flashMessage(t('resetPassword:checkYourEmail'));
    // Reached after a success and after a refusal alike, so both show the same notice and close
    // the page after the same pause.
    setStep('asked');
  };

  // `as const` keeps 'none' a literal type; as a plain string it would not fit a property that
  // takes fixed words only.
  const shared = { autoCapitalize: 'none', onSubmitEditing: ask, style: styles.box } as const;
  return (
    <ScrollView keyboardShouldPersistTaps="handled" style={styles.screen} contentContainerStyle={styles.content}>
      <Text role="heading" style={styles.heading}>
        {t('resetPassword:enterUserNameOrEmail')}
      </Text>
      <Inputs.Base
        {...shared}
        label={t('common:labels:username')}
        autoComplete="username"
        value={username}
        onChange={setUsername}
        error={errors.username}
      />
      <Inputs.Base
        {...shared}
        label={t('common:labels:email')}
        autoComplete="email"
        keyboardType="email-address"
        value={email}
        onChange={setEmail}
        error={errors.email}
      />
      <ConfirmCancelButtons theme={theme} confirmBtnDisabled={step !== 'open'} handleAction={ask} handleRequestClose={onBack} />
    </ScrollView>
  );
};

const styles = StyleSheet.create({
  screen: { backgroundColor: MODAL_BACKGROUND },
  // Notices appear in the middle of the screen, so the form stands above it.
  content: { alignSelf: 'center', gap: 12, width: '100%', maxWidth: 480, paddingHorizontal: 24, paddingVertical: 20 },
  heading: { color: QM_LIGHT_GREEN, ...font.BOLD, fontSize: 20, textAlign: 'center' },
  box: { paddingHorizontal: 10, paddingVertical: 8, borderRadius: 10 },
});
