import { makeOnce } from './makeOnce';
import { RequestError } from './request';

const lost = () => Promise.reject(new RequestError('lost'));
const refused = () => Promise.reject(new RequestError('no', { status: 403 }));

const steps = () => ({
  make: jest.fn<Promise<number>, [string]>(refused),
  find: jest.fn<Promise<number | undefined>, [string[]]>(lost),
  change: jest.fn<Promise<unknown>, [number, string]>().mockResolvedValue({}),
});

test('nothing is made again before it has been looked for, and a refusal makes nothing', async () => {
  const { make, find, change } = steps();
  const once = makeOnce({ make, find, change });
  await expect(once('Boats')).rejects.toMatchObject({ outcome: 'refused' });
  expect(find).not.toHaveBeenCalled();
  make.mockImplementation(lost);
  await expect(once('Boats')).rejects.toThrow('lost');
  await expect(once('Boats')).rejects.toThrow('lost');
  expect(make).toHaveBeenCalledTimes(2);
  find.mockResolvedValue(1);
  expect(await once('Boats')).toBe(1);
  expect(make).toHaveBeenCalledTimes(2);
  expect(change).not.toHaveBeenCalled();
});

test('what has been made is not made again when a later step has failed, and gets its newest name', async () => {
  const { make, find, change } = steps();
  const once = makeOnce({ make, find, change });
  make.mockResolvedValue(1);
  await once('Boats');
  change.mockImplementationOnce(lost);
  await expect(once('Ships')).rejects.toThrow('lost');
  expect([await once('Ships'), await once('Ships')]).toEqual([1, 1]);
  expect(make).toHaveBeenCalledTimes(1);
  expect(change).toHaveBeenCalledTimes(2);
});

test('what was tried under two names gets the last one, whichever it is found under', async () => {
  const { make, find, change } = steps();
  const once = makeOnce({ make, find, change });
  make.mockImplementation(lost);
  find.mockResolvedValueOnce(undefined);
  await expect(once('Boats')).rejects.toThrow('lost');
  find.mockResolvedValueOnce(undefined).mockResolvedValueOnce(1);
  await once('Ships');
  expect(find).toHaveBeenLastCalledWith(['Boats', 'Ships']);
  expect(change).toHaveBeenCalledWith(1, 'Ships');
});
