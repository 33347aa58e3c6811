import type { State } from '../../store/access';
import type { SetRecord } from '../sets/types';

export const holds = ({ permissions }: State, jid: string, kind: string, permission: string) =>
  permission in (permissions[jid]?.[kind] ?? {});

/** Whether I may do something with a group or incident: list, manage, manage_membership, delete or archive it. */
export const mayDo = (state: State, { jid, type }: SetRecord, action: string) => holds(state, jid, type!, `${type}s.${action}_${type}`);

/** The server deletes sets that nobody uses. */
export const hasLifecycleCapability = ({ capabilities }: State) => capabilities.DataLifecycle === true;
