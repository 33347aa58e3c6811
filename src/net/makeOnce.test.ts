import { makeOnce } from './makeOnce';
import { RequestError } from './request';

const lost = () => Promise.reject(new RequestError('lost'));
const refused = () => Promise.reject(new RequestError('no', { status: 403 }));

test('nothing is made again before it has been looked for, and a refusal makes nothing', async () => {
  const make = jest.fn(refused);
  const find = jest.fn<Promise<string | undefined>, []>(lost);
  const once = makeOnce<string>(make, find);
  await expect(once()).rejects.toMatchObject({ outcome: 'refused' });
  expect(find).not.toHaveBeenCalled();
  make.mockImplementation(lost);
  await expect(once()).rejects.toThrow('lost');
  await expect(once()).rejects.toThrow('lost');
  expect(make).toHaveBeenCalledTimes(2);
  find.mockResolvedValue('found');
  expect(await once()).toBe('found');
  expect(make).toHaveBeenCalledTimes(2);
});

test('what has been made is not made again when a later step has failed', async () => {
  const make = jest.fn().mockResolvedValue('made');
  const once = makeOnce<string>(make, lost);
  expect([await once(), await once()]).toEqual(['made', 'made']);
  expect(make).toHaveBeenCalledTimes(1);
});
