import { weakMapMemoize } from 'reselect';
import { getAlias } from '../core/alias';
import { bareJid, isUserJid } from '../core/jid';
import { attachmentJid } from '../data/chat/message';
import type { ShownMessage } from '../data/chat/selectors';
import type { ObjectRecord } from '../data/files/types';
import { setByJid } from '../data/sets/selectors';
import type { SetRecord } from '../data/sets/types';
import type { State } from '../store/access';
import { createSelector } from '../store/createSelector';

/** A message with all that its row shows of others. It stays the same object while nothing in it has changed. */
export type Row = {
  message: ShownMessage;
  from: string;
  fromJid: string;
  to: string;
  toJid: string;
  /** Of the set to which it was written. */
  color: string;
  isMine: boolean;
  /** What is attached, once it is known. */
  file?: ObjectRecord;
};

const nameOf = (record: SetRecord | undefined, jid: string) => getAlias(record) || jid.split('@', 1)[0];

const HEX = /^[\da-f]{6}$/i;
/** The colour of a set; users have none. */
export const setColor = (record?: SetRecord) => (HEX.test(record?.color ?? '') ? `#${record!.color}` : '#fff');

const rowOf = weakMapMemoize((message: ShownMessage, me: string, sender?: SetRecord, recipient?: SetRecord, file?: ObjectRecord): Row => {
  const [fromJid, toJid] = [bareJid(message.from), bareJid(message.to)];
  return {
    message,
    from: message.fromAlias || nameOf(sender, fromJid),
    fromJid,
    to: message.toAlias || nameOf(recipient, toJid),
    toJid,
    color: isUserJid(toJid) ? '#fff' : setColor(recipient),
    isMine: fromJid === me,
    file,
  };
});

/** The rows of some messages. */
export const createRows = () =>
  createSelector(
    [
      (_: State, messages: readonly ShownMessage[]) => messages,
      (state: State) => state.me,
      (state: State) => state.objects,
      (state: State) => state.sites,
      (state: State) => state.incidents,
      (state: State) => state.groups,
      (state: State) => state.depts,
      (state: State) => state.users,
    ],
    (messages, me, objects, sites, incidents, groups, depts, users) => {
      const setOf = (jid: string) => setByJid({ sites, incidents, groups, depts, users }, bareJid(jid));
      return messages.map((message) => rowOf(message, me, setOf(message.from), setOf(message.to), objects.get(attachmentJid(message))));
    },
  );
