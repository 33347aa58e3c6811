import { makeOnceAs } from '../../net/makeOnce';
import type { Thunk } from '../../store/access';
import { isAsync } from './asyncEndpoints';
import { newSetFinder } from './newSet';
import { cloneGroupAndWait } from './serverTasks';
import type { SetRecord } from './types';

/** Copies a group into an incident, once also for whoever chooses it again after a failure. */
export const copyGroup =
  ({ jid: incident, deptOwner = '' }: SetRecord, { jid: group, name = '' }: SetRecord): Thunk<Promise<void>> =>
  async (_, getState) => {
    await makeOnceAs<string, unknown>(`${incident} ${group}`, name, () => ({
      make: () => cloneGroupAndWait(incident, group, isAsync('CopyGroupToIncident')),
      find: newSetFinder(getState(), deptOwner, { type: 'group', parentJid: incident }),
    }));
  };
