import { act, fireEvent } from '@testing-library/react-native';
import type { ReactElement } from 'react';
import { renderScreen } from '../../scripts/testing/render';
import { flushSaves } from '../core/delayedSaves';
import { themes } from '../core/themes';
import { updateWhiteboardView } from '../data/drawings/actions';
import { MapPresentationActions } from '../data/drawings/mapPresentation';
import type { Position } from '../data/drawings/pageContract';
import { addFeature, updateWhiteboard } from '../data/drawings/slices';
import { updateGroups } from '../data/sets/records';
import { LocalDatabase } from '../net/database';
import type { WebPageProps } from '../platform/webPage';
import { dispatch, type AppAction } from '../store/access';
import { MapComponent } from './MapComponent';
import { MapTab } from './MapTab';
import { CoordinateModal } from './windows/CoordinateModal';

type OpenPage = { told: string[]; post: (message: object) => void };
const mockPages: OpenPage[] = [];

jest.mock('../platform/webPage', () => {
  const { useEffect, useImperativeHandle, useState } = jest.requireActual<typeof import('react')>('react');
  const WebPage = ({ ref, onMessage }: WebPageProps) => {
    const [page] = useState<OpenPage>(() => ({ told: [], post: () => {} }));
    useImperativeHandle(ref, () => ({ run: (script) => void page.told.push(script) }));
    useEffect(() => void mockPages.push(page), [page]);
    useEffect(() => void Object.assign(page, { post: (message: object) => onMessage?.(JSON.stringify(message)) }));
    return null;
  };
  return { WebPage };
});

const TEAM = 'g1@group.quelm.test';
const VIEW = { type: 'view', props: { center: [5, 52], zoom: 12 } };

beforeAll(() => LocalDatabase.initialize('me'));
afterAll(flushSaves);
beforeEach(() => {
  jest.spyOn(globalThis, 'fetch').mockRejectedValue(new TypeError('There is no server'));
  mockPages.length = 0;
  dispatch({ type: 'CLEAR_STATE' });
  dispatch({ type: 'TOGGLE_ACTIVE_GROUP', jid: TEAM });
});

const post = (page: OpenPage, message: object) => act(() => page.post(message));
const open = async (maps: ReactElement) => {
  const screen = renderScreen(maps);
  await act(async () => {});
  return screen;
};
const know = () => act(async () => void dispatch(updateGroups({ [TEAM]: { jid: TEAM, map: 'm1@object.quelm.test' } })));
/** The operations that a page has been told to do since the last question, if they are among these. */
const operations = ({ told }: OpenPage, names: RegExp) => told.splice(0).flatMap((script) => script.match(names)?.[0] ?? []);

test('the map of a set that I have just joined opens once the set is known', async () => {
  const screen = await open(<MapTab />);
  screen.getByLabelText('Loading...');
  await know();
  expect(mockPages).toHaveLength(1);
});

test('a map says that drawings are missing until all of them have come, whichever single ones have', async () => {
  await know();
  const screen = await open(<MapTab />);
  const says = () => screen.queryByText(/drawings/i)?.props.children;
  const after = (...actions: AppAction[]) => {
    act(() => actions.forEach((action) => dispatch(action)));
    return says();
  };
  const [map, point] = ['m1@object.quelm.test', { type: 'Point', coordinates: [5, 52] }];
  expect(says()).toBe('Drawings not loaded');
  expect(after({ type: 'RECONNECT_COMPLETE' })).toBe('Loading drawings…');
  expect(after(addFeature({ jid: map, feature: { id: 'f1', geometry: point, properties: { type: 'text' } } }))).toBe('Loading drawings…');
  expect(after(updateWhiteboard(map, {}))).toBe('Drawings not loaded');
  expect(after(updateWhiteboard(map, { features: {} }))).toBeUndefined();
  expect(after({ type: 'UNSYNC_STATE' }, { type: 'DISCONNECTED' })).toBeUndefined();
});

test('a glance at another tab leaves the last change where it can be taken back; another workspace does not', async () => {
  await know();
  const undo = async (draw?: () => void) => {
    const screen = await open(<MapTab />);
    draw?.();
    const button = screen.queryByLabelText('Undo');
    screen.unmount();
    return !!button;
  };
  const feature = { id: 'f1', geometry: { type: 'Point', coordinates: [5, 52] }, properties: { type: 'text', label: 'Gate' } };
  expect(await undo()).toBe(false);
  expect(await undo(() => post(mockPages.at(-1)!, { type: 'feature', feature }))).toBe(true);
  expect(await undo()).toBe(true);
  for (const jid of ['me', TEAM]) dispatch({ type: 'TOGGLE_ACTIVE_GROUP', jid });
  expect(await undo()).toBe(false);
});

test('how the map looks is told to a page that was still loading when it changed', async () => {
  await know();
  await open(<MapComponent callBack={() => {}} />);
  const [page] = mockPages;
  act(() => void dispatch(MapPresentationActions.update('base', 'user', 'iconSize', 40)));
  expect(operations(page, /setPresentation/)).toEqual([]);
  post(page, { type: 'loaded' });
  expect(operations(page, /setPresentation/)).toHaveLength(1);
});

test('a link leads the open maps to its place, but none of them pulls along another', async () => {
  await know();
  await open(
    <>
      <MapComponent callBack={() => {}} />
      <MapComponent callBack={() => {}} />
    </>,
  );
  const moves = () => mockPages.map((page) => operations(page, /panToCoordinates/).length);
  for (const page of mockPages) post(page, VIEW);
  post(mockPages[1], { ...VIEW, props: { center: [6, 53], zoom: 14 } });
  expect(moves()).toEqual([0, 0]);
  act(() => void dispatch(updateWhiteboardView(TEAM, { center: [7, 54] })));
  expect(moves()).toEqual([1, 1]);
});

test('a point that was picked reads as one types it, the latitude first', async () => {
  await know();
  const onSubmit = jest.fn();
  const screen = await open(
    <CoordinateModal visible theme={themes.dark} defaultValue={[5, 52]} onSubmit={onSubmit} onRequestClose={jest.fn()} />,
  );
  post(mockPages[0], { type: 'coords', coords: [4.908, 52.3796] });
  screen.getByText('52.3796, 4.908');
  fireEvent.press(screen.getByLabelText('Confirm'));
  expect(onSubmit).toHaveBeenCalledWith({ longitude: 4.908, latitude: 52.3796 });
});

test.each<[string, Position, number]>([
  ['goes to the place that there is', [5, 52], 1],
  ['stays where the map was left while there is none', [0, 0], 0],
])('a map that asks for a place %s', async (_, place, moves) => {
  await know();
  await open(<CoordinateModal visible theme={themes.dark} defaultValue={place} onRequestClose={jest.fn()} />);
  post(mockPages[0], { type: 'loaded' });
  expect(operations(mockPages[0], /panToCoordinates/)).toHaveLength(moves);
});
