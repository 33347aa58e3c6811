/*
 * Lays out one message as a row: a coloured bar, the header, then the body with its attachment,
 * and the sending state while it is pending. A hidden message shows a placeholder until it is
 * tapped, and whether it is revealed is kept in the row itself. Long presses, names and
 * attachments are passed to the host, which gets what it needs to toggle the row from outside.
 */
import type { TFunction } from 'i18next';
import { memo, useState } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { PENDING, QM_GRAYSCALE_3 } from '../core/colors';
import { attachmentJid } from '../data/chat/message';
import { font, fullHeight } from '../ui/styles';
import { Touch } from '../ui/Touch';
import { Attachment } from './attachments/Attachment';
import { MessageState } from './MessageState';
import type { Row } from './rows';
import { TextMessageBody } from './TextMessageBody';
import { TextMessageHeader } from './TextMessageHeader';

/** What a long press says about the message under it. */
export type PressedMessage = {
  /**
   * The row and showHidden are as they were at the moment of the press and do not follow later
   * changes.
   */
  row: Row;
  /** It is hidden, and this row shows it all the same. */
  showHidden: boolean;
  /**
   * Can be called after the press, as from a menu, because it flips the state that holds by then.
   */
  onToggleHidden: () => void;
  /**
   * True when the attachment was pressed, false for the text and the rest of the row.
   */
  fromAttachment: boolean;
};

/** What the rows ask of their screen. It stays the same while the screen is open. */
export type RowHost = {
  onUsernamePress: (jid: string, name: string) => void;
  onLongPress: (pressed: PressedMessage) => void;
  onOpenAttachment: (jid: string) => void;
};

/**
 * The row is memoized, so filter, host and t should keep their identity; a new object for each
 * render would draw all rows again.
 */
type Properties = { row: Row; filter: readonly string[]; host: RowHost; t: TFunction };

/** One message of the conversation. */
export const TextMessage = memo(({ row, filter, host, t }: Properties) => {
  const { message, isMine, color } = row;
  // Belongs to this mounted row: if the list drops the row and mounts it anew, the message is
  // covered again.
  const [showHidden, setShowHidden] = useState(false);
  const attached = attachmentJid(message);
  const toggle = () => setShowHidden((shown) => !shown);
  // Gives back a handler, so the source of the press is fixed at render while the data for the
  // host is gathered on the press.
  const pressLong = (fromAttachment: boolean) => () => host.onLongPress({ row, showHidden, onToggleHidden: toggle, fromAttachment });

  // The row reacts to a tap only if the message is hidden. Body and attachment get their own long
  // press handlers, since an inner touchable would otherwise keep the gesture from the row.
  return (
    <Pressable
      role="article"
      onPress={message.hidden ? toggle : undefined}
      onLongPress={pressLong(false)}
      style={[styles.row, isMine ? styles.mine : styles.theirs]}
    >
      <View style={[styles.bar, isMine ? styles.atEnd : styles.atStart, { backgroundColor: message.pending ? PENDING : color }]} />
      <TextMessageHeader row={row} filter={filter} showHidden={showHidden} onNamePress={host.onUsernamePress} t={t} />
      {message.hidden && !showHidden ? (
        <Touch onPress={toggle} style={styles.hidden}>
          <Text style={styles.hiddenText}>{t('chat:messageHidden')}</Text>
        </Touch>
      ) : (
        <>
          <TextMessageBody message={message} isMine={isMine} onLongPress={pressLong(false)} />
          {attached && (
            <Attachment
              id={message.id}
              jid={attached}
              attachment={message.attachment as object}
              file={row.file}
              sent={isMine}
              hidden={message.hidden}
              onPress={() => host.onOpenAttachment(attached)}
              onLongPress={pressLong(true)}
            />
          )}
        </>
      )}
      {message.pending && <MessageState row={row} t={t} />}
    </Pressable>
  );
});
TextMessage.displayName = 'TextMessage';

/**
 * The side with the bar has a padding of 15 instead of 10, which makes up for the bar's width of
 * 5. Start and end, unlike left and right, follow the writing direction.
 */
const styles = StyleSheet.create({
  row: { padding: 10, borderBottomWidth: StyleSheet.hairlineWidth, borderBottomColor: 'rgb(90,90,90)' },
  mine: { alignItems: 'flex-end', paddingEnd: 15 },
  theirs: { alignItems: 'flex-start', paddingStart: 15 },
  bar: { ...fullHeight, width: 5 },
  atStart: { start: 0 },
  atEnd: { end: 0 },
  hidden: { justifyContent: 'center', minHeight: 44, paddingHorizontal: 12, borderRadius: 4, backgroundColor: QM_GRAYSCALE_3 },
  hiddenText: { color: PENDING, ...font.ITALIC, fontSize: 16 },
});
