/*
 * Random steps of somebody who chats: writing, hiding an own message and sending a file. A
 * recipient is drawn from the own groups or the fixed colleagues, and the sending itself is left
 * to the chat code, with the sentence returned at once. Hiding is also a message, one that points
 * to its target by id.
 */
import { sendMessage } from '../../../../src/chat/sending';
import { canAttach, sendAttachment } from '../../../../src/chat/attachments/sendAttachment';
import { myGroups, setByJid } from '../../../../src/data/sets/selectors';
import { queueChatAttachmentUpload } from '../../../../src/data/transfers/chatUpload';
import { pickedAddress } from '../../../../src/platform/browserFiles';
import { CrashReporter } from '../../../../src/platform/crash';
import { state } from '../../../../src/store/access';
import type { Hand, Step } from '../hand';

const colleagues = () => ['alice', 'bob', 'carol', 'grace'].map((name) => `${name}@localhost`).filter((jid) => jid !== state().me);

const recipient = ({ pick, random }: Hand) => {
  const set = random() < 0.8 ? pick(Object.values(myGroups(state()))) : undefined;
  // One in five goes to a colleague, and so does everything while there are no groups.
  const jid = set?.jid ?? pick(colleagues())!;
  // Only a manager of an incident broadcasts. The pattern has no end mark, so manager-assistant
  // counts too.
  return { jid, name: set?.name ?? jid, broadcast: set?.type === 'incident' && /^manager/.test(set.myAffiliation ?? '') };
};

/**
 * The sender's address has a part after the slash that differs by connection, so only what stands
 * before it is compared.
 */
const mine = () =>
  Object.values(state().chat)
    .flatMap((conversation) => Object.values(conversation))
    .filter(({ from }) => from.startsWith(`${state().me}/`));
const write: Step = (hand) => {
  const to = recipient(hand);
  const text = hand.word(true);
  sendMessage(to, text);
  return `writes "${text}" to ${to.name}`;
};

const hide: Step = ({ pick, word }) => {
  const message = pick(mine().filter(({ pending, type }) => !pending && type === 'text'));
  if (!message) return undefined;
  const text = word(true);
  sendMessage({ jid: message.to, broadcast: false }, text, { type: 'hide', targetMessageId: message.id });
  return `hides "${message.body}", saying "${text}"`;
};

const attach: Step = (hand) => {
  const to = recipient(hand);
  const group = setByJid(state(), to.jid);
  // A colleague is not a set, so a draw that falls on one ends the step here, before any word is
  // used.
  if (!group || !canAttach(to.jid)) return undefined;
  const name = `${hand.word(true)}.txt`;
  const file = { name, uri: pickedAddress(new File([name], name)), size: name.length, type: 'text/plain' };
  queueChatAttachmentUpload({ group, recipient: to.jid, file });
  const text = hand.word(true);
  // Read right after the queueing, without a wait, so the upload must already stand in the store
  // by then.
  const [attachment] = state().pendingAttachments[to.jid];
  sendAttachment(to, text, attachment).catch(CrashReporter.report);
  return `writes "${text}" to ${to.name} with ${name}`;
};

export const messages: Step[] = [write, write, write, hide, attach];
