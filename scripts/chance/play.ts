/*
 * Plays random runs of three phones against a test server, and tells what is wrong at the end. In
 * each step a phone either does a deed in its app or meets with a fault, many of which end some
 * steps later. Then all faults are lifted, the phones send what still waits, and each is compared
 * with a new phone of the same person, and with itself after a restart. The draws depend on the
 * seed and the step number, but requests and pauses take real time, so two runs with one seed may
 * still differ. The exit code tells whether all seeds went well.
 */
import { setTimeout as sleep } from 'node:timers/promises';
import { parseArgs } from 'node:util';
import { dice } from '../../server/dice';
import { startServer, type TestServer } from '../testing/server';
import type { Hand } from './app/hand';
import { compare } from './compare';
import type { Trouble } from './line';
import { createDevice, loadApp, startApp, type Device, type RunningApp } from './phone';
import { createWords, type Words } from './words';

const PEOPLE = ['alice', 'bob', 'grace'];
/**
 * Those who have a phone of their own are among the guests, so one account can be in use on two
 * phones at once.
 */
const GUESTS = ['carol', 'frank', 'alice', 'bob', 'grace'];

type Run = Awaited<ReturnType<typeof loadApp>>;
type Wish = {
  seed: number;
  steps: number;
  features?: string[];
  faults?: string[];
  /**
   * The steps to carry out; the others are passed over, though faults that are due still end in
   * them.
   */
  only?: Set<number>;
  logs?: boolean;
  tell: (line: string) => void;
};

/** So long nothing moves any more. */
const QUIET = 1500;
/**
 * The longest time in milliseconds that `rest` waits before it complains.
 */
const PATIENCE = 60_000;

const title = (name: string) => name[0].toUpperCase() + name.slice(1);

const createLuck = (seed: number) => {
  const random = dice(seed);
  // With three entries, 0.7 gives index 2. An empty list gives undefined, which callers have to
  // expect.
  return { random, pick: <T>(from: readonly T[]): T | undefined => from[Math.floor(random() * from.length)] };
};
type Luck = ReturnType<typeof createLuck>;

/** A phone with the person who uses it now. */
const createPhone = (device: Device, run: Run, person: string, seed: number) => {
  let app: RunningApp | undefined;
  let changed = 0;
  const accounts = new Set([person]);
  // The return that is under way. Calls that come meanwhile share it, so that two sign-ins do not
  // run at once, and it is cleared at the end so that the next call looks afresh.
  let back: Promise<void> | undefined;
  const comeBack = async () => {
    // A shut-out app may still show itself as signed in. Signing out comes first, so that the next
    // line can find the log-in page.
    if (device.isShutOut && app && !app.state().initialLogin) await app.signOut();
    if (app && app.state().route === '/login' && app.state().initialLogin) await app.signIn(phone.person);
  };
  const phone = {
    device,
    accounts,
    person,
    app: () => app,
    start: async () => {
      // Each start begins again with the same seed, so a restarted app gets the same row of
      // tosses.
      const luck = createLuck(seed);
      app = startApp(device, run);
      // `rest` measures from this moment how long the app has been quiet.
      app.watch(() => (changed = performance.now()));
      await app.start(() => luck.random() < 0.5);
    },
    kill: () => {
      app?.kill();
      app = undefined;
    },
    signIn: async (name: string) => {
      // The name is set before the sign-in is tried. If that fails, `comeBack` goes on with the
      // new person, and `settle` still knows that the account was used here.
      accounts.add((phone.person = name));
      await app!.signIn(name);
    },
    /** Whoever finds the log-in page signs in again, and whoever has changed the password on another phone signs out for it. */
    comeBack: () => (back ??= comeBack().finally(() => (back = undefined))),
    stay: async (until: () => boolean) => {
      while (!until()) {
        await phone.comeBack();
        await sleep(100);
      }
    },
    // Being connected is not enough: during a change of person, the app may still be signed in as
    // the one before.
    isThere: () => !!app?.isConnected() && app.me() === phone.person,
    /** Waits until everything has gone out and nothing moves any more. */
    rest: async () => {
      const end = performance.now() + PATIENCE;
      // Raises the app's `online` event, as if a network had just been found.
      device.line.returned.emit();
      for (;;) {
        await phone.stay(() => phone.isThere() || performance.now() > end);
        const waits = phone.isThere() ? await app!.whatWaits() : ['the log-in'];
        // Quiet needs both: no request open on the line, and no change in the app for 1500 ms.
        // After a change at 10.0 s, rest comes after 11.5 s at the earliest.
        const isQuiet = device.line.requests.size === 0 && performance.now() - changed > QUIET;
        if (waits.length === 0 && isQuiet) return [];
        if (performance.now() > end) return [`${device.name} never comes to rest: ${waits.join(', ') || 'it goes on asking'}`];
        await sleep(100);
      }
    },
  };
  return phone;
};
type Phone = ReturnType<typeof createPhone>;

