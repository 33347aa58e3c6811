/*
 * Lets a test change the running server from outside. A POST to /dev/ with a name from `actions`
 * runs that function on the world with the JSON body as its wish. Some actions work at once, on
 * open sessions or through functions that other features use; others only leave something in the
 * world, such as a fault, a pace or the unreachable state. The middleware from `mount` reads that
 * at each later request, and breaks it off, answers it with an error, slows it down or lets it
 * through.
 */
import type { Response } from 'express';
import { setTimeout as sleep } from 'node:timers/promises';
import { say } from './chat';
import { endAccessTokens } from './logIn';
import { setVigilance } from './vigilance';
import { dice } from '../dice';
import { report, setPresence } from '../presence';
import { json, refuse, type Feature, type OpenCall } from '../routing';
import { changeProfile, setInvite, setMembers } from '../sets';
import { chatTime, now, plant, type Drawing, type Fault, type Jid, type Session, type World } from '../world';

type Wish = { user?: string; set?: Jid } & Record<string, unknown>;

const jidOf = (world: World, { user }: Wish) => {
  const jid = `${user}@${world.domain}`;
  return world.sets.has(jid) ? jid : refuse(`There is no user "${user}"`);
};
/** The device that the server plays for a colleague who has not signed in. */
const deviceOf = (world: World, wish: Wish) => `${jidOf(world, wish)}/hh.${wish.user}`;

const sessions = (world: World, wish: Wish): Session[] => {
  const wanted = wish.user ? jidOf(world, wish) : undefined;
  return [...world.sessions.values()].filter(({ user }) => !wanted || user === wanted);
};

const cut = ({ socket, videoSocket }: Session) => {
  socket?.terminate();
  videoSocket?.destroy();
};

/** Lays the wished fields over a record; null takes one out. */
const change = (record: Record<string, unknown>, wish: Wish) => {
  for (const [field, value] of Object.entries(wish)) {
    if (value === null) delete record[field];
    else record[field] = value;
  }
};

/** By name; each takes a record. "user" is a name without domain; where it is missing, everybody is meant. */
const actions: Record<string, (world: World, wish: Wish) => object | void> = {
  drop: (world, wish) => sessions(world, wish).forEach(cut),
  silence: (world, wish) =>
    sessions(world, wish).forEach(({ fallSilent, videoSocket }) => {
      fallSilent?.();
      // Unlike `cut`, this leaves the video connection open: nothing more is read from it, and
      // what is written stays in memory.
      videoSocket?.pause().cork();
    }),
  endSessions: (world, wish) => sessions(world, wish).forEach(({ id }) => world.sessions.delete(id)),
  endAccessTokens,
  unreachable: (world, { unreachable }) => {
    // Only a literal true switches this on; all else switches it off. The wish's user plays no
    // part: everybody's connections are cut.
    world.isUnreachable = unreachable === true;
    if (world.isUnreachable) sessions(world, {}).forEach(cut);
  },
  // One request is hit unless the wish brings its own `times`, which comes later and wins.
  spoil: (world, wish) => void world.faults.push({ times: 1, ...wish } as Fault),
  push: (world, { frame, frames = [frame], ...wish }) =>
    sessions(world, wish).forEach(({ send }) => (frames as unknown[]).forEach((one) => send?.(String(one)))),

  write: (world, wish) => {
    const { set = '', text = '' } = wish;
    return say(world, deviceOf(world, wish), { target: set, text: String(text), delay: chatTime(), broadcast: wish.broadcast === true });
  },
  /** So many messages at once, of two people in turn. */
  talk: (world, { set, count }) => {
    for (let number = 1; number <= Number(count); number++) {
      // Each seventh message is long: of 14, number 7 is Bob's and number 14 is Grace's.
      const text = number % 7 ? `Message ${number}` : `Message ${number}, with enough words in it to need a second line on most phones.`;
      actions.write(world, { user: number % 2 ? 'bob' : 'grace', set, text });
    }
  },
  // The text opens with what `say` looks for to begin a call. It comes after the wish, so a text
  // in the wish is lost.
  emergency: (world, wish) => actions.write(world, { ...wish, text: '(~)EMERGENCY| Emergency Alert' }),
  walk: (world, wish) => report(world, deviceOf(world, wish), [wish]),
  appear: (world, wish) => setPresence(world, deviceOf(world, wish), String(wish.presence)),
  join: (world, wish) => setMembers(world, String(wish.set), new Map([[jidOf(world, wish), String(wish.affiliation)]])),
  /** So many people of the large organisation come into a set and are on their way, and its map is full of drawings. */
  crowd: (world, { set, people, drawings }) => {
    // A fixed seed gives the same crowd for the same numbers, as long as the calls of `near` keep
    // their order.
    const random = dice(3);
    // `near(52.378, 0.02)` lies from 52.368 up to just below 52.388.
    const near = (place: number, spread: number) => place + (random() - 0.5) * spread;
    const names = Array.from({ length: Number(people) }, (_, index) => `p${index + 1}`);
    // `jidOf` refuses a person who does not exist while the map is being built, so nobody has
    // joined by then.
    setMembers(world, String(set), new Map(names.map((user) => [jidOf(world, { user }), 'member'])));
    for (const user of names) {
      actions.appear(world, { user, presence: 'online' });
      actions.walk(world, { user, lat: near(52.378, 0.02), lon: near(4.909, 0.02), speed: 1, bearing: 90 });
    }
    const board = world.sets.get(String(set))!.map!;
    const origin = { publisher: jidOf(world, { user: 'bob' }), creator: '', timestamp: now(), created_timestamp: now() };
    const drawn = Array.from({ length: Number(drawings) }, (_, index): [string, Drawing] => {
      const [lon, lat] = [near(4.909, 0.02), near(52.378, 0.02)];
      const line = [0, 1, 2, 3].map((step) => `${lon + step / 10_000},${near(lat, 0.0003)}`).join(' ');
      const properties = '<properties><type>pen</type><color>E33C3C</color><lineWidth data_type="int">4</lineWidth></properties>';
      const feature = `<feature xmlns="ostrevan:wb"><linestring><coordinates>${line}</coordinates>${properties}</linestring></feature>`;
      return [`d${index}`, { feature, ...origin }];
    });
    world.drawings.set(board, new Map(drawn));
  },
  /** A new folder with so many files in it; who is signed in already does not see it. */
  fill: (world, { set = '', name, count }) => {
    const photo = { type: 'image/jpeg', uri: 'f/quay.png' };
    const children = Array.from({ length: Number(count) }, (_, index) => ({ ...photo, name: `Photo ${index + 1}.jpg` }));
    const bob = jidOf(world, { user: 'bob' });
    plant(world, [{ name: String(name), type: 'folder', children }], set, world.sets.get(set)!.rootNodeId!, bob);
  },
  /** The server is about to end a set in which nothing happens. */
  neglect: (world, { set }) =>
    changeProfile(world, String(set), {
      lifecycleStatus: { state: 'inactive', last_activity_at: now(), days_remaining_to_delete: 3, extensions_remaining: 2 },
    }),
  invite: (world, wish) => setInvite(world, String(wish.set), jidOf(world, wish), 'pending'),

  vigilance: (world, wish) => setVigilance(world, jidOf(world, wish), String(wish.state)),

  preLogin: (world, wish) => change(world.preLogin, wish),
  settings: (world, wish) => change(world.settings, wish),
  capabilities: (world, wish) => change(world.capabilities, wish),
  // `void` makes the action give nothing, so that the route answers with an empty object and not
  // with the number.
  taskTime: (world, { milliseconds }) => void (world.taskTime = Number(milliseconds)),

  tokenTimes: (world, wish) => change(world.tokenTimes, wish),

  uploadProxy: (world, { entryPoint }) => void (world.uploadProxy = entryPoint as string | undefined),
  pace: (world, { milliseconds }) => void (world.pace = Number(milliseconds)),
  cut: (world) => world.transfers.forEach((connection) => connection.destroy()),
  received: ({ received }) => ({ received }),
  /** What people have written, by the address of each record. */
  written: ({ sets, objects, messages, drawings }) => {
    const texts: Record<string, string> = {};
    for (const [jid, { name, notes, data, bookmark_url }] of [...sets, ...objects])
      texts[jid] = JSON.stringify([name, notes, data, bookmark_url]);
    // A private message is stored under both ends and so comes twice, but its id makes both one
    // entry.
    for (const { id, body } of [...messages.values()].flat()) texts[`message ${id}`] = body;
    for (const [board, drawn] of drawings) for (const [id, { feature }] of drawn) texts[`${id} on ${board}`] = feature;
    return { texts };
  },
};

