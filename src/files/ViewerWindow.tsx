/*
 * Frames a viewer's content with a header that holds the way back, the object's name and two
 * actions on the stored file. The object is read from the store by its jid, so the name and the
 * buttons follow the record as it arrives or changes. Both actions run apart from the rendering
 * and tell their outcome by an alert.
 */
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import { QM_GREEN, QM_LIGHTGRAY, QM_WHITE } from '../core/colors';
import type { ObjectRecord } from '../data/files/types';
import { AbortableError } from '../data/transfers/download';
import { failureText } from '../data/transfers/failure';
import { downloadObject, openObject } from '../data/transfers/objectFiles';
import { i18n } from '../i18n';
import { FileIcons } from '../icons/files';
import { Alert } from '../platform/alert';
import { FileError, Files } from '../platform/files';
import { MiddleText } from '../platform/middleText';
import { UtilsModule } from '../platform/utils';
import { useSelect } from '../store/hooks';
import { BackArrow } from '../ui/BackArrow';
import { IconButton } from '../ui/IconButton';
import { ModalWindow } from '../ui/ModalWindow';
import { centeredRow, font } from '../ui/styles';

const openElsewhere = async (object: ObjectRecord) => {
  try {
    await openObject({ object });
  } catch (error) {
    Alert.alert(i18n.t('common:labels:error'), failureText(error));
  }
};

/**
 * Downloading and keeping are two steps: downloadObject calls copy with a path once it has the
 * file, and copy makes a new file under the object's name and type and fills it. The name returned
 * is the one createFile gave, which need not be the object's own.
 */
const saveCopy = async (object: ObjectRecord) => {
  const copy = async (path: string) => {
    const { uri, filename } = await UtilsModule.createFile(object.name, object.type);
    await Files.copy(path, uri);
    return filename;
  };
  try {
    // The argument is awaited before the alert is called, so success is announced only when the
    // copy is complete; a failure on the way goes to the catch instead.
    Alert.alert(i18n.t('common:labels:downloaded'), await downloadObject(object, { onComplete: copy }));
  } catch (error) {
    // An aborted download ends without a message.
    if (error instanceof AbortableError) return;
    // Only a FileError is explained in its own words; anything else gets the general apology.
    Alert.alert(i18n.t('common:labels:error'), error instanceof FileError ? failureText(error) : i18n.t('common:err:sorrySomethingWrong'));
  }
};

/**
 * The header starts these without awaiting them, so each run has to catch its own errors; a
 * rejection would reach nobody. The icons are functions because their colour depends on whether
 * the object is known.
 */
const ACTIONS = [
  { label: 'common:actions:open', icon: FileIcons.popupIcon, run: openElsewhere },
  { label: 'common:actions:download', icon: FileIcons.downloadIcon, run: saveCopy },
];

type Properties = {
  jid: string;
  /** Stands for the name while the object is not known. */
  noun: string;
  onClose: () => void;
  children: ReactNode;
};

/** A stored file over the whole screen, which can also be opened by another app or be kept. */
export const ViewerWindow = ({ jid, noun, onClose, children }: Properties) => {
  const { t } = useTranslation();
  // Undefined while the store has no such object. The window still opens then, under the
  // translated noun and with both actions disabled, because they need the record.
  const object = useSelect(({ objects }) => objects.get(jid));
  const name = object?.name ?? t(noun);
  return (
    <ModalWindow visible onRequestClose={onClose} accessibilityLabel={name}>
      <View style={styles.header}>
        <BackArrow onPress={onClose} />
        <View style={styles.name}>
          <MiddleText role="heading" style={styles.title}>
            {name}
          </MiddleText>
        </View>
        {ACTIONS.map(({ label, icon, run }) => (
          <IconButton
            key={label}
            svgFunction={icon(object ? QM_GREEN : QM_LIGHTGRAY)}
            svgWidth={26}
            svgHeight={26}
            disabled={!object}
            onPress={() => object && void run(object)}
            accessibilityLabel={t(label)}
          />
        ))}
      </View>
      {children}
    </ModalWindow>
  );
};

const styles = StyleSheet.create({
  header: { ...centeredRow, gap: 8, minHeight: 58, paddingHorizontal: 8 },
  name: { flex: 1 },
  title: { color: QM_WHITE, ...font.BOLD, fontSize: 18 },
});
