/*
 * Shows the log-in page: name and password, provider buttons, and the notices about failures and
 * upgrades. The result of a log-in arrives through `authenticationState`, not from `signIn`.
 * `LoginForm` sorts it: a wrong password is left to the password box, any other `LoginException`
 * goes to `LoginError`, and a locked account opens a dialog besides. `Credentials` reads its boxes
 * through refs and steers its button from submit to spinner, then to failure or straight back to
 * the default.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Keyboard, StyleSheet, View } from 'react-native';
import { useCurrentServer } from '../data/account/currentServer';
import { UpgradePolicyState } from '../data/account/upgradePolicy';
import { setRoute } from '../data/view/navigation';
import { ROUTES } from '../data/view/route';
import { cogIcon, qrCodeIcon } from '../icons/firstPage';
import { bundleId } from '../platform/device';
import { useAuth } from '../session/AuthProvider';
import { LoginException } from '../session/loginErrors';
import { dispatch } from '../store/access';
import { useSelect } from '../store/hooks';
import { Buttons } from '../ui/Buttons';
import { IconButton } from '../ui/IconButton';
import { LegacyTextBox, type TextBoxHandle } from '../ui/LegacyTextBox';
import type { PushButtonHandle } from '../ui/PushButton';
import { UpgradeNotification, UpgradePolicyAlert } from '../ui/UpgradePolicy';
import { centeredRow } from '../ui/styles';
import { AttemptsExceededModal } from './AttemptsExceededModal';
import { LoginError } from './LoginError';
import { MainButton, SPINNER_DELAY_MS } from './MainButton';
import { NewServer } from './NewServer';
import { OIDCProviderButtons } from './OIDCProviderButtons';
import { Page } from './Page';
import { usePreLoginCheck } from './usePreLoginCheck';

/**
 * How long the button shows a failure before it returns to its default look.
 */
const FAILURE_MS = 1250;

const { BAD_CLIENT_ID, DEPRECATED, OVERADVANCED } = UpgradePolicyState;
/**
 * In these states the boxes, the provider buttons and the password reset disappear. The QR scanner
 * and the settings stay within reach.
 */
const BLOCKING = new Set<number>([BAD_CLIENT_ID, DEPRECATED, OVERADVANCED]);

/**
 * Builds a type guard for the given codes. Credentials, a missing outcome and errors of other
 * classes all yield false, so callers need no check of their own before they read `message`.
 */
const hasCode =
  (...codes: string[]) =>
  (outcome: unknown): outcome is LoginException =>
    outcome instanceof LoginException && codes.includes(outcome.code);
const isWrongPassword = hasCode('INCORRECT_CREDENTIALS');
const isLocked = hasCode('ACCOUNT_LOCKED', 'TOO_MANY_ATTEMPTS');

type Properties = { onResetPassword: () => void; onQrScan: () => void };

export const LoginForm = ({ onResetPassword, onQrScan }: Properties) => {
  const { t } = useTranslation();
  const theme = useSelect((state) => state.theme);
  const isBlocked = useSelect(({ upgradePolicy }) => BLOCKING.has(upgradePolicy.state));
  // A setting that is absent counts as no, so the reset is not offered until it is known to be
  // allowed.
  const mayReset = useSelect(({ settings }) => settings.allowResetPassword === true);
  const address = useCurrentServer()?.address;
  const { authenticationState: outcome } = useAuth();
  // Errors that are no `LoginException` are left out here, though they still make the button in
  // `Credentials` show a failure.
  const failure = outcome instanceof LoginException && !isWrongPassword(outcome) ? outcome : undefined;
  // Remembers which outcome was dismissed instead of a mere flag. When another attempt brings a
  // new outcome object, the comparison fails and the dialog opens again without a reset.
  const [closedNotice, setClosedNotice] = useState<unknown>();
  usePreLoginCheck();

  const openSettings = () => {
    Keyboard.dismiss();
    dispatch(setRoute(ROUTES.loginSettings));
  };

  return (
    <Page news={failure}>
      {!isBlocked && <Credentials />}
      {!isBlocked && <OIDCProviderButtons clientId={`${bundleId}|${address ?? ''}`} />}
      <LoginError error={failure} />
      <UpgradeNotification />
      <UpgradePolicyAlert />
      <AttemptsExceededModal
        visible={isLocked(outcome) && outcome !== closedNotice}
        reason={isLocked(outcome) ? outcome.message : ''}
        onClose={() => setClosedNotice(outcome)}
      />
      <View style={styles.footer}>
        <IconButton
          svgFunction={qrCodeIcon(theme.controlIconColor)}
          svgWidth={30}
          svgHeight={30}
          onPress={onQrScan}
          accessibilityLabel={t('mobile:scanQR')}
        />
        <View style={styles.middle}>
          {mayReset && !isBlocked && <Buttons.Text title={t('common:actions:resetPassword')} onPress={onResetPassword} />}
        </View>
        <IconButton
          svgFunction={cogIcon(theme.controlIconColor)}
          svgWidth={30}
          svgHeight={30}
          onPress={openSettings}
          accessibilityLabel={t('mobile:settings')}
        />
      </View>
    </Page>
  );
};

