import type { VideoStreamAdapter } from './adapters';
import { VideoStream } from './service';

/** Connects when the test says so, and writes down what is asked of it. */
const createAdapter = () => {
  const asked: string[] = [];
  let answer = (_connected: boolean) => {};
  const connected = new Promise<boolean>((resolve) => (answer = resolve));
  const adapter = {
    connect: () => connected,
    disconnect: async () => void asked.push('disconnect'),
    abandon: () => void asked.push('abandon'),
  } as unknown as VideoStreamAdapter;
  return { adapter, asked, answer };
};

test('another log-in ends the connection of the one before, and makes one of its own', async () => {
  const service = new VideoStream();
  const [first, second] = [createAdapter(), createAdapter()];
  void service.init(first.adapter);
  first.answer(true);
  expect(await service.connect()).toBe(true);
  void service.init(second.adapter);
  // Nothing is awaited here: init runs terminate up to its first await before returning, so the
  // disconnect is already recorded.
  expect(first.asked).toEqual(['disconnect']);
  second.answer(false);
  expect(await service.connect()).toBe(false);
});

test('a log-out during the connect leaves nothing connected', async () => {
  const service = new VideoStream();
  const { adapter, asked, answer } = createAdapter();
  void service.init(adapter);
  const connecting = service.connect();
  await service.terminate();
  expect(asked).toEqual(['abandon']);
  answer(true);
  expect(await connecting).toBe(false);
  // The late answer finds another adapter than its own, null, so connect itself hangs up.
  expect(asked).toEqual(['abandon', 'disconnect']);
  await expect(service.connect()).rejects.toThrow();
});
