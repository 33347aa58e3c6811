/*
 * Offers the ways to get a file and passes the chosen one to the caller. Capturing and picking a
 * stored object open a further dialog over the menu, whereas a document from the device replaces
 * the menu with the upload form. The picker, the camera and the upload form share one select
 * function, which hands over the file and then closes everything. Which entries appear depends on
 * the caller's rights and on the dialogs and screens that are registered.
 */
import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, StyleSheet } from 'react-native';
import { QM_LIGHT_GREEN } from '../core/colors';
import { flashMessage } from '../core/flashMessage';
import type { ObjectEntry } from '../data/files/objectIndex';
import type { NodeId } from '../data/files/types';
import type { HandedFile } from '../data/transfers/newFile';
import { ROUTES } from '../data/view/route';
import { CrashReporter } from '../platform/crash';
import { pickDocument, type PickedFile } from '../platform/picker';
import type { FontAwesomeName } from '../ui/FontIcon';
import { ClearOfTalk } from '../ui/ClearOfTalk';
import { hasModal } from '../ui/modalRegistry';
import { Modals } from '../ui/modals';
import { ModalWindow } from '../ui/ModalWindow';
import { screenOf } from '../ui/screens';
import { Spinner } from '../ui/Spinner';
import { fontColor } from '../ui/styles';
import { TitleBar } from '../ui/TitleBar';
import { ButtonWithIconText } from './ButtonWithIconText';
import { UploadFile } from './UploadFile';

type Properties = {
  visible?: boolean;
  label?: string;
  loading?: boolean;
  /** Whether new files can be brought where this one is wanted. */
  canPublish?: boolean;
  /**
   * Narrows the document picker and the object picker to images, turns video off in the camera
   * dialog and hides the audio entry.
   */
  imagesOnly?: boolean;
  onRequestClose: () => void;
  /** Gets a stored object, or a picture that is not uploaded. */
  onFileSelect?: (file: ObjectEntry | HandedFile) => void;
  /** Opens the camera in place of this menu. */
  onOpenCamera?: () => void;
  modal?: boolean;
  textTab?: boolean;
  /** To whom the file goes with the next message. */
  attachTo?: string;
  broadcast?: boolean;
  nodeId?: NodeId;
  rootNodes?: NodeId[];
  filter?: (file: ObjectEntry) => unknown;
  selectable?: (file: ObjectEntry) => boolean;
};
/**
 * The dialog open over the menu. Its close request is the menu's own, so leaving it leaves the
 * menu too.
 */
type Inner = 'picker' | 'camera' | 'audio';

const Entry = ({ text, icon, onPress }: { text: string; icon: FontAwesomeName; onPress: () => void }) => (
  <ButtonWithIconText text={text} iconName={icon} iconSize={32} btnStyle={styles.entry} textStyle={styles.text} onPress={onPress} />
);

const Menu = (properties: Properties) => {
  const { label, loading, canPublish, imagesOnly = false, onRequestClose, onFileSelect, onOpenCamera, attachTo, nodeId } = properties;
  const { modal, textTab, broadcast, rootNodes, filter, selectable } = properties;
  const { t } = useTranslation();
  const [inner, setInner] = useState<Inner>();
  const [file, setFile] = useState<PickedFile>();
  // A ref changes at once, so a second press is seen before any new render; state would still show
  // the old value.
  const isPicking = useRef(false);

  const select = (chosen: ObjectEntry | HandedFile) => {
    // Without a receiver a choice does nothing, and the menu stays open.
    if (!onFileSelect) return;
    onFileSelect(chosen);
    onRequestClose();
  };
  const pick = async () => {
    if (isPicking.current) return;
    isPicking.current = true;
    // The failure is handled in the second argument, so the wait ends normally and the flag below
    // is reset. Otherwise one failed attempt would block the entry until the next mount.
    await pickDocument(imagesOnly).then(setFile, (error) => {
      CrashReporter.report(error);
      flashMessage(t('mobile:errorOpeningFile'));
    });
    isPicking.current = false;
  };
  const openCamera = () => {
    // Only the dialog variant keeps this menu mounted. With onOpenCamera the menu is asked to
    // close first, and then the camera opens in its place.
    if (!onOpenCamera) return setInner('camera');
    onRequestClose();
    onOpenCamera();
  };
  // Spread into both the upload form and the camera dialog, so that they end in the same way.
  const handBack = { handleFileSelect: select, onRequestClose };
  // Stands after all the hooks, since React needs the same hooks in each render. Once a file is
  // set, the menu and its inner dialogs are no longer rendered.
  if (file) {
    // An empty or absent attachTo makes fromAttachment false.
    const target = { recipient: attachTo, fromAttachment: !!attachTo, broadcast, nodeId };
    return <UploadFile {...target} {...handBack} modal={modal} textTab={textTab} file={file} />;
  }

  // Asks for the variant that openCamera would use: the camera screen if the caller opens it, else
  // the dialog. The entry is left out if that one does not exist.
  const hasCamera = onOpenCamera ? screenOf(ROUTES.camera) : hasModal('CameraModal');
  return (
    <ClearOfTalk>
      <ScrollView contentContainerStyle={styles.menu}>
        {loading && <Spinner color={QM_LIGHT_GREEN} />}
        <TitleBar title={label} color={fontColor.HEADING} onClose={onRequestClose} style={styles.title} />
        {canPublish && hasCamera && <Entry text={t('mobile:capturePhoto')} icon="camera" onPress={openCamera} />}
        {canPublish && !imagesOnly && hasModal('AudioRecorderModal') && (
          <Entry text={t('mobile:captureAudio')} icon="microphone" onPress={() => setInner('audio')} />
        )}
        {canPublish && <Entry text={t('common:actions:uploadFile')} icon="upload" onPress={pick} />}
        <Entry text={t('common:actions:selectQMObject')} icon="hand-pointer-o" onPress={() => setInner('picker')} />
        {inner === 'picker' && (
          <Modals.FilePicker
            visible
            onFileSelect={select}
            rootNodes={rootNodes}
            filter={filter}
            imagesOnly={imagesOnly}
            loading={loading}
            selectable={selectable}
            onRequestClose={onRequestClose}
          />
        )}
        {inner === 'camera' && <Modals.CameraModal visible video={!imagesOnly} {...handBack} />}
        {inner === 'audio' && <Modals.AudioRecorderModal visible chatRecipient={attachTo} nodeId={nodeId} onClose={onRequestClose} />}
      </ScrollView>
    </ClearOfTalk>
  );
};

/** Where a screen gets a file from: the camera, the microphone, the device, or what is stored already. */
export const FileModal = ({ visible = true, ...menu }: Properties) => (
  <ModalWindow visible={visible} onRequestClose={menu.onRequestClose} accessibilityLabel={menu.label}>
    <Menu {...menu} />
  </ModalWindow>
);

/**
 * flexGrow lets a short menu fill the height, while a longer one still scrolls.
 */
const styles = StyleSheet.create({
  menu: { flexGrow: 1, gap: 4, paddingBottom: 8 },
  title: { marginBottom: 8 },
  entry: { alignItems: 'center', alignSelf: 'center', gap: 4, minWidth: 160, paddingVertical: 10 },
  text: { fontSize: 16 },
});
