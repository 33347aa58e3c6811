/*
 * Creates, links, copies and ends groups and incidents. A handler first finds its set with setFor
 * or its department with mayCreate, which refuse before anything has changed, and then leaves the
 * change to the functions of sets. Routes made by withTwin have a second form that runs as a task,
 * and cloning runs as a task too.
 */
import { later, withTwin } from './tasks';
import { item, publish, sessionsOf } from '../push';
import { holds, mayDo } from '../roles';
import { isTexts, json, refuse, text, type Call, type Feature } from '../routing';
import { changeProfile, createSet, deactivate, groupsOf, membersOf, recordLifecycle, setMembers } from '../sets';
import { lendResources } from '../sharing';
import { element } from '../xml';
import { kindOf, type Jid, type SetRecord, type World } from '../world';

/** The active group or incident that a field names; refuses where the user lacks the right to do this with it. */
export const setFor = ({ world, user, fields }: Call, field: string, action?: string): SetRecord => {
  const jid = text(fields, field);
  const set = world.sets.get(jid);
  // A set that has ended remains in world.sets with active off, so it needs the same answer as an
  // unknown jid.
  if (!set?.active) return refuse('There is no such group or incident');
  if (action && !mayDo(world, user, jid, action)) refuse(`You may not do this in ${set.name}`);
  return set;
};

/**
 * Gives back the department in which the right was checked, so that callers pass on this very one
 * as the owner. For a group the right is agency.create_group.
 */
const mayCreate = ({ world, user, fields }: Call, kind: 'group' | 'incident') => {
  const dept = text(fields, 'dept');
  if (!holds(world, user, dept, 'dept', `agency.create_${kind}`)) refuse(`You may not create ${kind}s in this department`);
  return dept;
};

/**
 * A name of blanks alone is trimmed to nothing and refused, before createSet is called.
 */
const nameIn = (fields: URLSearchParams) => text(fields, 'name').trim() || refuse('A name is needed');

/** Copies who has which place in a group; those who lead the incident keep the places that they have from it. */
const copyMembers = (world: World, from: Jid, to: Jid) => {
  // Read after createSet has given the leaders of the incident their places. Without this check,
  // somebody who is incident-manager here and member in the old group would be set back to member.
  const present = world.members.get(to)!;
  // Places that begin with incident- come from the old group's own incident and mean nothing in
  // another one, so they are not copied.
  const members = [...world.members.get(from)!].filter(([user, affiliation]) => !present.has(user) && !affiliation.startsWith('incident-'));
  setMembers(world, to, new Map(members));
};

const end = (call: Call, field: string) => {
  // Both ways end in deactivate. The field decides which right is needed and which word the
  // lifecycle keeps: "t" asks for archive and records archived, anything else asks for delete and
  // records deleted.
  const archives = call.fields.get('archive') === 't';
  const { jid } = setFor(call, field, archives ? 'archive' : 'delete');
  recordLifecycle(call.world, jid, call.user, archives ? 'archived' : 'deleted');
  deactivate(call.world, jid);
};

/** Groups and incidents from their creation to their end. */
export const groups: Feature = {
  routes: {
    'POST /api/groups/create': (call) => {
      const dept = mayCreate(call, 'group');
      return { result: createSet(call.world, 'group', { name: nameIn(call.fields), deptOwner: dept }, call.user) };
    },
    'POST /api/incidents/create': (call) => {
      const dept = mayCreate(call, 'incident');
      return { result: createSet(call.world, 'incident', { name: nameIn(call.fields), deptOwner: dept }, call.user) };
    },
    ...withTwin('POST /api/incidents/create_group', (call) => {
      const { jid, deptOwner } = setFor(call, 'jid', 'manage_membership');
      return { result: createSet(call.world, 'group', { name: nameIn(call.fields), deptOwner, incident: jid }, call.user) };
    }),

    // The group becomes the first one of an incident that has its name.
    ...withTwin('POST /api/incidents/convert_group', (call) => {
      const { world, user } = call;
      const group = setFor(call, 'jid', 'manage');
      const deptOwner = mayCreate(call, 'incident');
      // A group has at most one incident. This must come before createSet, or a refused conversion
      // would leave an empty incident behind.
      if (group.incident) refuse(`${group.name} belongs to an incident already`);
      const incident = createSet(world, 'incident', { name: group.name!, deptOwner }, user);
      changeProfile(world, group.jid, { incident: incident.jid });
      lendResources(world, group);
      return { result: incident };
    }),

    ...withTwin('POST /api/incidents/add_group_copy', (call) => {
      // The copy belongs to the department of the incident, not to that of the group, and the user
      // must manage both.
      const { jid, deptOwner } = setFor(call, 'incident_jid', 'manage');
      const group = setFor(call, 'group_jid', 'manage');
      const copy = createSet(call.world, 'group', { name: group.name!, deptOwner, incident: jid }, call.user);
      copyMembers(call.world, group.jid, copy.jid);
      return { result: copy };
    }),

    // Its groups come along, the people do not.
    'POST /api/incidents/clone_incident': (call) => {
      const { world, user } = call;
      // Rights are checked before the task starts, so a refusal answers the request itself. The
      // name is taken now as well: "Gas Leak" becomes "Gas Leak (copy)" even if it is renamed
      // meanwhile.
      const { jid, name, deptOwner } = setFor(call, 'incident_jid', 'manage');
      return later(world, () => {
        const incident = createSet(world, 'incident', { name: `${name} (copy)`, deptOwner }, user);
        for (const group of groupsOf(world, jid)) {
          createSet(world, 'group', { name: group.name!, deptOwner, incident: incident.jid, is_imt: group.is_imt }, user);
        }
        return { result: incident };
      });
    },

    'POST /api/groups/deactivate': (call) => end(call, 'group'),
    'POST /api/incidents/deactivate': (call) => end(call, 'jid'),

    'POST /api/groups/groupmode/set': (call) => {
      const mode = text(call.fields, 'mode');
      if (mode !== 'tactical' && mode !== 'normal') refuse('There is no such mode');
      // The argument is worked out first, so a missing right refuses before changeProfile runs.
      changeProfile(call.world, setFor(call, 'group', 'manage').jid, { mode });
    },

    // Nobody's telephone rings here; the rights and the recipients are checked all the same.
    'POST /api/groups/summon': ({ world, user, fields }) => {
      const recipients = json<Jid[]>(text(fields, 'recipients'), isTexts);
      for (const jid of recipients) {
        // The right is named after the kind of each recipient, such as groups.send_sms. One
        // recipient without it refuses the whole request.
        const kind = kindOf(jid);
        if (!world.settings.use_twilio || !holds(world, user, jid, kind, `${kind}s.send_sms`))
          refuse('You may not send text messages to this group');
      }
    },

    // Asks the phones of the members to report where they are, now.
    'POST /api/groups/demand_location': ({ world, user, fields }) => {
      for (const jid of json<Jid[]>(text(fields, 'data'), isTexts)) {
        // Any place in the group is enough; no right to manage it is needed.
        if (!world.members.get(jid)?.has(user)) refuse('You are no member of this group');
        publish(sessionsOf(world, membersOf(world, jid)), 'ostrevan:loc', item('report', element('report', { xmlns: 'ostrevan:loc' })));
      }
    },
  },
};
