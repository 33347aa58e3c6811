import { getAlias } from '../core/alias';
import { isIncidentJid, isUserJid } from '../core/jid';
import { themes } from '../core/themes';
import { naturalSort } from '../core/utils';
import { setByJid } from '../data/sets/selectors';
import type { SetRecord } from '../data/sets/types';
import { activeGroupFilters, activeWorkspace } from '../data/sets/workspaceSelectors';
import { readRoute } from '../data/view/route';
import { i18n } from '../i18n';
import { objectTypeIcon } from '../icons/choice';
import { CommonIcons } from '../icons/common';
import type { State } from '../store/access';

/** To whom the next message goes. */
export type Recipient = {
  jid: string;
  /** To everybody in the incident. */
  broadcast: boolean;
  name?: string;
};

const MANAGERS = new Set(['manager', 'manager-assistant']);
const isManaged = ({ type, myAffiliation }: SetRecord) => type === 'incident' && MANAGERS.has(myAffiliation ?? '');

const NOBODY: Recipient = { jid: '', broadcast: false };

/** Whom the active workspace speaks to by itself: those who lead an incident speak to all of it, the others to its management. */
export const initialRecipient = (state: State): Recipient => {
  const workspace = activeWorkspace(state);
  if (!workspace) return { jid: state.me, broadcast: false };
  const { jid } = workspace;
  if (!isIncidentJid(jid)) return { jid, broadcast: false };
  if (isManaged(workspace)) return { jid, broadcast: true };
  const management = Object.values(state.groups).find(({ is_imt, incident }) => is_imt && incident === jid);
  return management ? { jid: management.jid, broadcast: false } : NOBODY;
};

/** The one that the route names. */
export const routeRecipient = ({ route }: State): Recipient | undefined => {
  const { recipient: jid, broadcast } = readRoute(route).query;
  return jid ? { jid, broadcast: !!broadcast } : undefined;
};

/** The sets of the filter to which one can write, those that lead an incident first. */
const writableSets = (state: State) => {
  const sets = activeGroupFilters(state).flatMap((jid) => (jid === state.me || isIncidentJid(jid) ? [] : (setByJid(state, jid) ?? [])));
  const byName = sets.sort((a, b) => naturalSort(a.name ?? '', b.name ?? ''));
  return [...byName.filter(({ is_imt }) => is_imt), ...byName.filter(({ is_imt }) => !is_imt)];
};

type RecipientOption = { text: string; icon: string; recipient?: Recipient };

/** Whom one can write to from here, in the order of the menu. The last may be a person who has still to be picked. */
export const recipientOptions = (state: State): RecipientOption[] => {
  const { t } = i18n;
  const workspace = activeWorkspace(state);
  const mine = state.users[state.me];
  const options: RecipientOption[] = [];
  if (workspace && isManaged(workspace)) {
    const { jid, name = '' } = workspace;
    const icon = CommonIcons.announceIcon(themes.dark.textColor.HEADING);
    options.push({ text: t('chat:broadcastToIncident', { groupName: name }), icon, recipient: { jid, name, broadcast: true } });
  }
  for (const set of writableSets(state)) {
    options.push({ text: set.name ?? '', icon: objectTypeIcon(set), recipient: { jid: set.jid, name: set.name, broadcast: false } });
  }
  if (activeGroupFilters(state).includes(state.me)) {
    const recipient = { jid: state.me, name: getAlias(mine), broadcast: false };
    options.push({ text: t('common:labels:yourself'), icon: objectTypeIcon({ type: 'user' }), recipient });
    options.push({ text: t('common:actions:selectUser'), icon: CommonIcons.selectUserIcon() });
  }
  return options;
};

/** Whether there is anybody to write to. */
export const hasRecipients = (state: State) => {
  const workspace = activeWorkspace(state);
  return (!!workspace && isManaged(workspace)) || activeGroupFilters(state).includes(state.me) || writableSets(state).length > 0;
};

/** The workspace speaks to the sets of its filter and, with my private messages among them, to every person. */
export const isShown = (state: State, jid: string) => {
  const filter = activeGroupFilters(state);
  return filter.includes(jid) || (isUserJid(jid) && filter.includes(state.me));
};

export const recipientName = (state: State, { jid, name }: Recipient) => {
  if (jid === state.me) return i18n.t('common:labels:yourself');
  return name || getAlias(state.users[jid]) || setByJid(state, jid)?.name || '';
};
