/*
 * Renders an attachment and checks what the store or the screen says afterwards. The cases are a
 * sound that has been played, a name of extreme length and a file that the server does not know.
 */
import { act, fireEvent, screen } from '@testing-library/react-native';
import { renderScreen } from '../../../scripts/testing/render';
import * as requests from '../../data/files/requests';
import { setTrackedNodes } from '../../data/files/slices';
import { RequestError } from '../../net/request';
import { Events } from '../../platform/events';
import { dispatch, state } from '../../store/access';
import { Attachment } from './Attachment';

const MINUTE = 60_000;

test('a sound that was played in the conversation is no longer new among the files', async () => {
  const [group, place] = ['g1@group.h', 11];
  const file = {
    jid: '8@object.h',
    name: 'Siren.wav',
    type: 'audio/wav',
    nodes: [{ owner: group, nodeId: place, parentNodeId: 10, tree_path: [place] }],
  };
  dispatch({ type: 'UPDATE_OBJECTS', objects: { [file.jid]: file } });
  // Marked as new by hand, so that the empty record at the end is the work of the press.
  dispatch(setTrackedNodes({ [group]: [place] }));
  await renderScreen(<Attachment id="1" jid={file.jid} file={file} attachment={{}} sent onPress={() => {}} onLongPress={() => {}} />);
  expect(state().newFiles).toEqual({ [group]: [place] });
  // The first press reaches start in usePlayback, which notes the file as opened before any player
  // has loaded. So no sound has to play here.
  fireEvent.press(screen.getByRole('button', { name: /Siren/ }));
  expect(state().newFiles).toEqual({});
});

test('a file whose name has no end holds up nobody who opens the conversation', async () => {
  // The name has 50,010 characters: 6 for the start, 10,000 times 5, and 4 for the ending.
  const file = { jid: '9@object.h', name: `Shift ${'plan '.repeat(10_000)}.pdf`, type: 'application/pdf' };
  await renderScreen(<Attachment id="1" jid={file.jid} file={file} attachment={{}} sent onPress={() => {}} onLongPress={() => {}} />);
  expect(String(screen.getByText(/^Shift/).props.children).length).toBeLessThan(1000);
});

test('a file is called unavailable only once the server has told nothing of it', async () => {
  jest.useFakeTimers();
  const info = jest.spyOn(requests, 'objectsInfo').mockRejectedValue(new RequestError('No network'));
  await renderScreen(<Attachment id="1" jid="7@object.h" attachment={{}} sent onPress={() => {}} onLongPress={() => {}} />);
  // A minute holds six ticks of the ten-second timer in Attachment. A failed request is no answer,
  // so none of them may call the file lost.
  await act(() => jest.advanceTimersByTimeAsync(MINUTE));
  screen.getByText('Loading...');

  // An empty list is an answer: the server knows nothing of this file.
  info.mockResolvedValue([]);
  Events.emit('connected', true);
  await act(() => jest.advanceTimersByTimeAsync(MINUTE));
  screen.getByText('Attachment unavailable');
});
