/*
 * Stores what a session wants to follow and takes in positions of devices. Subscribing replaces
 * the session's earlier subscriptions, sets a new expiry and answers with the present state of
 * what was asked for. Both location routes end in report: one always uses the session's own
 * device, the other a device named in the request, which must belong to the user.
 */
import { departmentOf, ofMembers, report } from '../presence';
import { isRecord, isRecords, isTexts, json, refuse, text, type Feature } from '../routing';
import { bare, kindOf, type Jid, type World } from '../world';

const EXPIRES_SECONDS = 600;

/**
 * Another person's own id passes neither of the first two tests unless world.members has the user
 * under it; people are normally followed through a shared set.
 */
const maySee = (world: World, user: Jid, set: Jid) =>
  set === user ||
  world.members.get(set)?.has(user) ||
  (kindOf(set) === 'dept' && world.directory[set]?.rights.includes('location_tracking'));

/**
 * The category 'integration:weather:location_external' looks in world.feeds.weather and keeps
 * items that share at least one id with groups. Ids are compared as texts, so 7 matches '7'.
 * Another type or an unknown integration gives an empty list.
 */
const feed = (world: World, category: string, groups: string[]) => {
  const [, integration, type] = category.split(':');
  const items = type === 'location_external' ? (world.feeds[integration] ?? []) : [];
  return items.filter(({ feed_ids }) => feed_ids.some((id) => groups.includes(String(id))));
};

export const subscriptions: Feature = {
  routes: {
    // JSON, whatever its content type says.
    'POST /api/session/subscribe': ({ world, session, user, body }) => {
      // initial is split off because every remaining key is taken for a category and must hold a
      // list of texts.
      const { initial, ...wanted } = json<Record<string, unknown>>(body);
      const asked = Object.entries(wanted).map(([category, values]): [string, string[]] => {
        if (!isTexts(values)) return refuse(`"${category}" is no list of texts`);
        // Sets that the user may not see are left out without an error. The shortened list is what
        // gets stored and sent back, so the client can tell what it is following.
        return [category, category === 'presence' || category === 'location' ? values.filter((set) => maySee(world, user, set)) : values];
      });
      session.subscriptions = Object.fromEntries(asked);
      session.subscribedUntil = Date.now() + EXPIRES_SECONDS * 1000;

      const { presence = [], location = [], ext_loc_metadata = [] } = session.subscriptions;
      const present = ofMembers(world, world.presences, presence);
      return {
        current: {
          presence: Object.fromEntries(present.map(([device, value]) => [device, { presence: value, dept: departmentOf(world, device) }])),
          // Who is offline has left the maps. A device that is just coming gets its own place.
          location: Object.fromEntries(
            ofMembers(world, world.positions, location).filter(
              ([device]) => world.presences.has(device) || device === `${user}/${session.resource}`,
            ),
          ),
          ext_loc_metadata: world.metadata.filter(({ id }) => ext_loc_metadata.includes(id)),
          ...Object.fromEntries(
            asked.flatMap(([category, groups]) => (category.startsWith('integration:') ? [[category, feed(world, category, groups)]] : [])),
          ),
        },
        subscriptions: session.subscriptions,
        expires_seconds: EXPIRES_SECONDS,
      };
    },

    'POST /api/session/own_location': ({ world, session, user, body }) =>
      report(world, `${user}/${session.resource}`, [json<Record<string, unknown>>(body)]),

    'POST /api/session/location': ({ world, user, fields }) => {
      const {
        full_jid,
        locations = [],
        historical,
      } = json<{ full_jid: string; locations?: Record<string, unknown>[]; historical?: boolean }>(
        text(fields, 'geoloc'),
        (value) => isRecord(value) && typeof value.full_jid === 'string' && isRecords(value.locations ?? []),
      );
      if (bare(full_jid) !== user) refuse('This is the position of somebody else');
      report(world, full_jid, locations, historical);
    },
  },
};
