/*
 * Draws the chip for a file that is waiting to be sent: its picture or icon with a badge, its
 * name, its status and a button to remove it. The attachment itself comes in as a property, while
 * the status is worked out from the upload that its uploadId names in the store and from the
 * connection. Nothing is changed here; a removal is handed to onCancel.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { PENDING, QM_ERROR, QM_GRAYSCALE_2, QM_GRAYSCALE_5, QM_GREEN, QM_WHITE } from '../core/colors';
import { hasConnection } from '../data/account/slices';
import type { PendingAttachment as Attachment } from '../data/chat/slices';
import { ACTION, type Action } from '../data/files/actionRules';
import { State } from '../data/transfers/uploadBundle';
import { objectIcon, type IconRecord } from '../icons/choice';
import { CommonIcons } from '../icons/common';
import { FileIcons } from '../icons/files';
import { ApiEndpoints } from '../net/endpoints';
import { buildEndpoint } from '../net/servers';
import { MiddleText } from '../platform/middleText';
import { useSelect } from '../store/hooks';
import { EncryptedImage } from '../ui/EncryptedImage';
import { IconButton } from '../ui/IconButton';
import { Spinner } from '../ui/Spinner';
import { centeredRow, font } from '../ui/styles';
import { SvgUri } from '../ui/SvgUri';

/**
 * Functions, so that an icon is built when it is needed. An action without an entry here gets no
 * badge.
 */
const BADGES: Partial<Record<Action, () => string>> = {
  [ACTION.COPY]: () => FileIcons.copyIcon(),
  [ACTION.SHARE_EDIT]: () => CommonIcons.shareIcon(),
  [ACTION.SHARE_READ_ONLY]: () => CommonIcons.shareIcon(QM_GRAYSCALE_5),
};

/** What happens to a stored file when it is sent. */
const PendingAttachmentActionBadge = ({ action }: { action?: Action }) => {
  // Undefined both without an action and for one that BADGES does not list; either way nothing is
  // drawn.
  const icon = action && BADGES[action]?.();
  if (!icon) return null;
  return (
    <View style={styles.badge}>
      <SvgUri width={16} height={16} svgXmlData={icon} />
    </View>
  );
};

/**
 * The picture is loaded from the server by the thumbnail's path; a file without one gets the icon
 * of its type.
 */
const PendingAttachmentThumbnail = ({ attachment }: { attachment: Attachment }) => {
  const { thumbnail, jid, name, action } = attachment;
  return (
    <View>
      {thumbnail ? (
        <EncryptedImage
          tag={`t_${jid}`}
          name={name}
          url={buildEndpoint(ApiEndpoints.OBJECT_PREFIX + thumbnail)}
          resizeMode="cover"
          style={styles.picture}
        />
      ) : (
        <SvgUri height={50} width={50} svgXmlData={objectIcon(attachment as IconRecord)} />
      )}
      <PendingAttachmentActionBadge action={action} />
    </View>
  );
};

/** Whether it can go out. */
const PendingAttachmentStatus = ({ attachment: { uploadId, isSending } }: { attachment: Attachment }) => {
  const { t } = useTranslation();
  // Undefined has two causes: no uploadId, or an id for which the store has no entry yet. The
  // lines below tell them apart by looking at uploadId again.
  const upload = useSelect(({ uploads }) => (uploadId ? uploads.details[uploadId] : undefined));
  const isConnected = useSelect(hasConnection);
  const hasEnded = upload?.state === State.ERROR;
  // Without a network it goes on by itself with the next one.
  const waits = !!uploadId && (!upload || hasEnded) && !isConnected;
  // The same ended upload counts as failed with a connection and as waiting without one, so the
  // two never hold together.
  const hasFailed = hasEnded && isConnected;
  // An upload is named until the server has the file.
  const isBusy = isSending || (!!uploadId && !hasEnded && !waits);
  // Busy is asked first, so isSending hides a wait or an error. With uploadId '1' and no entry in
  // the store, the file waits while offline and is processing while online; with uploadId null and
  // isSending unset, it is ready.
  const key = isBusy ? 'chat:processing' : waits ? 'mobile:uploadPending' : hasFailed ? 'common:labels:error' : 'chat:readyToSend';
  return (
    <View style={styles.status}>
      {isBusy ? (
        <Spinner size="small" color={QM_GREEN} />
      ) : (
        <View style={[styles.dot, { backgroundColor: hasFailed ? QM_ERROR : waits ? PENDING : QM_GREEN }]} />
      )}
      <Text style={styles.text}>{t(key)}</Text>
    </View>
  );
};

/**
 * Both ids go to onCancel, since a file may still have an upload under way or have none any more.
 */
type Properties = { attachment?: Attachment; onCancel: (attachmentId: string, uploadId?: string | null) => void };

/** The file that goes out with the text above it. */
export const PendingAttachment = ({ attachment, onCancel }: Properties) => {
  const { t } = useTranslation();
  // Must stay below useTranslation: a hook has to be called on each render, also on one without an
  // attachment.
  if (!attachment) return null;
  const { attachmentId, uploadId, name, isSending } = attachment;
  return (
    <View style={styles.chip}>
      <PendingAttachmentThumbnail attachment={attachment} />
      <View style={styles.texts}>
        <MiddleText style={styles.name}>{name}</MiddleText>
        <PendingAttachmentStatus attachment={attachment} />
      </View>
      {/* On its way it cannot be held back any more. */}
      {!isSending && (
        <IconButton
          svgFunction={CommonIcons.cancelIcon(QM_WHITE)}
          svgWidth={16}
          svgHeight={16}
          onPress={() => onCancel(attachmentId, uploadId)}
          accessibilityLabel={`${t('common:actions:remove')}, ${name}`}
        />
      )}
    </View>
  );
};

/**
 * The badge is a circle: 16 for the icon and 3 of padding on both sides make 22, twice its radius
 * of 11. The texts may shrink, so that a long name leaves room for the remove button.
 */
const styles = StyleSheet.create({
  chip: {
    ...centeredRow,
    alignSelf: 'flex-start',
    gap: 10,
    maxWidth: '100%',
    margin: 8,
    padding: 6,
    borderRadius: 8,
    backgroundColor: QM_GRAYSCALE_2,
  },
  picture: { width: 50, height: 50, borderRadius: 6 },
  badge: { position: 'absolute', end: -4, bottom: -4, padding: 3, borderRadius: 11, backgroundColor: '#000' },
  texts: { flexShrink: 1, gap: 4, overflow: 'hidden' },
  name: { color: QM_WHITE, ...font.BOLD, fontSize: 15 },
  status: { ...centeredRow, gap: 6, minHeight: 20 },
  dot: { width: 10, height: 10, borderRadius: 5 },
  text: { color: PENDING, ...font.REGULAR, fontSize: 14 },
});
