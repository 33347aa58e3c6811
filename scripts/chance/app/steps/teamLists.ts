/*
 * Random steps that simulated people take with team lists. Each step draws what it needs from the
 * hand and returns undefined when something is lacking. Otherwise it starts the app's own work
 * without waiting for it, and returns the sentence that tells what was done. That sentence
 * therefore describes an attempt, which may still fail after the step has returned.
 */
import { QM_TEAM_LIST } from '../../../../src/data/files/objectTypes';
import { publishOnce } from '../../../../src/data/files/published';
import { getTeamList } from '../../../../src/data/teamLists/fetching';
import { TeamListManager } from '../../../../src/data/teamLists/manager';
import { listedMembers, newMember } from '../../../../src/data/teamLists/members';
import { attempt } from '../../../../src/data/transfers/failure';
import { saveList } from '../../../../src/teams/editing';
import { applyTo } from '../../../../src/ui/applyTeamList';
import { mayDo } from '../../../../src/data/rights/mayDo';
import { myGroups } from '../../../../src/data/sets/selectors';
import { dispatch, state } from '../../../../src/store/access';
import { insistently, type Step } from '../hand';
import { fileFor, folderFor } from './files';

const isTeamList = ({ type }: { type: string }) => type === QM_TEAM_LIST;

const create: Step = (hand) => {
  const folder = folderFor(hand);
  if (!folder) return undefined;
  const name = hand.word(false);
  const { name: folderName, ...place } = folder;
  // Made outside the callback below, so that a repeated attempt calls the same function instead of
  // a new one from `publishOnce`.
  const publish = publishOnce({ type: QM_TEAM_LIST, ...place });
  void insistently(attempt(() => publish(name)));
  return `makes the team list "${name}" in ${folderName}`;
};

const change: Step = (hand) => {
  const list = fileFor(hand, 'change', isTeamList);
  const person = hand.pick(Object.values(state().users).filter(({ draftable }) => draftable));
  if (!list || !person) return undefined;
  const edit = async () => {
    await dispatch(getTeamList(list.jid));
    const stored = listedMembers(state().teamLists[list.jid]?.data);
    // Splitting the person off decides which way the edit goes. With a and b stored, picking b
    // leaves a, and picking c gives a, b and c. `stored` goes along to `saveList` as the state
    // from which the edit began.
    const { [person.jid]: known, ...others } = stored;
    const edited = known ? others : { ...stored, [person.jid]: newMember(person) };
    await dispatch(saveList(list.jid, edited, stored));
  };
  void dispatch(attempt(edit));
  return `adds ${person.alias} to "${list.name}", or takes them off it`;
};

const promote: Step = (hand) => {
  const list = fileFor(hand, 'change', isTeamList);
  // A list whose members are not in the store counts as empty, and the step is left out.
  const member = list && hand.pick(state().teamLists[list.jid]?.data ?? []);
  if (!member) return undefined;
  void dispatch(attempt(() => TeamListManager.promoteToManagerAssistant(list.jid, member.jid)));
  return `makes ${member.username} an assistant on "${list.name}"`;
};

const apply: Step = (hand) => {
  const list = fileFor(hand, 'view', isTeamList);
  const set = hand.pick(Object.values(myGroups(state())).filter((one) => mayDo(state(), one, 'manage_membership')));
  if (!list || !set) return undefined;
  void dispatch(applyTo(set.jid, list, { isOpen: () => false, show: () => {} }));
  return `puts the people of "${list.name}" into ${set.name}`;
};

/**
 * `change` stands here twice, so an even pick takes it two times out of five.
 */
export const teamLists: Step[] = [create, change, change, promote, apply];
