/*
 * Shows the person named by the last part of the route and fetches the record if the store lacks
 * it. `useUser` watches the store and starts `fetchUser`, whose answer goes into the store and so
 * comes back through the same selector. Until then the screen shows a spinner, and after a failure
 * a bare profile. The part of the route before the person tells where the profile was opened from,
 * which decides where `back` leads and whose presence is followed.
 */
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { QM_WHITE } from '../core/colors';
import { formatPhone } from '../core/phone';
import { hasConnection } from '../data/account/slices';
import { requestItems } from '../data/sets/itemQuery';
import { presences } from '../data/sets/memberSelectors';
import { updateUsers } from '../data/sets/sync';
import { goBack, setRoute } from '../data/view/navigation';
import { isAt, readRoute, ROUTES, routeTo } from '../data/view/route';
import { dispatch, state, type Thunk } from '../store/access';
import { useSelect } from '../store/hooks';
import { call, sendMail, sendSms, writeTo } from '../ui/contact';
import { copyToClipboard } from '../ui/copyToClipboard';
import { usePresence } from '../ui/members/usePresence';
import { ScreenHeader } from '../ui/ScreenHeader';
import { Spinner } from '../ui/Spinner';
import { absMiddle, font, textBaseSize } from '../ui/styles';
import { User } from './User';

/** In place of a set: the profile was not opened from a roster. */
const ELSEWHERE = 'settings';

/**
 * From a roster the way back is always that roster, whatever the previous route was. Otherwise it
 * is one step back, unless that step is another profile opened from elsewhere.
 */
const back = (from: string) => {
  if (from !== ELSEWHERE) return void dispatch(setRoute(routeTo(ROUTES.roster, [from])));
  // Two profiles that a link has opened one after the other would lead back and forth for ever.
  if (isAt(state().previousRoute, `${ROUTES.userProfile}/${ELSEWHERE}`)) return void dispatch(setRoute(ROUTES.groups));
  goBack();
};

/** Fetches somebody, and tells whether there is such a person. */
const fetchUser =
  (jid: string): Thunk<Promise<boolean>> =>
  async (thenDispatch) => {
    // A request that fails counts the same as an answer without the person: both give `false`, and
    // the caller needs no `catch` for it.
    const reply = await requestItems({ [jid]: {} }).catch(() => undefined);
    const user = reply?.users?.[jid];
    // Storing the record is what brings it on the screen; the returned boolean only serves to note
    // a failure.
    if (user) thenDispatch(updateUsers({ [jid]: user }));
    return !!user;
  };

/** Somebody whom the store does not know is asked for, also when a lost connection is back. */
const useUser = (jid: string) => {
  const user = useSelect(({ users }) => users[jid]);
  const isConnected = useSelect(hasConnection);
  // Holds the jid that failed instead of a flag. When the route moves from one person to another,
  // the old failure no longer matches and the new person starts with the spinner.
  const [failed, setFailed] = useState<string>();
  const isKnown = !!user;
  useEffect(() => {
    // A person already in the store is not fetched again.
    if (isKnown) return;
    // The cleanup clears this when the person, the connection or the knowledge of the person
    // changes, so a late answer to an earlier request cannot overwrite the state of a newer one.
    let isWanted = true;
    void dispatch(fetchUser(jid)).then((isFound) => isWanted && setFailed(isFound ? undefined : jid));
    return () => {
      isWanted = false;
    };
  }, [jid, isKnown, isConnected]);
  return { user, failed: failed === jid };
};

/** The profile of the person whom the route names. */
export const UserProfile = () => {
  const { t } = useTranslation();
  const route = useSelect((current) => current.route);
  const [from = ELSEWHERE, jid = ''] = readRoute(route).segments.slice(-2);
  const { user, failed } = useUser(jid);
  const department = useSelect(({ depts }) => depts[user?.defaultDept ?? '']);
  // Somebody without a known presence counts as offline. The lower-cased value picks the label
  // below, so `Offline` becomes `common:labels:offline`.
  const presence = useSelect((current) => presences(current)[jid] ?? 'Offline');
  // Opened from elsewhere there is no set to follow, so the person's default department stands in;
  // it is undefined until the user is loaded.
  usePresence('userProfile', from === ELSEWHERE ? user?.defaultDept : from);
  const onBack = () => back(from);

  if (user) {
    // `mobile` is formatted for the row, and so for copying too, while calls and SMS get the
    // number as stored.
    const { alias, status, color, notes, firstName, lastName, email, mobile } = user;
    return (
      <User
        alias={alias}
        color={color}
        notes={notes}
        firstName={firstName}
        lastName={lastName}
        email={email}
        status={status?.value ? status : undefined}
        department={department?.alias || department?.name}
        presence={t(`common:labels:${presence.toLowerCase()}`)}
        mobile={mobile && formatPhone(mobile)}
        onCopy={copyToClipboard}
        onMessage={() => writeTo(jid)}
        onCall={mobile ? () => call(mobile) : undefined}
        onSMS={mobile ? () => sendSms(mobile) : undefined}
        onEmail={email ? () => sendMail(email) : undefined}
        onBack={onBack}
      />
    );
  }
  // Of `bob@h` the header shows `bob`. No contact handlers are passed, so the buttons are all
  // disabled.
  if (failed) return <User title={jid.split('@', 1)[0]} onBack={onBack} />;
  // The header is drawn while loading too, so that one can leave before the answer comes.
  return (
    <View style={styles.fill}>
      <ScreenHeader label="" onPressBack={onBack} />
      <View style={absMiddle}>
        <Spinner color={QM_WHITE} />
        <Text role="status" style={styles.text}>
          {t('common:actions:loading')}
        </Text>
      </View>
    </View>
  );
};

const styles = StyleSheet.create({
  fill: { flex: 1 },
  text: { marginTop: 12, color: QM_WHITE, ...font.REGULAR, fontSize: textBaseSize },
});
