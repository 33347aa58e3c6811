import { sameLogin } from '../../core/loginNumber';
import { makeOnce } from '../../net/makeOnce';
import type { Thunk } from '../../store/access';
import { isAsync } from './asyncEndpoints';
import { newSetFinder } from './newSet';
import { cloneGroupAndWait } from './serverTasks';
import type { SetRecord } from './types';

/** Incident and group → the copy that was begun, and may be there though nobody has answered. */
const begun = new Map<string, { isWanted: () => boolean; copy: (name: string) => Promise<unknown> }>();

/** Copies a group into an incident, once also for whoever chooses it again after a failure. */
export const copyGroup =
  ({ jid: incident, deptOwner = '' }: SetRecord, { jid: group, name = '' }: SetRecord): Thunk<Promise<void>> =>
  async (_, getState) => {
    const key = `${incident} ${group}`;
    if (!begun.get(key)?.isWanted()) {
      const copy = makeOnce<string, unknown>({
        make: () => cloneGroupAndWait(incident, group, isAsync('CopyGroupToIncident')),
        find: newSetFinder(getState(), deptOwner, { type: 'group', parentJid: incident }),
        // A copy keeps the name that the group had.
        change: async () => undefined,
      });
      begun.set(key, { isWanted: sameLogin(), copy });
    }
    await begun.get(key)!.copy(name);
    begun.delete(key);
  };
