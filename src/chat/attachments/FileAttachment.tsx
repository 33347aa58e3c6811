/*
 * Shows a file as a row with its icon, name and status, and has a plain box for one that is gone.
 * Attachment also chooses the row while the record has not come yet, so whatever reads the file
 * must bear undefined: the name is then the loading text and there is no icon. Name and status
 * pass through inOneLine before they are rendered.
 */
import { useContext } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { PENDING, QM_GRAYSCALE_3, QM_GREEN, QM_WHITE } from '../../core/colors';
import { objectIcon, type IconRecord } from '../../icons/choice';
import { inOneLine } from '../../platform/longText';
import { Spinner } from '../../ui/Spinner';
import { centeredRow, font } from '../../ui/styles';
import { SvgUri } from '../../ui/SvgUri';
import { Touch } from '../../ui/Touch';
import type { AttachmentProperties } from './Attachment';
import { struck } from './Info';
import { MediaContext } from './media';

/** Any other file, to be opened by a tap. */
export const FileAttachment = ({ jid, file, hidden, onPress, onLongPress }: AttachmentProperties) => {
  const { t } = useTranslation();
  // The context holds the jid of the file and not the id of a message, so two messages with the
  // same file both show the spinner. While nothing is being opened it is undefined and matches no
  // file.
  const open = useContext(MediaContext).openFile === jid;
  // The spinner takes the place of the icon. Without a record, and with nothing being opened, the
  // row holds the text alone.
  return (
    <Touch onPress={onPress} onLongPress={onLongPress} aria-label={file?.name} style={styles.button}>
      {open && <Spinner color={QM_GREEN} />}
      {!open && file && <SvgUri width={32} height={32} svgXmlData={objectIcon(file as IconRecord)} />}
      <View style={styles.texts}>
        <Text numberOfLines={1} style={[styles.name, hidden && struck]}>
          {file ? inOneLine(file.name) : t('common:actions:loading')}
        </Text>
        {file?.sitrep_status && (
          <Text style={[styles.status, hidden && struck]}>{t('reporting:status', { status: inOneLine(file.sitrep_status) })}</Text>
        )}
      </View>
    </Touch>
  );
};

/** In place of one that somebody has deleted. */
export const UnavailableAttachment = () => {
  // Attachment hands over its press handlers here too, but they are not used: there is nothing to
  // open.
  const { t } = useTranslation();
  return (
    <View style={styles.gone}>
      <Text numberOfLines={1} ellipsizeMode="middle" style={styles.goneText}>
        {t('mobile:attachmentUnavailable')}
      </Text>
    </View>
  );
};

/**
 * Without flexShrink a long name would push the row beyond its greatest width instead of being cut
 * to one line.
 */
const styles = StyleSheet.create({
  button: { ...centeredRow, gap: 12, minHeight: 70, maxWidth: '100%', paddingHorizontal: 12, marginStart: 25 },
  texts: { flexShrink: 1, gap: 2 },
  name: { color: QM_WHITE, ...font.BOLD, fontSize: 16 },
  status: { color: PENDING, ...font.REGULAR, fontSize: 14 },
  gone: { justifyContent: 'center', minHeight: 50, paddingHorizontal: 20, borderRadius: 4, backgroundColor: QM_GRAYSCALE_3 },
  goneText: { color: PENDING, ...font.ITALIC, fontSize: 16, textAlign: 'center' },
});
