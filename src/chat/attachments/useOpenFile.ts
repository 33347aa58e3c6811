/*
 * Keeps the jid of the file that is open and chooses how to show it. Whiteboards go to their own
 * route and never set it. With a viewer registered it stays set until close; otherwise it lasts
 * only while the device is asked to open the file.
 */
import { useCallback, useState } from 'react';
import { flashMessage } from '../../core/flashMessage';
import { setActiveWhiteBoard } from '../../data/drawings/slices';
import { QM_WHITEBOARD } from '../../data/files/objectTypes';
import { openObject } from '../../data/transfers/objectFiles';
import { setRoute } from '../../data/view/navigation';
import { ROUTES } from '../../data/view/route';
import { i18n } from '../../i18n';
import { dispatch, state } from '../../store/access';
import { hasModal } from '../../ui/modalRegistry';

/** Opens attached files in the app's own viewer, or hands them to the device while there is none. */
export const useOpenFile = () => {
  const [openFile, setOpenFile] = useState<string>();
  const open = useCallback(async (jid: string) => {
    const object = state().objects.get(jid);
    if (!object) return;
    if (object.type === QM_WHITEBOARD) {
      dispatch(setActiveWhiteBoard(jid));
      dispatch(setRoute(ROUTES.imageWhiteboard));
      return;
    }
    setOpenFile(jid);
    if (hasModal('FileViewer')) return;
    try {
      await openObject({ object });
    } catch {
      flashMessage(i18n.t('mobile:errorOpeningFile'));
    }
    // Another file may have been opened during the wait, and its jid must not be wiped by the end
    // of this one.
    setOpenFile((current) => (current === jid ? undefined : current));
  }, []);
  const close = useCallback(() => setOpenFile(undefined), []);
  return { openFile, open, close };
};
