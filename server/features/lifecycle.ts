/*
 * Moves the deletion deadline of an inactive group or incident, and lists the events kept for one
 * to those who belong to it. An extension has to pass the checks on the stored lifecycleStatus
 * before anything is written; then it goes into the event record and, as a new lifecycleStatus,
 * into the profile.
 */
import { setFor } from './groups';
import { affiliationOf } from '../roles';
import { refuse, type Feature } from '../routing';
import { changeProfile, recordLifecycle } from '../sets';

const DAY = 24 * 60 * 60 * 1000;

/** What becomes of groups and incidents that nobody uses. */
export const lifecycle: Feature = {
  routes: {
    'POST /api/lifecycle/extend': (call) => {
      const { world, user } = call;
      const { jid, name, lifecycleStatus, deptOwner } = setFor(call, 'jid', 'manage');
      const days = world.sets.get(deptOwner!)?.lifecyclePolicy?.inactive_extend_days;
      if (lifecycleStatus?.state !== 'inactive') return refuse(`${name} is in use`);
      if (!days || !lifecycleStatus.extensions_remaining) return refuse(`The deadline of ${name} cannot be moved again`);
      // The extension is added to the days still left: with 5 left and a policy of 30, the new
      // deadline is 35 days from now.
      const days_remaining_to_delete = (lifecycleStatus.days_remaining_to_delete ?? 0) + days;
      const extensions_remaining = lifecycleStatus.extensions_remaining - 1;
      const extended_until = new Date(Date.now() + days_remaining_to_delete * DAY).toISOString();
      recordLifecycle(world, jid, user, 'inactive_extended', { extension_days: days, extended_until });
      changeProfile(world, jid, { lifecycleStatus: { ...lifecycleStatus, days_remaining_to_delete, extensions_remaining } });
      return { extended_until, extensions_remaining };
    },

    'POST /api/lifecycle/events': (call) => {
      const { jid, name } = setFor(call, 'entity_jid');
      if (affiliationOf(call.world, call.user, jid) === 'none') refuse(`You are no member of ${name}`);
      return { items: call.world.events.get(jid) };
    },
  },
};