/** Gives what happens, and how it ends; it ends by itself after some steps, or with the play. */
type Fault = (phone: Phone, luck: Luck, server: TestServer) => { text: string; end?: () => unknown };

const trouble =
  (kind: Trouble, text: string): Fault =>
  ({ device }, { random }) => {
    // One to four requests: 0.6 gives 1 + 2 = 3. Such a fault has no `end`, because the line uses
    // it up by itself.
    const times = 1 + Math.floor(random() * 4);
    device.line.addTrouble(kind, times);
    return { text: `${text} (${times})` };
  };

/**
 * The keys are also the names that the `faults` option takes.
 */
const FAULTS: Record<string, Fault> = {
  late: trouble('late', 'waits long for answers'),
  lost: trouble('lost', 'sends what does not arrive'),
  unanswered: trouble('unanswered', 'gets no answers'),
  refused: trouble('refused', 'is refused'),
  broken: trouble('broken', 'finds the server out of order'),
  foreign: trouble('foreign', 'talks to a hotel'),
  ended: (phone, _, server) => {
    void server.control('endSessions', { user: phone.person });
    return { text: 'loses the log-in' };
  },
  dropped: (phone, _, server) => {
    void server.control('drop', { user: phone.person });
    return { text: 'loses the socket' };
  },
  watched: (phone, { pick }, server) => {
    const state = pick(['pending', 'no-response', 'active'])!;
    void server.control('vigilance', { user: phone.person, state });
    return { text: `works alone: ${state}` };
  },
  silent: (phone, _, server) => {
    void server.control('silence', { user: phone.person });
    return { text: 'hears nothing any more' };
  },
  tunnel: ({ device }, { random }) => {
    // In two cases out of five the line merely falls silent; otherwise open requests and sockets
    // break off at once.
    const silently = random() < 0.4;
    device.line.lose(silently);
    return { text: `is in a tunnel${silently ? ', and does not notice' : ''}`, end: () => device.line.restore() };
  },
  restart: (phone) => {
    phone.kill();
    return { text: 'is switched off', end: phone.start };
  },
  clock: ({ device }, { random }) => {
    // Between two hours behind and two hours ahead: 0.75 gives one hour, told as 60 minutes, and
    // 0.25 gives -60.
    device.ahead = Math.round((random() - 0.5) * 4 * 3_600_000);
    return { text: `has a clock that is ${Math.round(device.ahead / 60_000)} minutes ahead`, end: () => (device.ahead = 0) };
  },
  neglect: (phone, { pick }, server) => {
    // Without an app or without groups nothing is picked, and the empty object leaves `jid`
    // undefined.
    const { jid, name } = pick(Object.values(phone.app()?.state().groups ?? {})) ?? {};
    if (jid) void server.control('neglect', { set: jid });
    return { text: jid ? `hears that ${name} is to be ended for want of use` : 'hears nothing of its groups' };
  },
  guest: (phone, { pick }) => {
    const guest = pick(GUESTS.filter((name) => name !== phone.person))!;
    const change = async (name: string) => {
      await phone.app()?.signOut();
      await phone.signIn(name);
    };
    // Kept for the end of the fault, since `signIn` replaces `phone.person` with the guest.
    const { person } = phone;
    void change(guest);
    return { text: `is ${title(guest)}'s now`, end: () => change(person) };
  },
};

const deed = (phone: Phone, features: string[] | undefined, luck: Luck, hand: Pick<Hand, 'word' | 'release' | 'tell'>) => {
  const app = phone.app();
  // Somebody has to be signed in, and it has to be the person whom the phone belongs to now.
  if (!app || app.me() !== phone.person || app.state().initialLogin) return undefined;
  const feature = luck.pick(Object.keys(app.STEPS))!;
  const step = luck.pick(app.STEPS[feature])!;
  // Checked only after both draws, so that a choice of features leaves out deeds but does not put
  // others in their place.
  if (features && !features.includes(feature)) return undefined;
  return step({ ...luck, ...hand });
};

