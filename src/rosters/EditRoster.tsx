/*
 * Shows the stored roster of an existing set in the roster editor and sends the changed one to the
 * server. The roster is read live from the store, so the editor gets a new one whenever members or
 * invitations change while it is open. The set itself is watched too: once it is no longer among
 * the person's groups, the screen gives way to the groups tab.
 */
import { useEffect, useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { flashMessage } from '../core/flashMessage';
import { getDisplayName, isUserJid } from '../core/jid';
import { requestMembers, fetchAffiliations, storeMembers } from '../data/sets/rosters';
import type { Affiliations } from '../data/sets/rosterRules';
import { myGroups } from '../data/sets/selectors';
import { syncUsers } from '../data/sets/sync';
import { readRoute } from '../data/view/route';
import { dispatch, type Thunk } from '../store/access';
import { useSelect } from '../store/hooks';
import { RosterEditor, toGroupsTab } from './RosterEditor';
import { rosterFailure, saveRoster, withoutNews, type Kind } from './save';

/** Entries that are no people of the set. */
const NO_MEMBERS = ['owner', 'group'];

/** Everybody in the set, and those who have been invited. */
const useStoredRoster = (jid: string) => {
  const entries = useSelect((state) => state.affiliations[jid]);
  const invites = useSelect((state) => state.invites[jid]);
  // The result stays the same object until entries or invites change. The effect that syncs users
  // and the memos in RosterEditor rely on that.
  return useMemo((): Affiliations => {
    // Any status other than 'pending' counts as declined.
    const invited = Object.entries(invites ?? {}).map(([user, { status }]) => [user, status === 'pending' ? 'invited' : 'declined']);
    const members = (entries ?? []).filter(({ affiliation }) => !NO_MEMBERS.includes(affiliation));
    // Members come after the invited because the later entry wins: somebody with a pending
    // invitation who is also stored as 'member' comes out as 'member'.
    return Object.fromEntries([...invited, ...members.map(({ user, affiliation }) => [user, affiliation])]);
  }, [entries, invites]);
};

const refresh =
  (jid: string): Thunk<Promise<void>> =>
  async (thenDispatch) =>
    thenDispatch(storeMembers(await requestMembers({ [jid]: { affiliates: 1 } })));

/** A link may want the roster as the server has it now. */
const useFreshRoster = (jid: string, wanted: boolean) => {
  const { t } = useTranslation();
  // Without the wish for a fresh roster this is true from the start, and no request is sent.
  const [isReady, setReady] = useState(!wanted);
  useEffect(() => {
    if (isReady) return;
    // A failure makes the screen ready as well: after the message, the editor works with the
    // roster that the store already has.
    void dispatch(refresh(jid))
      .catch(() => flashMessage(t('mobile:errorUserList')))
      .finally(() => setReady(true));
  }, [isReady, jid, t]);
  return isReady;
};

/** Changes who belongs to a group or an incident. */
export const EditRoster = () => {
  const { t } = useTranslation();
  const route = useSelect((state) => state.route);
  // Taken once, so the screen keeps its set even when the route changes before it closes.
  const [{ segments, query }] = useState(() => readRoute(route));
  const jid = segments.at(-1) ?? '';
  const set = useSelect((state) => myGroups(state)[jid]);
  const roster = useStoredRoster(jid);
  const isReady = useFreshRoster(jid, query.fetch === 'true');
  const isLost = !set;
  // It has been deleted, or somebody has taken me out.
  useEffect(() => {
    if (isLost) toGroupsTab();
  }, [isLost]);

  // Those of other departments who have not answered yet may be unknown here.
  useEffect(() => dispatch(syncUsers(Object.keys(roster).filter(isUserJid))), [roster]);

  const save = (members: Affiliations) =>
    withoutNews(async (thenDispatch) => {
      try {
        const refused = await saveRoster(set.type as Kind, jid, members);
        void thenDispatch(fetchAffiliations(jid, true));
        return { message: t('common:msg:updateSuccess', { name: t('common:labels:roster') }), saved: { jid, refused } };
      } catch (error) {
        return rosterFailure(error);
      }
    });
  // This has to stay below the hooks, which must run at every rendering. Waiting for isReady also
  // matters to RosterEditor, which remembers the first roster it gets as the one its list was made
  // from.
  if (isLost || !isReady) return null;
  return (
    <RosterEditor
      title={t('common:label:manageMembers', { name: getDisplayName(set) })}
      type={set.type as Kind}
      groupJid={jid}
      roster={roster}
      onSave={(members) => dispatch(save(members))}
    />
  );
};
