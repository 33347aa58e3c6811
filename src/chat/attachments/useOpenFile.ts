import { useCallback, useState } from 'react';
import { flashMessage } from '../../core/flashMessage';
import { openObject } from '../../data/transfers/objectFiles';
import { i18n } from '../../i18n';
import { state } from '../../store/access';
import { hasModal } from '../../ui/modalRegistry';

/** Opens attached files in the app's own viewer, or hands them to the device while there is none. */
export const useOpenFile = () => {
  const [openFile, setOpenFile] = useState<string>();
  const open = useCallback(async (jid: string) => {
    const object = state().objects.get(jid);
    if (!object) return;
    setOpenFile(jid);
    if (hasModal('FileViewer')) return;
    try {
      await openObject({ object });
    } catch {
      flashMessage(i18n.t('mobile:errorOpeningFile'));
    }
    setOpenFile((current) => (current === jid ? undefined : current));
  }, []);
  const close = useCallback(() => setOpenFile(undefined), []);
  return { openFile, open, close };
};
