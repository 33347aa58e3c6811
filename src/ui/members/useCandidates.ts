import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { flashMessage } from '../../core/flashMessage';
import { noop } from '../../core/utils';
import { colleagues } from '../../data/sets/memberSelectors';
import { fetchPeople, findPeople } from '../../data/sets/rosters';
import { i18n } from '../../i18n';
import { untilAnswered } from '../../net/question';
import { dispatch, state, type Thunk } from '../../store/access';
import { useSelect } from '../../store/hooks';
import type { Departments } from './DepartmentSelector';
import type { FilterKey } from './filters';

const PAUSE_MS = 350;

/** Where the people come from who can be added to a set. */
export type Source = {
  /** The departments that may be asked, with their names; empty until they are known. */
  depts: Record<string, string>;
  /** These people are to be listed; the store has their records. Those whom a search has found belong to no one department. */
  onDeptChange: (dept: string | undefined, people: string[]) => void;
  onLoading: (loading: boolean) => void;
};

/** One department is listed whole, and the list filters by itself; several are searched by the server. The newest question counts. */
export const useCandidates = (source: Source | undefined, onFilterText: (text: string) => void) => {
  const defaultDept = useSelect((current) => current.defaultDept);
  const [chosen, setChosen] = useState<Departments>();
  const offered = Object.keys(source?.depts ?? {});
  const departments = chosen ?? new Set(offered.length > 0 ? offered : [defaultDept]);
  const running = useRef<AbortController>(undefined);
  const pause = useRef<ReturnType<typeof setTimeout>>(undefined);

  const stop = () => {
    clearTimeout(pause.current);
    running.current?.abort();
  };
  useEffect(() => stop, []);

  const show = (dept: string | undefined, people: string[]) => {
    stop();
    source?.onDeptChange(dept, people);
    source?.onLoading(false);
  };
  const ask = async (dept: string | undefined, request: (signal: AbortSignal) => Thunk<Promise<string[]>>) => {
    stop();
    const { signal } = (running.current = new AbortController());
    source?.onLoading(true);
    let isTold = false;
    const attempt = async () => {
      try {
        return await dispatch(request(signal));
      } catch (error) {
        if (!signal.aborted && !isTold) {
          flashMessage(i18n.t('mobile:errorUserList'));
          source?.onLoading(false);
          isTold = true;
        }
        throw error;
      }
    };
    await untilAnswered(attempt, () => !signal.aborted).then((people) => signal.aborted || show(dept, people), noop);
  };

  const known = (from: Departments) => (from.has(defaultDept) ? colleagues(state()) : []);
  const search = (text: string, filters: FilterKey[]) => {
    if (!text) return show(undefined, known(departments));
    void ask(undefined, (signal) => findPeople({ departments: [...departments], search: text, filters, signal }));
  };
  const find = (text: string, filters: FilterKey[]) => {
    if (!source || departments.size === 1) return onFilterText(text);
    clearTimeout(pause.current);
    pause.current = setTimeout(() => search(text, filters), PAUSE_MS);
  };
  const choose = (next: Departments) => {
    setChosen(next);
    const [dept] = next;
    if (next.size > 1) show(undefined, known(next));
    else if (dept === defaultDept) show(dept, known(next));
    else void ask(dept, () => fetchPeople(dept));
  };
  return { departments, find, choose };
};

/** What was typed before the departments were known has only filtered the list; now it searches them. */
export const useSearchOnceKnown = (source: Source | undefined, search: () => void) => {
  const isKnown = Object.keys(source?.depts ?? {}).length > 0;
  const begin = useEffectEvent(search);
  useEffect(() => {
    if (isKnown) begin();
  }, [isKnown]);
};
