import { hasConnection } from '../../../src/data/account/slices';
import { getWhiteboard } from '../../../src/data/drawings/actions';
import { fetchArchiveData } from '../../../src/data/files/objects';
import { QM_TEAM_LIST } from '../../../src/data/files/objectTypes';
import { Subscriptions } from '../../../src/data/positions/subscriptions';
import { fetchGroupData } from '../../../src/data/sets/loading';
import { fetchAffiliations } from '../../../src/data/sets/rosters';
import { myGroups } from '../../../src/data/sets/selectors';
import { getTeamList } from '../../../src/data/teamLists/fetching';
import { hideModal } from '../../../src/data/view/slices';
import { Events } from '../../../src/platform/events';
import { noop, wait } from '../../../src/core/utils';
import { AppStore } from '../../../src/root/store';
import { dispatch, state } from '../../../src/store/access';

/** The map, the files, the rosters and the team lists of all my sets are open at once: each asks for what it shows. */
const ask = () => {
  const sets = Object.keys(myGroups(state()));
  for (const jid of sets) void dispatch(fetchAffiliations(jid));
  void dispatch(fetchGroupData(Object.fromEntries([state().me, ...sets].map((jid) => [jid, true]))));
  void dispatch(fetchArchiveData());
};

/** Calls back when something else is to be shown. */
const follow = (find: () => string, show: (found: string[]) => unknown) => {
  let shown = '';
  return (isAnew: boolean) => {
    const found = find();
    if (found === shown && !isAnew) return;
    shown = found;
    show(found.split(' ').filter(Boolean));
  };
};

const rows = [
  follow(
    () => Object.keys(myGroups(state())).sort().join(' '),
    (sets) => {
      ask();
      const wanted = [...sets, state().me];
      if (sets.length > 0) dispatch(Subscriptions.subscribe({ presence: wanted, location: wanted }, true, 'everything'));
    },
  ),
  follow(
    () =>
      Object.values(myGroups(state()))
        .flatMap(({ map }) => map ?? [])
        .sort()
        .join(' '),
    (boards) => boards.forEach((jid) => void dispatch(getWhiteboard(jid))),
  ),
  follow(
    () =>
      state()
        .objects.values()
        .flatMap(({ type, jid, modified }) => (type === QM_TEAM_LIST ? `${jid}=${modified}` : []))
        .sort()
        .join(' '),
    (lists) => lists.forEach((list) => void dispatch(getTeamList(list.split('=')[0])).catch(noop)),
  ),
];

/** A question is answered after a moment's thought, one way or the other. */
const answer = async (choose: () => boolean) => {
  const { modalMetadata: question } = state();
  await wait(700);
  if (!question || state().modalMetadata !== question) return;
  if (choose()) {
    // What was typed before stands there again.
    if (question.onSubmit?.(question.value)) dispatch(hideModal());
    return;
  }
  dispatch(hideModal());
  question.handleRequestClose?.();
};

/** Opens everything that a person can look at, for as long as the app runs. */
export const openScreens = (choose: () => boolean) => {
  let isAnew = false;
  Events.addListener<boolean>('connected', (connected) => (isAnew ||= connected));
  let question = state().modalMetadata;
  AppStore.subscribe(() => {
    if (hasConnection(state())) {
      const anew = isAnew;
      isAnew = false;
      rows.forEach((row) => row(anew));
    }
    if (state().modalMetadata === question) return;
    question = state().modalMetadata;
    void answer(choose);
  });
};
