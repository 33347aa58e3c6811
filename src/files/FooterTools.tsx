import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { setRoute } from '../data/view/navigation';
import { ROUTES, routeTo } from '../data/view/route';
import { CommonIcons } from '../icons/common';
import { TabIcons } from '../icons/tabs';
import { dispatch } from '../store/access';
import { FooterItem } from '../ui/FooterItem';
import { hasModal } from '../ui/modalRegistry';
import { Modals } from '../ui/modals';
import { screenOf } from '../ui/screens';
import { TabFooter } from '../ui/TabFooter';
import { chooseNew } from './creating';
import type { OpenFolder } from './folder';
import { NewReport, type Begun } from './NewReport';
import { chooseOrder } from './sorting';

/** What can be done in the open folder. The camera, the recorder and uploads are there as soon as their screens are. */
export const FooterTools = ({ folder }: { folder: OpenFolder }) => {
  const { t } = useTranslation();
  const { container, nodeId, mayChange, inRecycleBin } = folder;
  const mayAdd = mayChange && !inRecycleBin;
  const place = { containerType: container, nodeId };
  const openCamera = () => dispatch(setRoute(routeTo(ROUTES.camera, [], { from: container, ...place, video: true })));
  const [begun, begin] = useState<Begun>();
  const [isRecording, setRecording] = useState(false);
  const openUpload = () => dispatch(setRoute(routeTo(ROUTES.uploadFile, [], { ...place, picker: 'documents' })));
  return (
    <>
      {begun && <NewReport begun={begun} folder={folder} onClose={() => begin(undefined)} />}
      {isRecording && <Modals.AudioRecorderModal {...place} onClose={() => setRecording(false)} />}
      <TabFooter>
        <FooterItem
          label={t('common:actions:create')}
          svgFunction={TabIcons.newIcon}
          active={mayAdd}
          onPress={() => chooseNew(folder, begin)}
        />
        {screenOf(ROUTES.camera) && (
          <FooterItem label={t('common:labels:camera')} svgFunction={TabIcons.cameraIcon} active={mayAdd} onPress={openCamera} />
        )}
        {hasModal('AudioRecorderModal') && (
          <FooterItem
            label={t('common:labels:record')}
            svgFunction={CommonIcons.microphone}
            active={mayAdd}
            onPress={() => setRecording(true)}
          />
        )}
        {screenOf(ROUTES.uploadFile) && (
          <FooterItem label={t('common:actions:upload')} svgFunction={TabIcons.uploadIcon} active={mayAdd} onPress={openUpload} />
        )}
        <FooterItem label={t('common:labels:sortBy')} svgFunction={TabIcons.menuBarsIcon} onPress={chooseOrder} />
      </TabFooter>
    </>
  );
};
