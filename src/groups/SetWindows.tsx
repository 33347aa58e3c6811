/*
 * Two windows about one set: a question that sends something, and a map on which its home is
 * chosen. Both close through useSetLost once the set is no longer among my groups. Whoever opens
 * them owns their visibility and takes them away in onClose.
 */
import { useEffect, useState } from 'react';
import { flashMessage } from '../core/flashMessage';
import type { Position } from '../data/drawings/pageContract';
import { saveHome } from '../data/sets/profile';
import { myDepts, myGroups } from '../data/sets/selectors';
import type { SetRecord } from '../data/sets/types';
import { i18n } from '../i18n';
import { REQUEST_TIMEOUT } from '../net/request';
import { dispatch, state } from '../store/access';
import { useSelect } from '../store/hooks';
import { SelectModal } from '../ui/SelectModal';
import { featureModals } from '../ui/modalRegistry';
import type { Question } from './menu';

const { CoordinateModal } = featureModals;

/** A window about a set goes when the set does. */
const useSetLost = (jid: string, onLost: () => void) => {
  const isLost = useSelect((current) => !(jid in myGroups(current)));
  // Closing changes the state of a parent, which must not happen while rendering. A new onLost
  // runs the effect again, so onLost has to bear repeated calls.
  useEffect(() => {
    if (isLost) onLost();
  }, [isLost, onLost]);
};

type QuestionProps = { question: Question; onClose: () => void };

export const SetQuestion = ({ question: { jid, prompt, onSubmit }, onClose }: QuestionProps) => {
  const theme = useSelect((current) => current.theme);
  const [busy, setBusy] = useState(false);
  useSetLost(jid, onClose);
  // Nobody waits for a dead connection. The request goes on: a late answer counts.
  useEffect(() => {
    // The clock starts with the request. An answer in time closes the window, and the cleanup then
    // stops the timer and its message.
    if (!busy) return undefined;
    const timer = setTimeout(() => {
      flashMessage(i18n.t('common:err:checkConnection'));
      onClose();
    }, REQUEST_TIMEOUT);
    return () => clearTimeout(timer);
  }, [busy, onClose]);

  const submit = async () => {
    setBusy(true);
    await onSubmit();
    onClose();
  };
  return <SelectModal theme={theme} prompt={prompt} busy={busy} onSubmit={submit} onRequestClose={onClose} />;
};

const placeOf = (set?: SetRecord): Position | undefined => {
  // A check for truth would drop 0, which is a valid coordinate. The result has the longitude
  // first.
  const { longitude, latitude } = set ?? {};
  return Number.isFinite(longitude) && Number.isFinite(latitude) ? [longitude!, latitude!] : undefined;
};

/** Asks on a map where a set is at home. */
export const HomePicker = ({ set, onClose }: { set: SetRecord; onClose: () => void }) => {
  const theme = useSelect((current) => current.theme);
  // Worked out once, at opening: the place of the set, else that of its department, else [0, 0].
  // Later changes in the store do not move it.
  const [start] = useState<Position>(() => placeOf(set) ?? placeOf(myDepts(state())[set.deptOwner ?? '']) ?? [0, 0]);
  useSetLost(set.jid, onClose);
  return (
    <CoordinateModal
      visible
      theme={theme}
      mode="home"
      defaultValue={start}
      onSubmit={({ longitude, latitude }) => void dispatch(saveHome(set.jid, { longitude, latitude }))}
      onRequestClose={onClose}
    />
  );
};
