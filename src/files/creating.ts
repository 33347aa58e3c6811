import { FOLDER } from '../data/files/objectTypes';
import { publishObject } from '../data/files/requests';
import { holds } from '../data/rights/mayDo';
import { action } from '../data/view/menu';
import { notice } from '../data/view/notice';
import { showModal } from '../data/view/slices';
import { i18n } from '../i18n';
import { FileIcons } from '../icons/files';
import { dispatch, state, type State, type Thunk } from '../store/access';
import { hasModal } from '../ui/modalRegistry';
import { isNotEmpty } from '../ui/validators';
import type { OpenFolder } from './folder';
import { chooseKind, type Begin } from './NewReport';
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

/** My department works with the national dispatch system. */
const hasGms = ({ depts, defaultDept }: State) => !!depts[defaultDept]?.integrations?.some(({ name }) => name === 'gms_integration');

/** Asks what is to be made in the open folder. */
export const chooseNew = (folder: OpenFolder, begin: Begin) => {
  const { set, container } = folder;
  const mayFile = !!set && holds(state(), set.jid, container, 'objects.create_form');
  const beginGms = () => {
    begin('gms');
    return true;
  };
  const options = [
    hasModal('SitrepModal') && action(t('common:nouns:sitrep'), FileIcons.sitrep(), () => chooseKind('sitrep', begin)),
    hasModal('SitrepModal') && mayFile && action(t('common:nouns:form'), FileIcons.sitrep(), () => chooseKind('form', begin)),
    hasModal('GMS') && container === 'share' && hasGms(state()) && action(t('common:nouns:gms'), FileIcons.gmsFile(), beginGms),
    action(t('common:labels:folder'), FileIcons.folder(), () => askName(folder)),
  ];
  dispatch(showModal({ type: 'select', label: t('common:actions:create'), options }));
};