/** Waits until what has just been typed is in the account's database. */
const notedDown = async (phone: Phone, words: Words) => {
  let typed: number;
  do {
    // Counted before the wait: if more has been typed by the time the app has noted everything
    // down, another round is needed.
    typed = words.count();
    await sleep(500);
    await phone.app()?.noted();
  } while (words.count() > typed);
};

/** Plays a whole run, and gives what was not right in the end. */
const play = async ({ seed, steps, features, faults, only, logs, tell: write }: Wish): Promise<string[]> => {
  const began = performance.now();
  const tell = (text: string) => write(`${((performance.now() - began) / 1000).toFixed(1).padStart(6)}  ${text}`);
  const wrong: string[] = [];
  const uncaught = (error: unknown) => {
    // So ends what an app was doing with its database when it was killed.
    if ((error as Error)?.name !== 'InvalidStateError') wrong.push(`Nobody catches ${error instanceof Error ? error.stack : error}`);
  };
  // With this listener a rejection that nobody handles is collected as a finding, where Node would
  // by default end the process.
  process.on('unhandledRejection', uncaught);
  const words = createWords();
  const [server, run] = await Promise.all([startServer(), loadApp()]);
  const create = (name: string, person: string) => {
    const log = (text: string) => {
      if (logs) tell(`            ${name} notes: ${text}`);
      // The server and the line fail all the time; the app itself must not.
      if (/^(Nobody catches|(Type|Reference|Range|Syntax)Error)/.test(text)) wrong.push(`${name}: ${text}`);
    };
    return createPhone(createDevice(name, server.address, words.heard, log), run, person, seed);
  };
  const phones = PEOPLE.map((person) => create(`${title(person)}'s phone`, person));
  try {
    for (const phone of phones) {
      await phone.start();
      await phone.signIn(phone.person);
    }
    // The first step waits for this, so that the run does not begin in the middle of signing in.
    await Promise.all(phones.map((phone) => phone.rest()));

    const ends: { phone: Phone; at: number; end: () => unknown }[] = [];
    const endFaults = async (step: number) => {
      // `filter` gives a new array, so entries can be taken out of `ends` inside the loop.
      for (const one of ends.filter(({ at }) => at <= step)) {
        ends.splice(ends.indexOf(one), 1);
        tell(`      ${one.phone.device.name} is well again`);
        await one.end();
      }
    };
    for (let step = 1; step <= steps; step++) {
      // Each step has luck of its own: seed 7 and step 3 give 70003. Leaving steps out with `only`
      // therefore does not shift the draws of the others. Up to 10,000 steps, neighbouring seeds
      // do not share a number.
      const luck = createLuck(seed * 10_000 + step);
      const phone = luck.pick(phones)!;
      const isFault = luck.random() < 0.2;
      const pause = luck.random() * 900;
      const isBusy = () => ends.some((one) => one.phone === phone);
      const note = (text: string) => tell(`${String(step).padStart(4)}  ${phone.device.name}: ${text}`);
      await endFaults(step);
      if (only && !only.has(step)) continue;
      if (isFault) {
        const kind = luck.pick(Object.keys(FAULTS))!;
        // A phone gets no further fault while one that has an `end` still lasts. Faults without an
        // `end` do not make it busy.
        if (isBusy() || (faults && !faults.includes(kind))) continue;
        // What has been typed must be in the database before the app is killed, or the words would
        // be missed at the end although no phone could still send them.
        if (kind === 'restart') await notedDown(phone, words);
        const { text, end } = FAULTS[kind](phone, luck, server);
        note(text);
        // A fault from step 10 ends between step 12 and step 23; a draw of 0.5 gives 10 + 2 + 6 =
        // 18.
        if (end) ends.push({ phone, end, at: step + 2 + Math.floor(luck.random() * 12) });
      } else {
        const done = deed(phone, features, luck, { word: words.create, release: words.release, tell: note });
        // No deed may mean that the phone stands at the log-in page. During a fault it is left
        // alone, since the fault's end brings it back.
        if (!done && !isBusy()) void phone.comeBack();
        if (!done) continue;
        note(`${title(phone.person)} ${done}`);
      }
      await sleep(pause);
    }
    // Infinity makes every remaining fault due, so switched-off phones run again before `settle`
    // uses their apps.
    await endFaults(Infinity);
    tell('Everything is brought back');
    wrong.push(...(await settle(phones, words)));
    tell('Everybody is at rest');
    wrong.push(...(await judge(server, phones, words, create)));
  } finally {
    process.off('unhandledRejection', uncaught);
    // The phones go first, so that no app is left asking a server that has stopped.
    for (const phone of phones) phone.kill();
    await server.stop();
  }
  return wrong;
};

