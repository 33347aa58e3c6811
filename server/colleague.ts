import { say } from './features/chat';
import { report, setPresence } from './presence';
import { bare, chatTime, kindOf, type Message, type World } from './world';

const STEP_MS = 5_000;
const THINKING_MS = 2_000;
/** Bob is there for 36 steps, and then away for 4. */
const ROUND = 36;
const BREAK = 4;

/** Bob answers who writes to him, walks up and down the quay, and takes a break now and then. He stops while somebody is signed in as Bob. */
export const playBob = (world: World) => {
  const bob = `bob@${world.domain}`;
  const device = `${bob}/hh.bob`;
  const isFree = () => ![...world.sessions.values()].some(({ user, socket }) => user === bob && socket);
  let step = 0;

  const walk = () => {
    if (!isFree()) return;
    step = (step + 1) % (ROUND + BREAK);
    if (step === ROUND) setPresence(world, device, 'offline');
    if (step >= ROUND) return;
    if (step === 0) setPresence(world, device, 'online');
    const { length } = world.quay;
    const place = step % (2 * length - 2);
    const [lat, lon] = world.quay[place < length ? place : 2 * length - 2 - place];
    report(world, device, [{ lat, lon, bearing: place < length - 1 ? 70 : 250, speed: 1.2, accuracy: 5 }]);
  };

  const answer = ({ from, to, body }: Message) => {
    const isMeant = to === bob || (kindOf(to) !== 'user' && world.members.get(to)?.has(bob) && /\bbob\b/i.test(body));
    if (!isMeant || bare(from) === bob || body.startsWith('(~)') || !isFree()) return;
    const target = to === bob ? bare(from) : to;
    const reply = () => {
      // By now the group may be gone, or Bob out of it.
      const hears = kindOf(target) === 'user' || world.members.get(target)!.has(bob);
      if (hears) say(world, device, { target, text: 'Understood, I will see to it.', delay: chatTime() });
    };
    setTimeout(reply, THINKING_MS).unref();
  };

  world.listeners.push(answer);
  setInterval(walk, STEP_MS).unref();
};
