/*
 * Checks which status text PendingAttachment shows for a photo, depending on its upload id and the
 * connection.
 */
import { screen } from '@testing-library/react-native';
import { renderScreen } from '../../scripts/testing/render';
import type { PendingAttachment as Attachment } from '../data/chat/slices';
import { AppStore } from '../root/store';
import { loginComplete } from '../session/actions';
import { PendingAttachment } from './PendingAttachment';

// No upload is put into the store under '1', so the first two cases differ by the connection
// alone; null in the third means that no upload is left.
test.each([
  ['without a connection', '1', false, 'Upload Pending'],
  ['before its upload has begun', '1', true, 'Processing'],
  ['once the server has it', null, true, 'Ready to send'],
])('%s a photo says so', async (_, uploadId, isConnected, text) => {
  AppStore.dispatch(isConnected ? loginComplete() : { type: 'DISCONNECTED' });
  const photo = { attachmentId: '1', uploadId, name: 'Roof.jpg', type: 'image/jpeg' } as Attachment;
  await renderScreen(<PendingAttachment attachment={photo} onCancel={() => {}} />);
  await screen.findByText(new RegExp(text));
});