const TRANSFER = /^\/api\/objects\/(upload|dl|get_best_image|renderImage|snapshot)/;

/** Hands on each piece of an answer when its time has come. */
const slowDown = (response: Response, pace: number) => {
  const [write, end] = [response.write.bind(response), response.end.bind(response)] as ((piece?: unknown) => unknown)[];
  let last: Promise<unknown> = Promise.resolve();
  // The false tells a writer to wait for `drain`, which comes when the piece has been handed on.
  // With a pace of 100, three pieces written together leave after about 100, 200 and 300
  // milliseconds.
  response.write = (piece: unknown) => {
    last = last
      .then(() => sleep(pace))
      .then(() => {
        write(piece);
        response.emit('drain');
      });
    return false;
  };
  // Waits for the pieces still queued. An answer that comes in a single `end` is not held up here
  // at all.
  response.end = (piece?: unknown) => {
    void last.then(() => end(piece));
    return response;
  };
};

/** Only for tests: it lets anybody do anything. */
export const controls: Feature = {
  mount: (app, world) => {
    // `spoil` adds to this same array, so it must be changed in place and never replaced.
    const { faults } = world;
    // Express runs this only for routes registered after it.
    app.use(async (request, response, next) => {
      // The controls stay reachable even while the server plays dead; otherwise no test could
      // bring it back.
      if (request.path.startsWith('/dev/')) return next();
      const fault = faults.find(({ path }) => (path.endsWith('*') ? request.path.startsWith(path.slice(0, -1)) : path === request.path));
      // Counted down before the first `await`, so two requests at once cannot both use the last
      // turn. With `times: 2` the second match removes the fault.
      if (fault) fault.times -= 1;
      if (fault && fault.times <= 0) faults.splice(faults.indexOf(fault), 1);
      // Status 0 stands for no answer at all.
      if (world.isUnreachable || fault?.status === 0) return void request.socket.destroy();
      // A fault without a status does not stop the request: its delay and loss are left in
      // `response.locals`, where later handlers can read them.
      if (fault?.status === undefined) {
        Object.assign(response.locals, { delay: fault?.delay, isLost: fault?.isLost });
        if (TRANSFER.test(request.path)) {
          world.transfers.add(request.socket);
          response.on('close', () => world.transfers.delete(request.socket));
          if (world.pace) await sleep(world.pace);
          if (world.pace && request.method === 'GET') slowDown(response, world.pace);
        }
        return next();
      }
      await sleep(fault.delay ?? 0);
      response.status(fault.status).json({ success: false, reason: fault.reason ?? 'The test wants it so' });
    });
  },
  open: {
    'POST /dev/:action': ({ world, request, body }: OpenCall) => {
      const action = actions[String(request.params.action)] ?? refuse('There is no such control');
      return action(world, json(body)) ?? {};
    },
  },
};
