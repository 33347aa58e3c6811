/*
 * Shows the first entry of the `dialogs` store as a card over a dimmed screen. Pressing a button,
 * or leaving where the request allows it, removes the entry from the store and then runs the
 * action that belongs to it. The removal makes the store report a change, and the next entry, if
 * there is one, takes the place of the last.
 */
import { useEffect, useSyncExternalStore } from 'react';
import { Keyboard, ScrollView, StyleSheet, Text, View } from 'react-native';
import { QM_LIGHT_GREEN, QM_WHITE } from '../core/colors';
import { dialogs, type AlertButton, type Dialog as Request } from '../platform/overlays';
import { Layer } from './Layer';
import { cover, font } from './styles';
import { Touch } from './Touch';
import { useReadOut } from './Urgent';

const DANGER = 'rgb(255, 112, 99)';
const LINE = 'rgba(253, 245, 245, 0.25)';

/**
 * React compares snapshots by identity, so `dialogs.entries` must return the same array until
 * something changes, or rendering would not come to rest. The first element is undefined when the
 * array is empty.
 */
const useDialog = () => useSyncExternalStore(dialogs.watch, dialogs.entries)[0];
export const useHasDialog = () => !!useDialog();

const DialogButton = ({ button, main, onPress }: { button: AlertButton; main: boolean; onPress: () => void }) => {
  // Destructive goes before main: a last button that is both gets the danger colour. One that is
  // neither keeps just its outline.
  const fill = button.style === 'destructive' ? DANGER : main ? QM_LIGHT_GREEN : undefined;
  return (
    <Touch
      aria-label={button.text}
      onPress={onPress}
      style={[styles.button, fill ? { backgroundColor: fill, borderColor: fill } : undefined]}
    >
      <Text style={[styles.buttonText, fill ? styles.dark : undefined]}>{button.text}</Text>
    </Touch>
  );
};

const Dialog = ({ request: { title, text, buttons, leave }, close }: { request: Request; close: () => void }) => {
  // Closes first, so that an action which asks the next question finds this one already gone. It
  // returns a function, so nothing runs while the buttons are being drawn.
  const answer = (action?: () => void) => () => {
    close();
    action?.();
  };
  // Stays undefined without `leave`. A press beside the card is then still caught by the cover but
  // answers nothing.
  const onLeave = leave && answer(leave);
  // The last button that does not cancel is the main one: for cancel, default, default it is index
  // 2. If all of them cancel, the result is -1 and none is marked.
  const main = buttons.findLastIndex(({ style }) => style !== 'cancel');

  // It would cover the buttons.
  useEffect(() => Keyboard.dismiss(), []);

  // The cover stands before the card, so the card lies above it and receives its own presses.
  return (
    <Layer isOnTop onBack={onLeave} accessibilityLabel={title || text} style={styles.screen}>
      <View style={cover} onStartShouldSetResponder={() => true} onResponderRelease={onLeave} />
      <View style={styles.card}>
        <View accessibilityLiveRegion={useReadOut()} style={styles.words}>
          {title ? (
            <Text role="heading" style={styles.title}>
              {title}
            </Text>
          ) : null}
          {text ? (
            <ScrollView style={styles.body}>
              <Text style={styles.text}>{text}</Text>
            </ScrollView>
          ) : null}
        </View>
        <View style={styles.buttons}>
          {buttons.map((button, index) => (
            <DialogButton key={index} button={button} main={index === main} onPress={answer(button.onPress)} />
          ))}
        </View>
      </View>
    </Layer>
  );
};

/** The questions and notices of `platform/alert`, one after the other. A window of the system would lie over a call for help, too. */
export const Dialogs = () => {
  const dialog = useDialog();
  // The key mounts each request anew. Without it, the effect that dismisses the keyboard would not
  // run for a second dialog that follows directly.
  return dialog && <Dialog key={dialog.id} request={dialog.value} close={() => dialogs.remove(dialog.id)} />;
};

/**
 * The card is at most as high as the screen allows, and `words` and `body` may shrink, so a long
 * text scrolls while the buttons stay in view.
 */
const styles = StyleSheet.create({
  screen: { zIndex: 1001, alignItems: 'center', justifyContent: 'center', padding: 24, backgroundColor: 'rgba(0, 0, 0, 0.75)' },
  card: {
    width: '100%',
    maxWidth: 420,
    maxHeight: '100%',
    padding: 24,
    gap: 16,
    borderRadius: 20,
    borderWidth: 1,
    borderColor: LINE,
    backgroundColor: '#1a1a1a',
  },
  words: { flexShrink: 1, gap: 16 },
  title: { color: QM_WHITE, ...font.BOLD, fontSize: 20, lineHeight: 28 },
  body: { flexGrow: 0, flexShrink: 1 },
  text: { color: 'rgba(253, 245, 245, 0.75)', ...font.REGULAR, fontSize: 16, lineHeight: 24 },
  buttons: { flexDirection: 'row', flexWrap: 'wrap', gap: 12, marginTop: 8 },
  button: {
    flexGrow: 1,
    minWidth: 130,
    minHeight: 48,
    paddingHorizontal: 16,
    paddingVertical: 10,
    borderRadius: 24,
    borderWidth: 1,
    borderColor: LINE,
    alignItems: 'center',
    justifyContent: 'center',
  },
  buttonText: { color: QM_WHITE, ...font.BOLD, fontSize: 16, textAlign: 'center' },
  dark: { color: '#000' },
});
