import { readDate } from '../core/dates';
import { action, andClose } from '../data/view/menu';
import { showModal } from '../data/view/slices';
import { i18n } from '../i18n';
import { dispatch } from '../store/access';
import { copyToClipboard } from '../ui/copyToClipboard';
import type { Row } from './rows';
import { sendMessage } from './sending';
import type { PressedMessage } from './TextMessage';

const { t } = i18n;

// What people have written may look like a placeholder or a nested text, and has to stay as it is.
const LITERAL = { nest: false, interpolation: { escapeValue: false, skipOnVariables: true } };

const localTime = (date: Date) => ({ date: date.toLocaleDateString(), time: date.toLocaleTimeString() });

/** A message in the way that mail quotes it, with room for an answer below. */
const quoteOf = ({ message: { body, delay }, from, file }: Row) => {
  const quoted = [body, file && `[${file.name}]`].filter(Boolean).join('\n\n');
  const message = quoted.replace(/^/gm, '> ').replaceAll('\r', '');
  return `${t('chat:quotedMessage', { ...localTime(readDate(delay)), from, message, ...LITERAL })}\n\n`;
};

/** Takes one of my messages away from everybody. What it said travels along, to be revealed. */
const hide = ({ message: { id, to, body }, from }: Row) => {
  const note = t('chat:hiddenMessage', { ...localTime(new Date()), from, message: body, ...LITERAL });
  sendMessage({ jid: to, broadcast: false }, note, { type: 'hide', targetMessageId: id });
};

/** What a long press offers. */
export const showMessageActions = (pressed: PressedMessage, quote: (text: string) => void) => {
  const { row, showHidden, onToggleHidden, fromAttachment } = pressed;
  const { body, hidden, pending } = row.message;
  const fileName = fromAttachment ? row.file?.name : undefined;
  const entry = (key: string, work: () => unknown, values?: Record<string, string>) => action(t(key, values), '', andClose(work));

  const options =
    hidden && !showHidden
      ? [entry('chat:action:reveal', onToggleHidden)]
      : [
          fileName
            ? entry('common:actions:copyNoun', () => copyToClipboard(fileName), { noun: t('common:labels:filename') })
            : body && !fromAttachment && entry('common:actions:copy', () => copyToClipboard(body)),
          entry('chat:action:quote', () => quote(quoteOf(row))),
          hidden && entry('chat:action:hideAgain', onToggleHidden),
          // Before the server has given it an id, nobody else would know which one is meant.
          row.isMine && !hidden && !pending && entry('chat:action:hide', () => hide(row)),
        ];
  dispatch(showModal({ type: 'select', label: fileName ?? t('common:labels:message'), options: options.filter((option) => !!option) }));
};
