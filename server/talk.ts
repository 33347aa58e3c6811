/*
 * Plays a scripted conversation into one group of the sample world. Each tick of a timer looks at
 * who is connected and, if the talk may go on, hands the next line to the chat as if its speaker
 * had sent it.
 */
import { say } from './features/chat';
import { chatTime, type World } from './world';

const GROUP = 'g1@group.localhost';
const PAUSE_MS = 45_000;

const LINES = [
  ['ann', 'Anybody near the quay?'],
  ['joann', 'Yes, at warehouse 12. What is it?'],
  ['ann', 'A skipper reports oil on the water.'],
  ['joann', 'I see it. A thin film, about ten metres.'],
  ['ann', 'Do you need the barrier?'],
  ['joann', 'Please. And gloves.'],
  ['ann', 'On my way, five minutes.'],
  ['joann', 'Thanks. It comes from the white tug.'],
  ['ann', 'Harbour office: https://quelmira.example/harbour, they know the owner.'],
  ['joann', 'Called them, somebody is coming.'],
  ['ann', 'Barrier is out.'],
  ['joann', 'All quiet again. Back at the station at six.'],
];

/** Ann and Joann talk in their group now and then, while somebody is there to read it and neither is signed in. */
export const playTalk = (world: World) => {
  let next = 0;
  const talk = () => {
    const present = [...world.sessions.values()].filter(({ socket }) => socket).map(({ user }) => user);
    const [name, text] = LINES[next % LINES.length];
    const isMember = (who: string) => world.members.get(GROUP)?.has(`${who}@${world.domain}`);
    if (present.length === 0 || present.some((user) => /^(jo)?ann@/.test(user)) || !isMember(name)) return;
    // A tick that is held back does not count, so the talk resumes where it stopped. After the
    // twelfth line the remainder leads back to the first.
    next++;
    say(world, `${name}@${world.domain}/hh.${name}`, { target: GROUP, text, delay: chatTime() });
  };
  // Without unref the timer would keep the process alive.
  setInterval(talk, PAUSE_MS).unref();
};
