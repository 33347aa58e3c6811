import { FOLDER } from '../data/files/objectTypes';
import { publishObject } from '../data/files/requests';
import { action } from '../data/view/menu';
import { notice } from '../data/view/notice';
import { showModal } from '../data/view/slices';
import { i18n } from '../i18n';
import { FileIcons } from '../icons/files';
import { dispatch, type Thunk } from '../store/access';
import { isNotEmpty } from '../ui/validators';
import type { OpenFolder } from './folder';
import { isOnline } from './targets';

const { t } = i18n;

const publishFolder =
  (name: string, { set, container, nodeId }: OpenFolder): Thunk<Promise<void>> =>
  async (dispatch) => {
    const reply = await publishObject({ type: FOLDER, name, setJid: set!.jid, containerType: container, parentNode: nodeId });
    if (!reply?.success) dispatch(notice(reply?.reason ?? t('common:err:createFail', { name })));
  };

const askName = (folder: OpenFolder) => {
  if (!isOnline()) return true;
  const onSubmit = (name: string) => {
    void dispatch(publishFolder(name.trim(), folder));
    return true;
  };
  dispatch(
    showModal({ type: 'input', label: t('groupManager:folderName'), value: '', clearText: true, validators: [isNotEmpty], onSubmit }),
  );
  return false;
};

/** Asks what is to be made in the open folder. */
export const chooseNew = (folder: OpenFolder) => {
  const options = [action(t('common:labels:folder'), FileIcons.folder(), () => askName(folder))];
  dispatch(showModal({ type: 'select', label: t('common:actions:create'), options }));
};
