import { slice } from '../../store/slice';

/** What somebody becomes in the group or incident to which a team list is applied; "none" leaves it. */
export type TeamListAffiliation = 'member' | 'manager-assistant' | 'none';

/** Somebody on a team list, as the server sends it. */
export type TeamListMember = {
  jid: string;
  username?: string;
  /** False for somebody whose details are not for me. */
  allowed?: boolean;
  active_dept?: string;
  alias?: string;
  first_name?: string;
  last_name?: string;
  /** Without one, a plain member. */
  affiliation?: TeamListAffiliation;
};

/** The list with the stamp that its object had then. */
type TeamListEntry = { data?: TeamListMember[]; modified?: string | null };

type TeamListAction = { type: 'SET_TEAM_LIST'; payload: { jid: string; teamList?: TeamListMember[]; modified?: string | null } };

export const teamLists = slice<Record<string, TeamListEntry>, TeamListAction>(
  {},
  {
    SET_TEAM_LIST: (current, { payload: { jid, teamList, modified } }) => ({ ...current, [jid]: { data: teamList, modified } }),
    CLEAR_STATE: () => ({}),
  },
);

export const setTeamList = (jid: string, { data, modified }: TeamListEntry): TeamListAction => ({
  type: 'SET_TEAM_LIST',
  payload: { teamList: data, jid, modified },
});
