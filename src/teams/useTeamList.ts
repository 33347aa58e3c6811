import { useCallback, useEffect, useState } from 'react';
import { hasConnection } from '../data/account/slices';
import { getTeamList } from '../data/teamLists/fetching';
import type { TeamListMember } from '../data/teamLists/slice';
import { dispatch } from '../store/access';
import { useSelect } from '../store/hooks';

const NOBODY: TeamListMember[] = [];

/** Fetches a list when it is shown, and again whenever somebody has changed it, also while there was no connection. */
export const useTeamList = (jid: string) => {
  const list = useSelect(({ teamLists }) => teamLists[jid]);
  const modified = useSelect(({ objects }) => objects.get(jid)?.modified);
  const isConnected = useSelect(hasConnection);
  const [failed, setFailed] = useState(false);
  const load = useCallback(() => {
    void dispatch(getTeamList(jid)).then(
      () => setFailed(false),
      () => setFailed(true),
    );
  }, [jid]);
  useEffect(load, [load, modified, isConnected]);
  const retry = () => {
    setFailed(false);
    load();
  };
  // Of an empty list the server may say nothing.
  return { data: list && (list.data ?? NOBODY), failed, retry };
};
