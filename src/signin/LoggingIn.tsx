import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { Config, PERMISSIONS_ASKED } from '../core/deviceConfig';
import { sameLogin } from '../core/loginNumber';
import { wait } from '../core/utils';
import { currentServer, useCurrentServer } from '../data/account/currentServer';
import { openDeepLink } from '../data/links/router';
import { deepLinks } from '../data/links/service';
import { setRoute } from '../data/view/navigation';
import { isAt, ROUTES, routeTo } from '../data/view/route';
import { SettingsPage } from '../data/view/settingsPages';
import { useAuth } from '../session/AuthProvider';
import { SessionManager } from '../session/SessionManager';
import { disconnected, initialLoginComplete } from '../session/actions';
import { session } from '../session/session';
import { dispatch, state } from '../store/access';
import { Buttons } from '../ui/Buttons';
import { Spinner } from '../ui/Spinner';
import { font, textBaseSize } from '../ui/styles';
import { Page } from './Page';

const PAUSE_MS = 2500;

/** Who signs in for the first time completes the contact profile. */
const FIRST_STEPS = routeTo(ROUTES.settings, [], { initialScreen: SettingsPage.CONTACT_PROFILE, returnTo: ROUTES.groups });

const openMainScreen = () => {
  const link = deepLinks.consumePending();
  if (!isAt(state().route, ROUTES.loggingIn)) return;
  if (state().isFirstLogin) return void dispatch(setRoute(FIRST_STEPS));
  dispatch(initialLoginComplete());
  if (link && link.host === currentServer(state())?.address) dispatch(openDeepLink(link.address));
};

/** Whether one still tries: its page may go and come back meanwhile. */
let isUnderWay = () => false;

/** Tries until it works, or until trying again is of no use. */
const connect = async (isWanted: () => boolean) => {
  if (isUnderWay()) return;
  let isOver = false;
  isUnderWay = () => !isOver && isWanted();
  try {
    while (isWanted()) {
      if (await dispatch(SessionManager.connect())) return isWanted() && openMainScreen();
      await wait(PAUSE_MS);
    }
  } catch {
    // The log-in page tells why.
    if (isWanted()) dispatch(setRoute(ROUTES.login));
  } finally {
    isOver = true;
  }
};

/** On a phone a swipe takes all pages away, and the app runs on: whoever is still being signed in has to hear calls for help, too. */
session.goOnUnseen = async () => {
  if (isAt(state().route, ROUTES.permissions) && (await Config.get(PERMISSIONS_ASKED))) dispatch(setRoute(ROUTES.loggingIn));
  if (isAt(state().route, ROUTES.loggingIn)) await connect(sameLogin());
};

/** Stays until the session stands and the main screen can open. */
export const LoggingIn = () => {
  const { t } = useTranslation();
  const { authenticationState, username, signOut } = useAuth();
  const server = useCurrentServer();
  const [cancelled, setCancelled] = useState(false);
  const canConnect = !!authenticationState && !(authenticationState instanceof Error) && !cancelled;

  useEffect(() => {
    if (!canConnect) return;
    const current = sameLogin();
    let isWanted = true;
    void connect(() => isWanted && current());
    return () => {
      // Whoever responds to a call for help is on the map before the session stands, and needs it there. Nobody has left after a swipe.
      isWanted = [ROUTES.command, ROUTES.loggingIn].some((route) => isAt(state().route, route));
    };
  }, [canConnect]);

  const cancel = () => {
    if (cancelled) return;
    setCancelled(true);
    dispatch(disconnected());
    void signOut(true);
  };

  return (
    <Page>
      <View>
        <Text style={styles.text}>{t('mobile:loggingInAs', { username })}</Text>
        <Text style={[styles.text, styles.server]}>{server?.name}</Text>
      </View>
      <Spinner color="#fff" />
      <Buttons.Text title={t('common:actions:cancel')} onPress={cancel} />
    </Page>
  );
};

const styles = StyleSheet.create({
  text: { color: '#fff', ...font.REGULAR, fontSize: 20, lineHeight: 28, textAlign: 'center' },
  server: { fontSize: textBaseSize },
});
