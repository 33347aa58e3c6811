/*
 * Builds the buttons under an open folder. They lead three ways: creating goes through chooseNew,
 * recording opens a window over the folder through onOpen, and camera and upload change the route,
 * taking the folder's type and node along. Sorting stands apart, since it changes nothing in the
 * folder and is not bound to the right to do so.
 */
import { useTranslation } from 'react-i18next';
import { setRoute } from '../data/view/navigation';
import { ROUTES, routeTo } from '../data/view/route';
import { CommonIcons } from '../icons/common';
import { TabIcons } from '../icons/tabs';
import { dispatch } from '../store/access';
import { FooterItem } from '../ui/FooterItem';
import { hasModal } from '../ui/modalRegistry';
import { screenOf } from '../ui/screens';
import { TabFooter } from '../ui/TabFooter';
import { chooseNew } from './creating';
import type { OpenFolder } from './folder';
import type { Open } from './FolderWindow';
import { chooseOrder } from './sorting';

/** What can be done in the open folder. What comes from other features is there as soon as they have brought it. */
export const FooterTools = ({ folder, onOpen }: { folder: OpenFolder; onOpen: Open }) => {
  const { t } = useTranslation();
  const { container, nodeId, mayChange, inRecycleBin } = folder;
  // Without the right to change the folder, or in the recycle bin, the tools stay visible but
  // inactive.
  const active = mayChange && !inRecycleBin;
  const place = { containerType: container, nodeId };
  const openCamera = () => dispatch(setRoute(routeTo(ROUTES.camera, [], { from: container, ...place, video: true })));
  const openUpload = () => dispatch(setRoute(routeTo(ROUTES.uploadFile, [], { ...place, picker: 'documents' })));
  // An entry is falsy while its screen or modal is not registered, and the map below skips it. The
  // registries are asked on each render, so a tool turns up with the next render after its
  // registration. The untranslated label serves as key and stays the same in every language.
  const tools = [
    { label: 'common:actions:create', svgFunction: TabIcons.newIcon, onPress: () => chooseNew(folder, onOpen) },
    screenOf(ROUTES.camera) && { label: 'common:labels:camera', svgFunction: TabIcons.cameraIcon, onPress: openCamera },
    hasModal('AudioRecorderModal') && {
      label: 'common:labels:record',
      svgFunction: CommonIcons.microphone,
      onPress: () => onOpen({ window: 'recorder' }),
    },
    screenOf(ROUTES.uploadFile) && { label: 'common:actions:upload', svgFunction: TabIcons.uploadIcon, onPress: openUpload },
  ];
  return (
    <TabFooter>
      {tools.map((tool) => tool && <FooterItem key={tool.label} {...tool} label={t(tool.label)} active={active} />)}
      <FooterItem label={t('common:labels:sortBy')} svgFunction={TabIcons.menuBarsIcon} onPress={chooseOrder} />
    </TabFooter>
  );
};