/** Name and password, and the button that shows how the log-in goes. */
const Credentials = () => {
  const { t } = useTranslation();
  const linkedName = useSelect(({ loginCredentials }) => loginCredentials.username);
  const server = useCurrentServer();
  const { authenticationState: outcome, signIn } = useAuth();
  const username = useRef<TextBoxHandle>(null);
  const password = useRef<TextBoxHandle>(null);
  const button = useRef<PushButtonHandle>(null);
  const [nameMissing, setNameMissing] = useState(false);
  // Counts the `signIn` calls that have returned. Raising it causes a render, after which `finish`
  // can look at the latest outcome; 0 means that none has returned yet.
  const [settled, setSettled] = useState(0);
  /** The outcome before the log-in under way, which tells its failure from an older one. */
  const attempt = useRef<{ before: typeof outcome }>(undefined);
  // The timer that takes the button out of its failure look. Kept in a ref because `submit` has to
  // stop it, too.
  const recovery = useRef<ReturnType<typeof setTimeout>>(undefined);

  // Runs only when the linked name changes, so it does not overwrite what the user types
  // afterwards.
  useEffect(() => {
    if (linkedName && username.current) username.current.value = linkedName;
  }, [linkedName]);

  // A locked account empties both boxes and a wrong password only the second. Other failures, such
  // as a server out of reach, leave both filled for another try. The clean-up stops the timer when
  // the outcome changes or the form goes.
  useEffect(() => {
    if (!(outcome instanceof Error)) return;
    if (isLocked(outcome)) username.current?.clearText();
    if (isLocked(outcome) || isWrongPassword(outcome)) password.current?.clearText();
    button.current?.failure();
    recovery.current = setTimeout(() => button.current?.default(), FAILURE_MS);
    return () => clearTimeout(recovery.current);
  }, [outcome]);

  // A log-in that was refused with a dialog, or overtaken, leaves no new failure behind.
  const finish = useEffectEvent(() => {
    // Compares by identity. If the same old error is still there after the attempt, nothing new
    // has come and the spinner must be ended here. A different error has its own effect, which
    // shows the failure and resets the button after 1250 ms; resetting it here would cut that
    // short.
    const isNew = outcome instanceof Error && outcome !== attempt.current?.before;
    attempt.current = undefined;
    if (isNew) return;
    button.current?.default();
  });
  useEffect(() => {
    // Skips the first run on mount, when no log-in has returned.
    if (settled) finish();
  }, [settled]);

  const submit = async () => {
    Keyboard.dismiss();
    // A ref, not state, because it takes effect at once: a second press before the next render is
    // stopped as well.
    if (attempt.current) return;
    // Spaces around the name and capitals do not matter: " Ann " is sent as "ann". The password
    // goes out exactly as typed.
    const name = username.current?.value.trim().toLowerCase();
    setNameMissing(!name);
    if (!name) return;
    // Leaves before the attempt is recorded; otherwise the check above would refuse the next
    // submit.
    if (!server?.address) return void dispatch(setRoute(ROUTES.servers));
    attempt.current = { before: outcome };
    // After a quick retry the timer of the last failure may still be running, and would replace
    // the spinner with the default look in the middle of the log-in.
    clearTimeout(recovery.current);
    button.current?.spinner(SPINNER_DELAY_MS);
    await signIn({ type: 'native', username: name, password: password.current?.value ?? '' });
    setSettled((count) => count + 1);
  };

  return (
    <>
      <NewServer />
      <LegacyTextBox
        ref={username}
        label={t('common:labels:username')}
        labelSize={16}
        autoCapitalize="none"
        autoComplete="username"
        returnKeyType="next"
        error={nameMissing ? 'Username is required' : undefined}
        onSubmitEditing
        onSubmit={() => password.current?.focusAtOnce()}
        style={styles.box}
      />
      <LegacyTextBox
        ref={password}
        label={t('common:labels:password')}
        labelSize={16}
        autoCapitalize="none"
        autoComplete="current-password"
        secureTextEntry
        returnKeyType="go"
        returnKeyLabel="Login"
        error={isWrongPassword(outcome) ? outcome.message : undefined}
        onSubmitEditing
        onSubmit={submit}
        style={styles.box}
      />
      <MainButton ref={button} icon="lock" text={t('common:actions:login')} onPress={submit} />
    </>
  );
};

/**
 * The automatic top margin takes up the free height, which pushes the footer down.
 */
const styles = StyleSheet.create({
  box: { paddingHorizontal: 10, paddingVertical: 8, borderRadius: 10, backgroundColor: '#00000050' },
  // A long text takes another line: the way to the settings stays on the screen.
  middle: { flexShrink: 1 },
  footer: { ...centeredRow, justifyContent: 'space-between', marginTop: 'auto' },
});
