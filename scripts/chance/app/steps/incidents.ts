import { holds, mayDo } from '../../../../src/data/rights/mayDo';
import { isAsync } from '../../../../src/data/sets/asyncEndpoints';
import { copyGroup } from '../../../../src/data/sets/copyGroup';
import { myGroups } from '../../../../src/data/sets/selectors';
import { convertGroupAndWait, incidentClone, ServerTask } from '../../../../src/data/sets/serverTasks';
import type { SetRecord } from '../../../../src/data/sets/types';
import { attempt } from '../../../../src/data/transfers/failure';
import { dispatch, state } from '../../../../src/store/access';
import { insistently, nameOf, type Hand, type Step } from '../hand';
import { groupsOf, setsWhere } from './rosters';

/** The copy has the same name, also one that the set gets while it is copied. */
const copies = ({ release }: Hand, sets: SetRecord[]) => {
  for (const { jid, name = '' } of sets) [name, nameOf(jid)].forEach(release);
};

const managed = (type: 'group' | 'incident') => (set: SetRecord) => set.type === type && mayDo(state(), set, 'manage');
/**
 * A group that already belongs to an incident is left out, both for converting and for copying.
 */
const freeGroup = ({ pick }: Hand) => pick(setsWhere((set) => managed('group')(set) && !set.incident));

const convert: Step = (hand) => {
  // Without the right in the default department this is false and no group is drawn at all.
  const group = holds(state(), state().defaultDept, 'dept', 'agency.create_incident') && freeGroup(hand);
  if (!group) return undefined;
  copies(hand, [group]);
  void dispatch(attempt(() => convertGroupAndWait(group.deptOwner ?? '', group.jid, isAsync('ConvertGroupToIncident'))));
  return `makes an incident of ${group.name}`;
};

const copyInto: Step = (hand) => {
  const [group, incident] = [freeGroup(hand), hand.pick(setsWhere(managed('incident')))];
  if (!group || !incident) return undefined;
  copies(hand, [group]);
  void insistently(attempt(() => dispatch(copyGroup(incident, group))));
  return `copies ${group.name} into ${incident.name}`;
};

const copyIncident: Step = (hand) => {
  const incident = hand.pick(setsWhere(managed('incident')));
  // A task for this incident blocks a second copy, also when it has no status yet. Only one that
  // ended in an error lets the step go on.
  const isCopied = ({ targetId, status }: { targetId?: string; status?: number }) =>
    targetId === incident?.jid && status !== ServerTask.ERROR;
  if (!incident || Object.values(state().tasks).some(isCopied)) return undefined;
  // The groups of the incident are copied along, so their names are released as well as its own.
  copies(hand, [incident, ...Object.values(myGroups(state())).filter((group) => group.incident === incident.jid)]);
  hand.release(groupsOf(incident.jid));
  void dispatch((own) => incidentClone(incident.jid, own));
  return `copies the incident ${incident.name}`;
};

export const incidents: Step[] = [convert, copyInto, copyIncident];
