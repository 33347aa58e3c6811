/*
 * Calls the server's route for items directly, without a network, on a sample world that has been
 * enlarged, and keeps the replies as JSON texts. All of them come from the same world, so they fit
 * together.
 */
import { items } from '../../server/features/items';
import { enlarge } from '../../server/large';
import type { Call } from '../../server/routing';
import { createSampleWorld } from '../../server/sample';

/** What the server answers to a client of a large organisation, as texts. */
export const largeAnswers = () => {
  const world = createSampleWorld('localhost');
  enlarge(world);
  const ask = (fields: Record<string, string>) => {
    // The cast hides that a call has only these three fields here; the route must get by with
    // them.
    const call = { world, user: 'alice@localhost', fields: new URLSearchParams(fields) } as Call;
    return JSON.stringify({ success: true, ...(items.routes!['POST /api/requestItems'](call) as object) });
  };
  const groups = [...world.sets.values()].filter(({ type }) => type === 'group');
  // One question covers all groups, with an entry for each under its jid.
  const query = (terms: (rootNodeId: number) => object) =>
    ask({ q: JSON.stringify(Object.fromEntries(groups.map(({ jid, rootNodeId }) => [jid, terms(rootNodeId!)]))) });
  return {
    logIn: ask({ login: 'true' }),
    roster: ask({ q: JSON.stringify({ 'd1@agency.localhost': { affiliates: 1 } }) }),
    members: query(() => ({ affiliates: 1, invites: 1 })),
    files: query((node) => ({ [`files(nodeId=${node},recursive)`]: 1, containerTimestamp: 1 })),
  };
};

export type Answers = ReturnType<typeof largeAnswers>;
