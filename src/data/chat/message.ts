import type { State } from '../../store/access';
import { senderOf } from '../../core/jid';
import { isRecord } from '../../core/utils';
import { first, xmlText, type Element } from '../../core/xml';
import { isJid } from '../../net/xmpp/elements';

export type MessageType = 'text' | 'hide' | 'emergency' | 'broadcast';

/** A received message names the attached object; one that is being written may hold more, or only the object's JID. */
export type Attachment = string | { jid?: string; uploadId?: string; [field: string]: unknown };

/** The plain form of a message, in which the store keeps it. */
export type MessageRecord = {
  id: string;
  type: MessageType;
  to: string;
  toAlias?: string;
  /** The sender with the device's resource. */
  from: string;
  fromAlias?: string;
  body: string;
  /** "2025-01-01T12:00:00Z" */
  delay: string;
  attachment?: Attachment | null;
  attachmentInfo?: AttachmentRecord;
  /** The message that a "hide" hides. */
  targetMessageId?: string | null;
};

type AttachmentRecord = { uri: string; thumbnailUrl: string; width?: number; height?: number };

/** What is posted; the server gives the message its id and its sender. */
type MessageRequest = { to: string; body: string; delay: string; attachment?: Attachment | null; broadcast?: true };

// Whatever a stranger's program has written there: screens cut, sort and compare texts.
const textOf = (value: unknown) => (value === undefined || value === null || typeof value === 'object' ? undefined : String(value));

/** The size and the links of an attached picture. */
export class AttachmentInfo {
  constructor(
    public uri: string,
    public thumbnailUrl: string,
    public width?: number,
    public height?: number,
  ) {}

  static fromXML(element?: Element | null) {
    if (!element) return undefined;
    const text = (name: string) => element.getAttribute(name) ?? '';
    const number = (name: string) => (text(name) ? Number(text(name)) : undefined);
    return new AttachmentInfo(text('uri'), text('thumbnailUrl'), number('width'), number('height'));
  }

  static fromRequest(record?: unknown) {
    if (!isRecord(record)) return undefined;
    const { uri, thumbnailUrl, width, height } = record;
    return new AttachmentInfo(textOf(uri) ?? '', textOf(thumbnailUrl) ?? '', Number(width), Number(height));
  }

  toObject(): AttachmentRecord {
    return { ...this };
  }
}

export class Message {
  // The server keeps bodies as plain text, so these two kinds travel as prefixes that anybody could also type.
  static readonly UNSAFE_EMERGENCY_ALERT_PREFIX = '(~)EMERGENCY|';
  static readonly UNSAFE_HIDE_PREFIX = '(~)HIDE|';
  static readonly VERSION_EMERGENCY_PREFIX = 0;

  constructor(
    public id: string,
    public type: MessageType,
    public to: string,
    public toAlias: string | undefined,
    public from: string,
    public fromAlias: string | undefined,
    public body: string,
    public delay: string,
    public attachment?: Attachment | null,
    public attachmentInfo?: AttachmentInfo | null,
    public targetMessageId: string | null = null,
  ) {
    this.body = xmlText(body);
  }

  private static of({ id, type, to, toAlias, from, fromAlias, body, delay, attachment, attachmentInfo, targetMessageId }: MessageRecord) {
    const info = attachmentInfo && AttachmentInfo.fromRequest(attachmentInfo);
    return new Message(id, type, to, toAlias, from, fromAlias, body, delay, attachment, info, targetMessageId);
  }

  static fromXML(version: number | undefined, element: Element) {
    return Message.of(readPushed(version, element));
  }

  static fromRequest(version: number | undefined, record: unknown) {
    return Message.of(readTold(version, record));
  }

  /** The rest of a body after the hide prefix: the hidden message's id, a bar, and the text. */
  static parseHideMessage(rest: string) {
    const bar = rest.indexOf('|');
    return bar < 0 ? undefined : { targetMessageId: rest.slice(0, bar), body: rest.slice(bar + 1) };
  }

  toObject(): MessageRecord {
    return { ...this, attachmentInfo: this.attachmentInfo?.toObject() };
  }

  toRequest(): MessageRequest {
    return requestOf(this.toObject());
  }
}

/** A message that is written here. Without `xmlText` the server's copy would have another text, and both would be shown. */
export const writeMessage = (message: MessageRecord): MessageRecord => ({ ...message, body: xmlText(message.body) });

/** What is posted of a message. */
export const requestOf = ({ to, body, delay, attachment, type, targetMessageId }: MessageRecord): MessageRequest => {
  const request = { to, body, delay, attachment };
  switch (type) {
    case 'emergency':
      return { ...request, body: Message.UNSAFE_EMERGENCY_ALERT_PREFIX + body };
    case 'hide':
      return { ...request, body: `${Message.UNSAFE_HIDE_PREFIX}${targetMessageId}|${body}` };
    case 'broadcast':
      return { ...request, broadcast: true };
    case 'text':
      return request;
  }
};

