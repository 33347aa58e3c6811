/*
 * Puts an unread QM_RAPID_SOS object into the app's real store, renders FileViewer for it and
 * expects the read mark at once, so the viewer has to dispatch it before anything asynchronous.
 */
import { renderScreen } from '../../scripts/testing/render';
import { objectUnread } from '../data/files/objectSlices';
import { QM_RAPID_SOS } from '../data/files/objectTypes';
import { AppStore } from '../root/store';
import { FileViewer } from './FileViewer';

const { dispatch, getState } = AppStore;

test('a caller stands out on the map until somebody opens the record', () => {
  const jid = '9@object.h';
  dispatch({ type: 'UPDATE_OBJECTS', objects: { [jid]: { jid, name: 'Call', type: QM_RAPID_SOS } } });
  dispatch(objectUnread(jid));
  renderScreen(<FileViewer jid={jid} onClose={() => undefined} />);
  expect(getState().objects.get(jid)?._read).toBe(true);
});
