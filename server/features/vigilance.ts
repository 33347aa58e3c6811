import { item, publish, sessionsOf } from '../push';
import type { Feature } from '../routing';
import type { Jid, World } from '../world';

/** "pending" asks a lone worker for a sign of life, "no-response" says that it is overdue; anything else is all well. */
export const setVigilance = (world: World, user: Jid, state: string) => {
  world.sets.get(user)!.vigilanceState = state;
  publish(sessionsOf(world, [user]), 'ostrevan:vigilance', item(`vigilance:${user}`, JSON.stringify({ state })));
};

export const vigilance: Feature = {
  routes: { 'POST /vigilance/checkin': ({ world, user }) => setVigilance(world, user, 'active') },
};
