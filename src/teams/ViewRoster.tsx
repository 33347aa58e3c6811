import { useEffect, useEffectEvent, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import { getDisplayName, isUserJid } from '../core/jid';
import { hasConnection } from '../data/account/slices';
import { setAffiliationsFetched } from '../data/sets/members';
import { fetchAffiliations } from '../data/sets/rosters';
import { setByJid } from '../data/sets/selectors';
import { setRoute } from '../data/view/navigation';
import { readRoute, ROUTES } from '../data/view/route';
import { askAgain } from '../net/question';
import { dispatch } from '../store/access';
import { useSelect } from '../store/hooks';
import { Progress } from '../ui/Progress';
import { TAB_BAR_HEIGHT } from '../ui/styles';
import { TopBar } from './TopBar';
import { UserList } from './UserList';

/** Fetches the members when they are shown, and again when a lost connection is back. Until then those count whom the phone knows. */
const useMembers = (jid: string) => {
  const isFetched = useSelect(({ fetchedAffiliations }) => fetchedAffiliations[jid]);
  // Of most sets the store holds no more than my own place in them.
  const hasOthers = useSelect(({ affiliations, me }) => !!affiliations[jid]?.some(({ user }) => user !== me && isUserJid(user)));
  const isConnected = useSelect(hasConnection);
  const load = () => void dispatch(fetchAffiliations(jid, true));
  const loadShown = useEffectEvent(load);
  useEffect(() => loadShown(), [jid, isConnected]);
  const retry = () => {
    dispatch(setAffiliationsFetched(jid));
    load();
    askAgain();
  };
  const failed = isFetched === false || !isConnected;
  // A list that somebody reads stays, whatever becomes of the connection.
  const [shown, setShown] = useState<string>();
  const isKnown = shown === jid || !!isFetched || (failed && hasOthers);
  if (isKnown && shown !== jid) setShown(jid);
  return { isKnown, failed, retry };
};

/** Who belongs to the set that the route names. */
export const ViewRoster = () => {
  const { t } = useTranslation();
  const jid = useSelect(({ route }) => readRoute(route).segments.at(-1)) ?? '';
  const stored = useSelect((current) => setByJid(current, jid));
  // A set that is deleted meanwhile keeps its name here.
  const [set, setSet] = useState(stored);
  if (stored && stored !== set) setSet(stored);
  const { isKnown, failed, retry } = useMembers(jid);

  return (
    <View style={styles.screen}>
      <TopBar label={t('mobile:rosterFor')} name={set && getDisplayName(set)} onBack={() => void dispatch(setRoute(ROUTES.groups))} />
      {isKnown ? <UserList key={jid} set={jid} type={set?.type} /> : <Progress failed={failed} onRetry={retry} />}
    </View>
  );
};

const styles = StyleSheet.create({ screen: { flex: 1, marginTop: TAB_BAR_HEIGHT } });
