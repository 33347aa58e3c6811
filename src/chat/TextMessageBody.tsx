import { memo } from 'react';
import { Pressable, StyleSheet, Text } from 'react-native';
import { BLACK, BROADCAST_CHAT_MSG, FROM_CHAT_MSG, PENDING, QM_GRAYSCALE_3, TO_CHAT_MSG } from '../core/colors';
import type { ShownMessage } from '../data/chat/selectors';
import { font } from '../ui/styles';
import { urlify } from '../ui/urlify';

type Properties = { message: ShownMessage; isMine: boolean; onLongPress: () => void };

const looks = StyleSheet.create({
  hidden: { color: PENDING, textDecorationLine: 'line-through', backgroundColor: QM_GRAYSCALE_3 },
  broadcast: { color: BLACK, backgroundColor: BROADCAST_CHAT_MSG },
  // The bright colour of links is not read on yellow.
  broadcastLink: { backgroundColor: BLACK },
  // White on red is read only when it is large.
  emergency: { fontSize: 19, backgroundColor: 'red' },
  mine: { backgroundColor: TO_CHAT_MSG },
  theirs: { backgroundColor: FROM_CHAT_MSG },
});

const lookOf = ({ hidden, type }: ShownMessage, isMine: boolean) => {
  if (hidden) return looks.hidden;
  if (type === 'broadcast' || type === 'emergency') return looks[type];
  return isMine ? looks.mine : looks.theirs;
};

/** The text of a message, with its links to be tapped. */
export const TextMessageBody = memo(({ message, isMine, onLongPress }: Properties) => {
  const { body, hidden, pending, attachment } = message;
  if (!body) return null;
  const look = lookOf(message, isMine);
  const text = (
    <Text style={[styles.text, look, pending && styles.pending, attachment ? styles.above : undefined]}>
      {urlify(body, look === looks.broadcast ? looks.broadcastLink : undefined)}
    </Text>
  );
  // A tap beside a revealed text hides it again; one on it does not.
  return hidden ? <Pressable onLongPress={onLongPress}>{text}</Pressable> : text;
});
TextMessageBody.displayName = 'TextMessageBody';

const styles = StyleSheet.create({
  text: {
    maxWidth: '100%',
    paddingHorizontal: 10,
    paddingVertical: 6,
    borderRadius: 4,
    overflow: 'hidden',
    color: '#fff',
    ...font.BOLD,
    fontSize: 16,
    lineHeight: undefined,
    writingDirection: 'auto',
  },
  pending: { opacity: 0.75 },
  above: { marginBottom: 10 },
});
