/*
 * Compares the rows made from a caller's data with the texts and the tree expected of them, with
 * and without units and with parts missing.
 */
import { additionalRows, basicRows } from './callerRows';

const read = (rows: ReturnType<typeof basicRows>) =>
  rows.map(({ label, value, level, root }) => [level, label, value, root].filter((part) => part !== undefined).join('|'));

// Only the last two rows, the place and its accuracy, are compared. 10 metres give 32.8ft for
// 'US', and 10.0m where the units are undefined or null.
test.each([
  [{ uncertainty_radius: 10, latitude: 52.37, longitude: 4.89 }, undefined, ['52.37° N, 4.89° E', '10.0m']],
  [{ uncertainty_radius: 10, latitude: 0, longitude: 4.89 }, 'US' as const, ['Not Available', '32.8ft']],
  [{ uncertainty_radius: 10 }, null as never, ['Not Available', '10.0m']],
  [{ uncertainty_radius: 0 }, 'metric' as const, ['Not Available', 'Not Available']],
])('%j in %s', (caller, units, shown) =>
  expect(
    basicRows(caller, units)
      .slice(-2)
      .map(({ value }) => value),
  ).toEqual(shown),
);

test('whatever else is known becomes a tree whose groups open as a whole', () => {
  const data = {
    home_phone_number: 'www.plain.example',
    emergencyContact: [{ name: 'Kim' }, 'Lee'],
    empty: {},
    deep: { isSafe: true, notes: { at_home: null } },
  };
  // Kim's group stands at index 0 and counts from 1, Lee is a plain entry at index 1, so both are
  // labelled 1.
  expect(read(additionalRows(data))).toEqual([
    '1|home phone_number|www.plain.example',
    '1|emergency Contact|',
    '2|1||emergency Contact',
    '3|name|Kim|emergency Contact',
    '2|1|Lee|emergency Contact',
    '1|empty|Not Available',
    '1|deep|',
    '2|is Safe|true|deep',
    '2|notes||deep',
    '3|at home|Not Available|deep',
  ]);
});
