/*
 * Mounts ImageAttachment on the app's own store and checks which drawings the store holds for the
 * picture, not what is painted. The order of the steps is the test: one drawing is there before
 * the board is fetched, then the connection goes and comes back while the server has gained
 * another.
 */
import { act, render, waitFor } from '@testing-library/react-native';
import { Provider } from 'react-redux';
import { addFeatures } from '../../data/drawings/slices';
import { WhiteboardApi } from '../../data/drawings/whiteboardApi';
import { LocalDatabase } from '../../net/database';
import { RequestError } from '../../net/request';
import { Events } from '../../platform/events';
import { AppStore } from '../../root/store';
import { loginComplete } from '../../session/actions';
import { ImageAttachment } from './ImageAttachment';

// Jest lifts this above the imports, so the component gets the function that rejects. It has to
// manage with the drawings alone.
jest.mock('../../data/files/imageCache', () => ({ getCachedWhiteboard: () => Promise.reject(new Error('No picture')) }));

const { dispatch, getState } = AppStore;
const PICTURE = '5@object.h';

const text = (id: string) => ({ id, geometry: { type: 'Point', coordinates: [1, 1] }, properties: { type: 'text', label: id } });
/**
 * Sorted, because the keys stand in the order in which the drawings came.
 */
const drawn = () => Object.keys(getState().whiteboards[PICTURE].features ?? {}).sort();

test('a picture shows all that is drawn on it, also after a single drawing has been pushed and after a lost connection', async () => {
  const board = { node: `object:${PICTURE}`, jid: PICTURE, features: { old: text('old'), new: text('new') } };
  const get = jest.spyOn(WhiteboardApi, 'get').mockResolvedValue(board);
  await LocalDatabase.initialize('alice');
  dispatch(loginComplete());
  // Stands for a push of a single drawing. If the component took a board with some features for a
  // complete one, the old drawing would never be fetched.
  dispatch(addFeatures(PICTURE, { new: text('new') }));
  const nothing = () => {};
  await render(
    <Provider store={AppStore}>
      <ImageAttachment id="1" jid={PICTURE} attachment={{ width: 10, height: 10 }} sent onPress={nothing} onLongPress={nothing} />
    </Provider>,
  );
  await waitFor(() => expect(drawn()).toEqual(['new', 'old']));

  // From here each fetch fails, so the next full board can only come after the connection is back.
  get.mockRejectedValue(new RequestError('No network'));
  await act(async () => {
    dispatch({ type: 'DISCONNECTED' });
    dispatch({ type: 'UNSYNC_STATE' });
  });
  // Only this answer holds the missed drawing, so finding it in the store proves that the board
  // was fetched again.
  get.mockResolvedValue({ ...board, features: { ...board.features, missed: text('missed') } });
  await act(async () => {
    dispatch(loginComplete());
    Events.emit('connected', true);
  });
  await waitFor(() => expect(drawn()).toEqual(['missed', 'new', 'old']));
});