/** It takes another message back, and never shows itself: whoever followed its mark would find nothing. */
export const isUnseen = ({ type }: MessageRecord) => type === 'hide';

/** Given to the readers of messages: only while the panic button is enabled is the emergency prefix more than text. */
export const messageVersion = ({ settings }: State) => (settings.panicButtonEnabled ? Message.VERSION_EMERGENCY_PREFIX : undefined);

type Body = { type: MessageType; body: string; targetMessageId?: string };

const readBody = (version: number | undefined, body: string, serverType?: string): Body => {
  const after = (prefix: string) => (body.startsWith(prefix) ? body.slice(prefix.length) : undefined);

  const hiding = after(Message.UNSAFE_HIDE_PREFIX);
  if (hiding !== undefined) {
    const target = Message.parseHideMessage(hiding);
    return target ? { type: 'hide', ...target } : { type: 'text', body };
  }
  const emergency = version === Message.VERSION_EMERGENCY_PREFIX ? after(Message.UNSAFE_EMERGENCY_ALERT_PREFIX) : undefined;
  if (emergency !== undefined) return { type: 'emergency', body: emergency.trim() };
  return { type: serverType === 'incident' || serverType === 'agency' ? 'broadcast' : 'text', body };
};

/** Whether it is a call for help that was read while the panic button was believed to be off. */
export const isPossibleCall = ({ type, body }: MessageRecord) =>
  (type === 'text' || type === 'broadcast') && body.startsWith(Message.UNSAFE_EMERGENCY_ALERT_PREFIX);
export const asCall = <M extends MessageRecord>(message: M): M => ({
  ...message,
  ...readBody(Message.VERSION_EMERGENCY_PREFIX, message.body),
});

/** In their chats the server puts the set before the sender. */
const FROM_SET = ['group', 'incident', 'incidentmt'];

/** Every field is named, or one that is forgotten would go as soon as the server's copy comes. */
type Told = { [field in keyof Required<MessageRecord>]: MessageRecord[field] };

/** Its record in the JSON of a history. */
const readTold = (version: number | undefined, given: unknown): Told => {
  const told = isRecord(given) ? given : {};
  const [body, attachment] = [textOf(told.body), textOf(told.attachment)];
  if (body === undefined) throw new Error('A message without its text');
  return {
    id: textOf(told.id) ?? '',
    to: textOf(told.to) ?? '',
    toAlias: textOf(told.toAlias),
    from: textOf(told.from) ?? '',
    fromAlias: textOf(told.fromAlias),
    delay: textOf(told.delay) ?? '',
    attachment: attachment ? { jid: attachment } : null,
    attachmentInfo: AttachmentInfo.fromRequest(told.attachmentInfo)?.toObject(),
    targetMessageId: null,
    ...readBody(version, body, textOf(told.type)),
  };
};

/** Its element in a push: it has the same fields under other names. */
const readPushed = (version: number | undefined, element: Element): MessageRecord => {
  const text = (name: string) => element.getAttribute(name) ?? '';
  const delay = first(element, 'delay');
  if (!delay) throw new Error('A message without its time');
  const told = {
    id: text('id'),
    to: text('to'),
    toAlias: text('to_alias'),
    from: FROM_SET.includes(text('type')) ? senderOf(text('from')) : text('from'),
    fromAlias: text('from_alias'),
    body: first(element, 'body')?.textContent ?? '',
    delay: delay.getAttribute('stamp'),
    attachment: first(element, 'attachment')?.attributes.item(0)?.value,
    type: text('type'),
  };
  return { ...readTold(version, told), attachmentInfo: AttachmentInfo.fromXML(first(element, 'attachment_info'))?.toObject() };
};

/** The file that came with a message. */
export const attachmentJid = ({ attachment }: Partial<Pick<MessageRecord, 'attachment'>>) =>
  (typeof attachment === 'object' ? attachment?.jid : attachment) || undefined;

/** Whether it can be shown and answered, and has its place in a conversation. */
const isWhole = ({ id, from, delay }: MessageRecord) => !!id && isJid(from) && !Number.isNaN(Date.parse(delay));

/** A message that the server has pushed. Nothing for one that names no sender or time. */
export const readPush = (version: number | undefined, element: Element) => {
  const message = readPushed(version, element);
  return isWhole(message) ? message : undefined;
};

/** The messages of a history that the server sent. One that cannot be read, or has no sender or time, must not cost the others. */
export const readHistory = (version: number | undefined, history: unknown): MessageRecord[] => {
  if (!Array.isArray(history)) return [];
  return history.flatMap((record) => {
    try {
      const message = readTold(version, record);
      return isWhole(message) ? [message] : [];
    } catch {
      return [];
    }
  });
};