/** What has been refused goes once more, and is given up when the server does not want it then either. */
const settleAlone = async (phone: Phone, words: Words) => {
  await phone.rest();
  await phone.app()!.settleRefused(false);
  await phone.rest();
  // What the app gives up is released from the words as well, before `judge` checks them against
  // the server's texts.
  words.release(await phone.app()!.settleRefused(true));
  return phone.rest();
};

/** Whoever has used a phone sends from it what waits there. */
const settle = async (phones: Phone[], words: Words) => {
  for (const { device } of phones) device.line.restore();
  for (const phone of phones) {
    const { person } = phone;
    // The present person comes last, so the phone ends as it began: with alice now and carol
    // before, the order is carol, alice. With a single account the list is empty, and nobody signs
    // out.
    for (const name of [...phone.accounts].filter((one) => one !== person).concat(phone.accounts.size > 1 ? person : [])) {
      await phone.app()!.signOut();
      await phone.signIn(name);
      await settleAlone(phone, words);
    }
  }
  return (await Promise.all(phones.map((phone) => settleAlone(phone, words)))).flat();
};

const judge = async (server: TestServer, phones: Phone[], words: Words, create: (name: string, person: string) => Phone) => {
  const wrong: string[] = [];
  for (const phone of phones) {
    // The new phone has only what the server gives it, and so serves as the measure for the old
    // one.
    const fresh = create(`A new phone of ${title(phone.person)}`, phone.person);
    await fresh.start();
    await fresh.signIn(phone.person);
    wrong.push(...(await fresh.rest()));
    // Both phones open the reports, so that neither lacks them merely because nobody had looked
    // there.
    await Promise.all([fresh.app()!.readEverything(), fresh.app()!.openReports(), phone.app()!.openReports()]);
    wrong.push(...(await fresh.rest()), ...(await phone.rest()));
    // Both phones look with the same two devices in hand, so that their views can be compared.
    const devices = [fresh.app()!.device(), phone.app()!.device()];
    const wanted = fresh.app()!.look(devices);
    wrong.push(...compare(phone.app()!.look(devices), wanted).map((text) => `${phone.device.name}: ${text}`));
    await fresh.app()!.signOut();
    fresh.kill();
  }
  wrong.push(...words.check((await server.control('written')).texts));
  for (const phone of phones) {
    // Taken before the app is killed, and compared with what the same device brings back after its
    // next start.
    const before = phone.app()!.kept();
    await sleep(2000);
    phone.kill();
    await phone.start();
    await phone.rest();
    wrong.push(...compare(phone.app()!.kept(), before).map((text) => `${phone.device.name} after a restart: ${text}`));
  }
  return wrong;
};

const { values, positionals } = parseArgs({
  allowPositionals: true,
  options: {
    steps: { type: 'string' },
    features: { type: 'string' },
    faults: { type: 'string' },
    only: { type: 'string' },
    logs: { type: 'boolean' },
  },
});
/** "3,7-9" → 3, 7, 8, 9. */
const numbers = (text: string) =>
  text.split(',').flatMap((part) => {
    const [from, to = from] = part.split('-').map(Number);
    // A single number is its own end and gives a length of 1. A range that runs backwards, such as
    // "9-7", gives nothing.
    return Array.from({ length: to - from + 1 }, (_, index) => from + index);
  });

const main = async () => {
  // Without a given seed one is drawn from 0 to 99,999; it is printed, so that the run can be
  // played again.
  const [given = String(Math.floor(Math.random() * 100_000))] = positionals;
  let isRight = true;
  for (const seed of numbers(given)) {
    console.log(`Seed ${seed}`);
    const wrong = await play({
      seed,
      steps: Number(values.steps ?? 80),
      features: values.features?.split(','),
      faults: values.faults?.split(','),
      only: values.only ? new Set(numbers(values.only)) : undefined,
      logs: values.logs,
      tell: console.log,
    });
    for (const line of wrong) console.log(`WRONG ${line}`);
    console.log(`${wrong.length} differences, seed ${seed}`);
    // One bad seed keeps this false, but the seeds after it are still played.
    isRight &&= wrong.length === 0;
  }
  // Ends the process even if timers or sockets would keep it alive.
  process.exit(isRight ? 0 : 1);
};
main().catch((error) => {
  console.error(error);
  process.exit(1);
});
