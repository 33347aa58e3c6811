import { memo, useEffect, useId, useLayoutEffect, useState, useSyncExternalStore, type ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { Animated, StyleSheet, View, type StyleProp, type ViewStyle } from 'react-native';
import { isUrgent } from '../data/alerts/urgency';
import { nativeDriver } from '../platform/animation';
import { createListeners } from '../platform/subscription';
import { useSelect } from '../store/hooks';
import { Boundary } from './Boundary';
import { Buttons } from './Buttons';
import { hiddenWhen, Layer } from './Layer';
import { Progress } from './Progress';
import { cover } from './styles';
import { TalkLevel, useTalkLevel } from './talkButton';

const FADE_MS = 150;

type Content = {
  /** The back key was pressed. Without it the key does nothing; it never reaches the screen below. */
  onRequestClose?: () => void;
  /** The colour behind the content; black unless it says otherwise. */
  backdrop?: string;
  style?: StyleProp<ViewStyle>;
  /** What screen readers call the window. */
  accessibilityLabel?: string;
  children?: ReactNode;
};
type Entry = { id: string; open: boolean; content: Content };

/** The windows in the order of opening; closed ones are still fading. */
let entries: readonly Entry[] = [];
const changed = createListeners<void>();
const change = (next: typeof entries) => {
  entries = next;
  changed.emit();
};
const useEntries = () =>
  useSyncExternalStore(
    (listener) => changed.add(listener).remove,
    () => entries,
  );

const show = (id: string, content: Content) => {
  const entry = { id, open: true, content };
  const isOpen = entries.some((other) => other.id === id && other.open);
  change(isOpen ? entries.map((other) => (other.id === id ? entry : other)) : [...entries.filter((other) => other.id !== id), entry]);
};
const hide = (id: string) => change(entries.map((entry) => (entry.id === id ? { ...entry, open: false } : entry)));
const remove = (id: string) => change(entries.filter((entry) => entry.id !== id || entry.open));

/**
 * A window over the whole screen that its owner shows and hides. The root view draws it, above every screen and below
 * alerts, the push-to-talk button and the app-wide modal: a window of the system would hide those.
 */
export const ModalWindow = ({ visible, ...content }: Content & { visible: boolean }) => {
  const id = useId();
  useLayoutEffect(() => {
    if (visible) show(id, content);
  });
  useLayoutEffect(() => (visible ? () => hide(id) : undefined), [id, visible]);
  return null;
};

/** What failed in a window stays in it, and the window can be left. */
const Broken = ({ onRetry, onRequestClose }: { onRetry: () => void; onRequestClose?: () => void }) => {
  const { t } = useTranslation();
  return (
    <Layer onBack={onRequestClose}>
      <Progress failed={false} broken onRetry={onRetry}>
        {onRequestClose && <Buttons.Text title={t('common:actions:close')} onPress={onRequestClose} />}
      </Progress>
    </Layer>
  );
};

/** Its content goes at once when it is closed; what fades out is the background. */
const Window = memo(({ entry: { id, open, content }, covered }: { entry: Entry; covered: boolean }) => {
  const { onRequestClose, backdrop = '#000', ...layer } = content;
  const [opacity] = useState(() => new Animated.Value(0));
  const level = useTalkLevel(open);

  useEffect(() => {
    const fade = Animated.timing(opacity, { toValue: open ? 1 : 0, duration: FADE_MS, useNativeDriver: nativeDriver });
    fade.start(({ finished }) => finished && !open && remove(id));
    return () => fade.stop();
  }, [id, opacity, open]);

  return (
    <Animated.View
      style={[cover, { opacity, backgroundColor: backdrop }]}
      pointerEvents={open ? 'auto' : 'none'}
      {...hiddenWhen(covered || !open)}
    >
      {open && (
        <Boundary instead={(again) => <Broken onRetry={again} onRequestClose={onRequestClose} />}>
          <TalkLevel value={level}>
            <Layer onBack={onRequestClose} {...layer} />
          </TalkLevel>
        </Boundary>
      )}
    </Animated.View>
  );
});
Window.displayName = 'Window';

/** What is urgent, or the app-wide modal, is answered first. */
export const useAlert = () => {
  const isOpen = useSelect(({ modalMetadata }) => !!modalMetadata);
  return useSelect(isUrgent) || isOpen;
};

/** Whether an alert, the app-wide modal or the warning of an unused set lies over all windows. */
const useOverlay = () => {
  const warned = useSelect(({ lifecycle }) => lifecycle.pendingActions.length > 0);
  return useAlert() || warned;
};

/** A window lies over the whole screen, its status strip too. */
export const useHasWindow = () => useEntries().some(({ open }) => open);

/** Draws the open windows; part of the root view, below its alerts. */
export const ModalHost = () => {
  const windows = useEntries();
  const overlay = useOverlay();
  const top = windows.findLast(({ open }) => open);
  if (!windows.length) return null;
  return (
    <View style={styles.host} pointerEvents="box-none">
      {windows.map((entry) => (
        <Window key={entry.id} entry={entry} covered={overlay || entry !== top} />
      ))}
    </View>
  );
};

/** Holds the screens: the Tab key and screen readers stay out of them while anything is open above them. */
export const BelowModals = ({ children }: { children: ReactNode }) => {
  const covered = useHasWindow();
  const overlay = useOverlay();
  return (
    <View style={styles.screens} {...hiddenWhen(covered || overlay)}>
      {children}
    </View>
  );
};

const styles = StyleSheet.create({
  host: { ...cover, zIndex: 98 },
  screens: { flex: 1 },
});
