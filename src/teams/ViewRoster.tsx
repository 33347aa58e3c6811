import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import { getDisplayName } from '../core/jid';
import { fetchAffiliations } from '../data/sets/rosters';
import { setByJid } from '../data/sets/selectors';
import { setRoute } from '../data/view/navigation';
import { readRoute, ROUTES } from '../data/view/route';
import { dispatch } from '../store/access';
import { useSelect } from '../store/hooks';
import { TAB_BAR_HEIGHT } from '../ui/styles';
import { TopBar } from './TopBar';
import { UserList } from './UserList';

/** Who belongs to the set that the route names. */
export const ViewRoster = () => {
  const { t } = useTranslation();
  const jid = useSelect(({ route }) => readRoute(route).segments.at(-1)) ?? '';
  const stored = useSelect((state) => setByJid(state, jid));
  // A set that is deleted meanwhile keeps its name here.
  const [set, setSet] = useState(stored);
  if (stored && stored !== set) setSet(stored);
  useEffect(() => void dispatch(fetchAffiliations(jid, true)), [jid]);

  return (
    <View style={styles.screen}>
      <TopBar label={t('mobile:rosterFor')} name={set && getDisplayName(set)} onBack={() => void dispatch(setRoute(ROUTES.groups))} />
      <UserList key={jid} set={jid} type={set?.type} />
    </View>
  );
};

const styles = StyleSheet.create({ screen: { flex: 1, marginTop: TAB_BAR_HEIGHT } });
