import { CrashReporter } from '../../platform/crash';
import { Files } from '../../platform/files';
import { makeRoomBy } from '../../platform/room';
import { createSerial } from '../../platform/serial';
import { accountFolders, documents } from './folders';

/** When each file of an account was last opened, by its path. */
type Opened = Record<string, number>;

const listOf = (account: string) => `${account}/opened`;
const inTurn = createSerial();

const readList = (account: string): Promise<Opened> =>
  Files.text(listOf(account))
    .then(JSON.parse, () => ({}))
    .catch(() => ({}));

/** A file of the server that stays here to be there the next time. */
export const noteOpened = (path: string) => {
  const [account, now] = [documents(), Date.now()];
  const note = async () => {
    const list = { ...(await readList(account)), [path]: now };
    await Files.write(listOf(account), new TextEncoder().encode(JSON.stringify(list)));
  };
  return inTurn(note).catch(CrashReporter.report);
};

const AT_ONCE = 20_000_000;

/** When the device is full, those go that nobody has opened for the longest time, whoever had opened them. */
const dropOldest = async () => {
  const lists = await Promise.all((await accountFolders()).map(readList));
  const oldestFirst = lists.flatMap((list) => Object.entries(list)).sort(([, a], [, b]) => a - b);
  let freed = 0;
  for (const [path] of oldestFirst) {
    if (freed >= AT_ONCE) break;
    const size = await Files.size(path).catch(() => 0);
    if (size === 0) continue;
    await Files.delete(path);
    freed += size;
  }
  return freed > 0;
};

export const registerOpenedFiles = () => makeRoomBy(dropOldest);
