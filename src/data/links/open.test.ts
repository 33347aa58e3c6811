import { openUrl } from '../../platform/urls';
import { openUri } from './open';

jest.mock('../../platform/urls', () => ({ openUrl: jest.fn(async () => {}) }));
jest.mock('../services', () => ({ AppServices: { DeepLink: { validate: () => false } } }));

test.each([
  ['https://a.test/javascript:', true],
  ['tel:112', true],
  ['javascript:alert(1)', false],
  [' JavaScript:alert(1)', false],
  ['java\tscr\nipt:alert(1)', false],
  ['\u0000data:text/html,x', false],
  ['VBScript:x', false],
  ['about:blank', false],
  ['WSS://a.test', false],
])('%j is opened: %s', async (url, opens) => {
  expect(await openUri(url)).toBe(opens);
  expect(jest.mocked(openUrl).mock.calls.length > 0).toBe(opens);
  jest.mocked(openUrl).mockClear();
});
