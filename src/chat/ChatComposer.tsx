import { useCallback, useEffect, useEffectEvent, useImperativeHandle, useRef, useState, type ReactNode, type Ref } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, TextInput, useWindowDimensions, View, type StyleProp, type ViewStyle } from 'react-native';
import type { AudioRecording } from '../platform/audioRecorder';
import { editField } from '../platform/focus';
import { colors, font, noFocusRing } from '../ui/styles';
import { useBelowTalk } from '../ui/talkButton';
import { fromStart } from '../ui/turned';
import { useIsAcross } from '../ui/useIsAcross';
import { AudioRecorderInline, type AudioRecorderHandle } from './AudioRecorderInline';
import { ComposerControls } from './ComposerControls';

const ComposerInputLimits = { MIN_HEIGHT: 50, MAX_HEIGHT: 300 };
/** In a low window the box leaves the messages some room. */
const LARGEST_SHARE = 0.3;
/** On a phone held across everything stands in one line. */
const LOW = 500;
/** A name without end would fill the box before anything is written. */
const LONGEST_NAME = 60;

export type ComposerHandle = {
  /** For whom the text is. */
  readonly jid: string;
  value: string;
  focus: () => void;
  blur: () => void;
  clear: () => void;
};

type Properties = {
  ref?: Ref<ComposerHandle>;
  jid: string;
  /** Their name. */
  recipient: string;
  /** What was typed for this recipient before. */
  draft: string;
  /** Something else than text waits to be sent. */
  hasAttachment: boolean;
  /** A message with a file is on its way to the server. */
  isSending: boolean;
  onSubmit: (text: string) => void;
  /** The composer goes, with this text in it. */
  onLeave: (text: string) => void;
  onAttach?: () => void;
  /** A voice note has been recorded. Without it none can be. */
  onAudioRecordingComplete?: (recording: AudioRecording) => void;
  onQuickText: () => void;
  style?: StyleProp<ViewStyle>;
  /** Below the text. */
  children?: ReactNode;
};

// The browser's own way to make the box as high as its text. Phones do so by themselves.
const growing = { fieldSizing: 'content' } as object;

/** Where one writes to a recipient. Give it the recipient as its key: each has a text of their own. */
export const ChatComposer = (properties: Properties) => {
  const { ref, jid, recipient, draft, hasAttachment, isSending, onSubmit, onLeave, onAttach, onQuickText, style, children } = properties;
  const { onAudioRecordingComplete } = properties;
  const { t } = useTranslation();
  const input = useRef<TextInput>(null);
  const recorder = useRef<AudioRecorderHandle>(null);
  const record = useCallback(() => recorder.current?.start(), []);
  const [text, setText] = useState(draft);
  // Whoever reads the text gets every keystroke, also those that are not drawn yet.
  const now = useRef(draft);
  const { height } = useWindowDimensions();
  const isLow = useIsAcross() && height < LOW;
  const highest = Math.max(ComposerInputLimits.MIN_HEIGHT, Math.min(ComposerInputLimits.MAX_HEIGHT, height * LARGEST_SHARE));

  const [size, setSize] = useState<number>();
  useBelowTalk(size);

  const change = (next = '') => {
    now.current = next;
    setText(next);
  };
  useImperativeHandle(ref, () => ({
    jid,
    get value() {
      return now.current;
    },
    set value(next) {
      change(next);
    },
    focus: () => editField(input.current),
    blur: () => input.current?.blur(),
    clear: () => change(),
  }));
  const leave = useEffectEvent(() => onLeave(now.current));
  useEffect(() => () => leave(), []);

  const canSend = !isSending && (text !== '' || hasAttachment);
  const submit = () => canSend && onSubmit(now.current);
  const name = recipient.length > LONGEST_NAME ? `${recipient.slice(0, LONGEST_NAME)}…` : recipient;
  const label = t('common:labels:toName', { name });
  return (
    <View onLayout={({ nativeEvent }) => setSize(nativeEvent.layout.height)} style={[styles.composer, isLow && styles.low, style]}>
      <View style={[styles.message, isLow && styles.beside]}>
        <TextInput
          ref={input}
          multiline
          value={text}
          onChangeText={change}
          onSubmitEditing={submit}
          placeholder={label}
          placeholderTextColor="#999"
          aria-label={label}
          returnKeyType="none"
          style={[styles.input, fromStart(), growing, { maxHeight: highest }]}
        />
        {children}
      </View>
      <View>
        <ComposerControls
          canSend={canSend}
          onAttach={onAttach}
          onQuickText={onQuickText}
          onVoice={onAudioRecordingComplete && record}
          onSubmit={submit}
        />
        {onAudioRecordingComplete && <AudioRecorderInline ref={recorder} onRecordingComplete={onAudioRecordingComplete} />}
      </View>
    </View>
  );
};

const styles = StyleSheet.create({
  composer: { flexShrink: 1, borderTopWidth: 1, borderColor: colors.border.DARK, backgroundColor: colors.background },
  low: { flexDirection: 'row', alignItems: 'flex-end' },
  // In a low window the text gives way, then what goes out with it, and never the buttons.
  message: { flexShrink: 1, overflow: 'hidden' },
  beside: { flexGrow: 1, flexBasis: 0, alignSelf: 'stretch' },
  input: {
    flexGrow: 1,
    flexShrink: 1,
    ...noFocusRing,
    minHeight: ComposerInputLimits.MIN_HEIGHT,
    paddingHorizontal: 12,
    paddingVertical: 13,
    color: '#fff',
    ...font.REGULAR,
    fontSize: 18,
    textAlignVertical: 'top',
    writingDirection: 'auto',
  },
});
