/**
 * Feeds network states by hand to the listener that `./network` registers, and counts how often
 * `onNetwork` passes one on.
 */
type Tell = (state: { isConnected: boolean; isInternetReachable: boolean; type: string }) => void;
let tell: Tell = () => {};
jest.doMock('expo-network', () => ({ addNetworkStateListener: (listener: Tell) => void (tell = listener) }));
/**
 * Loading registers the listener at once, so the mock has to stand before it.
 */
const { onNetwork } = jest.requireActual<typeof import('./network')>('./network');

test('a network that is found or changes is told, and a signal that only grows weaker is not', () => {
  const found = jest.fn();
  onNetwork(found);
  const told = (...types: string[]) => {
    found.mockClear();
    for (const type of types) tell({ isConnected: type !== 'NONE', isInternetReachable: type !== 'NONE', type });
    return found.mock.calls.length;
  };
  expect(told('WIFI', 'WIFI', 'WIFI')).toBe(1);
  expect(told('CELLULAR')).toBe(1);
  expect(told('NONE')).toBe(0);
  // The loss has cleared the remembered state, so the same type counts as found again.
  expect(told('CELLULAR', 'CELLULAR')).toBe(1);
});
