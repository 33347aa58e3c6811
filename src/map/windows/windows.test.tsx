/*
 * Tests parts of the map's windows: the text about used storage, the widths in a progress bar, the
 * window for offline downloads and the choice of remote layers. The first two call plain
 * functions; the others render a component and press its buttons by role and name. Timers are
 * faked before each test, and the Confirmation modal is registered for the question that the
 * download window asks.
 */
import { act, fireEvent } from '@testing-library/react-native';
import { DeviceEventEmitter } from 'react-native';
import { renderScreen } from '../../../scripts/testing/render';
import { themes } from '../../core/themes';
import { OfflineViewState, type MapLayer } from '../../data/drawings/pageContract';
import { Confirmation } from '../../settings/Confirmation';
import { registerModal } from '../../ui/modalRegistry';
import { CreateOfflineView } from './CreateOfflineView';
import { storageFact } from './offlineFacts';
import type { OfflineViewData } from '../../data/drawings/offlineViews';
import { sectionWidths } from './ProgressBar';
import { RemoteFeatureLayers } from './RemoteFeatureLayers';

beforeEach(() => void jest.useFakeTimers());
registerModal('Confirmation', async () => Confirmation);

// Megabytes are rounded down and the percentage up: 999,999 bytes count as 0MB, yet their 0.025%
// of 4e9 shows as 1%, and 74.2% shows as 75%.
test.each([
  [999_999, 4e9, '0MB/4000MB (1%)', '#45ff00'],
  [742, 1000, '0MB/0MB (75%)', '#FA9F1B'],
  [1000, 1000, '0MB/0MB (100%)', '#c00'],
])('%d of %d bytes are %s', (usage, quota, text, color) => expect(storageFact({ usage, quota })).toEqual({ text, color }));

test('sections rounded up stay inside their bar, and of nothing there are none', () => {
  // A third is rounded up to 34, and the last section gets the 32 that remain of 100.
  expect(sectionWidths(3, [1, 1, 1])).toEqual([34, 34, 32]);
  expect(sectionWidths(0, [1, 0, 0])).toEqual([0, 0, 0]);
});

test('a download takes the levels up to the chosen one, and is not left without a question while it runs', () => {
  const [start, cancel, close] = [jest.fn(), jest.fn(), jest.fn()];
  // The levels up to 16 add up to 1 + 9 + 10 + 40 = 60, the number shown once 16 is chosen.
  const counts = { '-1': 1, '14': 9, '15': 10, '16': 40, '17': 10_000 };
  const data: OfflineViewData = { layerId: 'day', projection: 'EPSG:3857', extent: [0, 0, 1, 1], zoomTileCounts: counts };
  // Rendering again with another state plays the course of a download, since the handlers are
  // mocks and start nothing.
  const view = (state?: number) => (
    <CreateOfflineView visible data={{ ...data, state }} onStartDownload={start} onCancelDownload={cancel} onRequestClose={close} />
  );
  const screen = renderScreen(view());
  // So few tiles are no choice, but they come along.
  expect(screen.queryByText('14')).toBeNull();
  fireEvent.press(screen.getByText('16'));
  screen.getByText('60 (Select Below)');
  fireEvent.press(screen.getByRole('button', { name: 'Start Download' }));
  // No name has been typed yet, so the press must have no effect.
  expect(start).not.toHaveBeenCalled();
  fireEvent.changeText(screen.getByLabelText(/^Name/), 'Quay');
  fireEvent.press(screen.getByRole('button', { name: 'Start Download' }));
  expect(start.mock.calls).toEqual([['Quay', { '-1': 1, '14': 9, '15': 10, '16': 40 }]]);

  // Once started, closing only raises a question, and Cancel answers it with no: neither handler
  // runs.
  fireEvent.press(screen.getByRole('button', { name: 'Close' }));
  fireEvent.press(screen.getByRole('button', { name: 'Cancel' }));
  expect([cancel, close].map(({ mock }) => mock.calls.length)).toEqual([0, 0]);
  // A failed download still asks, and the answer yes both cancels and closes.
  screen.rerender(view(OfflineViewState.ERROR));
  fireEvent.press(screen.getByRole('button', { name: 'Close' }));
  fireEvent.press(screen.getByRole('button', { name: 'Confirm' }));
  expect([cancel, close].map(({ mock }) => mock.calls.length)).toEqual([1, 1]);
  // A finished download closes without a question and without another cancel.
  screen.rerender(view(OfflineViewState.DOWNLOADED));
  fireEvent.press(screen.getByRole('button', { name: 'Close' }));
  expect([cancel, close].map(({ mock }) => mock.calls.length)).toEqual([1, 2]);
});

test('the button takes chosen layers over, the back key drops them', () => {
  const [save, close] = [jest.fn(), jest.fn()];
  const layer = (id: string, name: string, isBaseLayer?: boolean): MapLayer => ({
    id,
    name,
    isBaseLayer,
    protocol: 'xyz',
    projection: 'EPSG:3857',
    options: {},
  });
  // The base layer must get no checkbox. The other two check that numbers in names are compared as
  // numbers, as plain text order would put 'Layer 10' first.
  const layers = [layer('b', 'Layer 10'), layer('ground', 'Town', true), layer('a', 'Layer 2')];
  const properties = { visible: true, theme: themes.dark, setId: 'g1', layers, handleSave: save, onRequestClose: close };
  const screen = renderScreen(<RemoteFeatureLayers {...properties} />);
  const boxes = screen.getAllByRole('checkbox');
  expect(boxes.map((box) => box.props.accessibilityLabel ?? box.props['aria-label'])).toEqual(['Layer 2', 'Layer 10']);
  fireEvent.press(boxes[0]);
  // The mocked close leaves the window visible with its choice intact, so the same window can go
  // on to confirm it.
  act(() => void DeviceEventEmitter.emit('hardwareBackPress'));
  expect([save, close].map(({ mock }) => mock.calls.length)).toEqual([0, 1]);
  fireEvent.press(screen.getByRole('button', { name: 'Confirm' }));
  expect(save.mock.calls).toEqual([[new Set(['a'])]]);
});
