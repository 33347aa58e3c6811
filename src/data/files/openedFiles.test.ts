/*
 * Fills the folders of two accounts, then lets work fail for lack of room and looks at which files
 * are left. Opened files go by age across both accounts, while uploads appear in no list of opened
 * files and stay.
 */
import { DatabaseModule } from '../../platform/database';
import { FileError, Files } from '../../platform/files';
import { withRoom } from '../../platform/room';
import { documents, forgetAllOpened, uploadsFolder } from './folders';
import { noteOpened, registerOpenedFiles } from './openedFiles';

const put = async (path: string, size = 15_000_000) => {
  await Files.write(path, new Uint8Array(size));
  return path;
};
const areThere = (paths: string[]) => Promise.all(paths.map(Files.exists));

test('a full device gives up what was not opened for the longest time, whoever did, and never what waits to be sent', async () => {
  registerOpenedFiles();
  const clock = jest.spyOn(Date, 'now');
  const opened: string[] = [];
  const waiting: string[] = [];
  for (const [account, times] of Object.entries({ alice: [1, 4], grace: [2, 3] })) {
    await DatabaseModule.initialize(account);
    waiting.push(await put(`${uploadsFolder()}/1/roof.jpg`));
    for (const time of times) {
      opened[time - 1] = await put(`${documents()}/${time}/plan.pdf`);
      // Set only after the file is written, so that `noteOpened` is what takes this time.
      clock.mockReturnValueOnce(time);
      await noteOpened(opened[time - 1]);
    }
  }
  clock.mockRestore();

  const work = jest.fn(async () => 'kept').mockRejectedValueOnce(new FileError('full'));
  expect(await withRoom(work)).toBe('kept');
  // One file of 15 MB stays below the 20 MB to be freed, so a round takes two: times 1 and 2, one
  // from each account.
  expect(await areThere(opened)).toEqual([false, false, true, true]);
  // The next round takes the other two. After that the listed paths have no size, nothing is
  // freed, and the work fails for good.
  work.mockRejectedValue(new FileError('full'));
  await expect(withRoom(work)).rejects.toThrow('no room left');
  expect(await areThere([...opened, ...waiting])).toEqual([false, false, false, false, true, true]);

  await put(opened[0]);
  await forgetAllOpened();
  expect(await areThere([...waiting, opened[0]])).toEqual([true, true, false]);
});
