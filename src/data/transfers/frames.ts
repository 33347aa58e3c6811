import type { Document } from '../../core/xml';
import { all, attribute } from '../../net/xmpp/elements';
import { push } from '../pushes';

/** How far the server is with files that this device has uploaded. */
export const fileUploadHandler = (frame: Document) => {
  for (const element of all(frame, 'file_upload')) {
    const [id, uri, state, error] = ['id', 'url', 'state', 'error'].map((name) => attribute(element, name));
    if (id && error) push('upload', { id, update: { error, state } });
    else if (id && uri) push('upload', { id, update: { uri, state } });
  }
};
