import { useCallback, useEffect, useState } from 'react';
import { getTeamList } from '../data/teamLists/fetching';
import { dispatch } from '../store/access';
import { useSelect } from '../store/hooks';

/** Fetches a list when it is shown, and again whenever somebody has changed it. */
export const useTeamList = (jid: string) => {
  const data = useSelect(({ teamLists }) => teamLists[jid]?.data);
  const modified = useSelect(({ objects }) => objects.get(jid)?.modified);
  const [failed, setFailed] = useState(false);
  const load = useCallback(() => {
    void dispatch(getTeamList(jid)).then(
      () => setFailed(false),
      () => setFailed(true),
    );
  }, [jid]);
  useEffect(load, [load, modified]);
  const retry = () => {
    setFailed(false);
    load();
  };
  return { data, failed, retry };
};
