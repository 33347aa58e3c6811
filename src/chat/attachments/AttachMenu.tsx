/*
 * Lets the user pick what goes out with the next message and connects the picker to the
 * conversation. A stored file goes through attachStoredFile, and the menu closes only when that
 * comes back with a truthy result; otherwise it stays open. The camera is a route of its own, so
 * all that it needs travels in the query.
 */
import { useTranslation } from 'react-i18next';
import { setByJid } from '../../data/sets/selectors';
import { setRoute } from '../../data/view/navigation';
import { ROUTES, routeTo } from '../../data/view/route';
import { dispatch } from '../../store/access';
import { useSelect } from '../../store/hooks';
import { Modals } from '../../ui/modals';
import type { Recipient } from '../recipients';
import { attachStoredFile, canSelect } from './sendAttachment';

type Properties = {
  recipient: Recipient;
  /** What has been written so far. */
  message: string;
  onClose: () => void;
};

/** Where one picks what goes out with the next message. */
export const AttachMenu = ({ recipient: { jid, broadcast }, message, onClose }: Properties) => {
  const { t } = useTranslation();
  const nodeId = useSelect((state) => setByJid(state, jid)?.rootNodeId);
  const openCamera = () => {
    // The text written so far goes along, since the camera takes the place of this screen. A
    // broadcast of false becomes undefined here, so the query holds either true or nothing.
    const query = { from: 'textTab', recipient: jid, message, broadcast: broadcast || undefined, nodeId, video: true };
    dispatch(setRoute(routeTo(ROUTES.camera, [], query)));
  };
  return (
    <Modals.FileModal
      label={t('common:labels:attachments')}
      textTab
      canPublish
      attachTo={jid}
      broadcast={broadcast}
      nodeId={nodeId}
      selectable={(object) => canSelect(object, jid)}
      onFileSelect={async (file) => 'jid' in file && (await attachStoredFile(file, jid)) && onClose()}
      onOpenCamera={openCamera}
      onRequestClose={onClose}
    />
  );
};
