/*
 * Tests parts that are loaded on demand, by way of screens: a load that fails, loading ahead, and
 * a screen that throws while it is drawn. `pageOf` registers a loader under a route and returns
 * the component for it, so each test controls what its loader does.
 */
import { act, fireEvent, screen } from '@testing-library/react-native';
import { Text } from 'react-native';
import { renderScreen } from '../../scripts/testing/render';
import { Events } from '../platform/events';
import { fetchParts } from './onDemand';
import { registerScreen, screenOf } from './screens';

// React reports the error that the last test provokes through `console.error`; this keeps it out
// of the output.
jest.spyOn(console, 'error').mockImplementation(() => {});

const Here = () => <Text>Here it is</Text>;
const pageOf = (route: string, load: () => Promise<typeof Here>) => {
  registerScreen(route, load);
  return screenOf(route)!;
};
const FAILURE = /Check your connection/;

test('a screen whose file did not come is asked for again by a press, and when there is a connection', async () => {
  // Each call of the loader adds an entry, so the index is the attempt: 0 is the first load, 1
  // follows the press and 2 the connection.
  const answers: { come: () => void; fail: () => void }[] = [];
  const Late = pageOf('/late', () => {
    return new Promise((resolve, reject) => {
      answers.push({ come: () => resolve(Here), fail: () => reject(new Error('No network')) });
    });
  });
  renderScreen(<Late />);
  expect(screen.getByLabelText('Loading...')).toBeTruthy();
  await act(async () => answers[0].fail());
  expect(screen.getByText(FAILURE)).toBeTruthy();
  fireEvent.press(screen.getByRole('button', { name: 'Retry' }));
  expect(screen.queryByText(FAILURE)).toBeNull();
  await act(async () => answers[1].fail());
  // Nothing is pressed this time. If the event did not start another load, `answers[2]` would be
  // undefined and the next line would throw.
  act(() => Events.emit('connected', true));
  await act(async () => answers[2].come());
  expect(screen.getByText('Here it is')).toBeTruthy();
});

test('what has been fetched before is there at once, and so is what only that has brought', async () => {
  // Assigned only when the outer loader runs, so the fetch has to be awaited before this is drawn.
  let Early!: ReturnType<typeof pageOf>;
  registerScreen('/outer', async () => {
    Early = pageOf('/inner', async () => Here);
    return Here;
  });
  expect(await fetchParts()).toBe(true);
  // Nothing is awaited between drawing and looking, so a part that still had to load would fail
  // the test.
  renderScreen(<Early />);
  expect(screen.getByText('Here it is')).toBeTruthy();
});

test('a screen that cannot be drawn leaves the rest of the app alone, and can be tried again', async () => {
  // While this is null the screen loads well but throws when drawn. It gets a text before the
  // press, so the second try succeeds.
  let name: string | null = null;
  const Shouting = () => <Text>{name!.toUpperCase()}</Text>;
  const Odd = pageOf('/odd', async () => Shouting);
  await fetchParts();
  renderScreen(
    <>
      <Text>Emergency</Text>
      <Odd />
    </>,
  );
  expect(screen.getByText('Emergency')).toBeTruthy();
  expect(screen.getByText('Sorry, something went wrong.')).toBeTruthy();
  name = 'Alpha';
  fireEvent.press(screen.getByRole('button', { name: 'Retry' }));
  expect(screen.getByText('ALPHA')).toBeTruthy();
});
