/*
 * Draws alerts and short notices in the browser. Both come from stores outside React: the first
 * waiting dialog is shown until it is answered, and its removal brings up the next. Dialogs and
 * notices both use the browser's top layer, where order of opening decides what covers what, so a
 * notice is opened anew whenever the dialog changes.
 */
import { useEffect, useRef, useSyncExternalStore, type CSSProperties, type SyntheticEvent } from 'react';
import { Pressable, ScrollView, StyleSheet, Text, View } from 'react-native';
import type { AlertButton, AlertRequest } from './alertTypes';
import { directionProps } from './direction';
import { fontFace } from './fontFace';
import { Notice, useNotice } from './notices';
import { dialogs } from './overlays';

const colors = {
  text: 'rgb(253, 245, 245)',
  quiet: 'rgba(253, 245, 245, 0.75)',
  accent: 'rgb(196, 255, 0)',
  danger: 'rgb(255, 112, 99)',
  card: '#1a1a1a',
  line: 'rgba(253, 245, 245, 0.25)',
};

const DialogButton = ({ button, main, onPress }: { button: AlertButton; main: boolean; onPress: () => void }) => {
  // The warning colour goes before the accent, so a destructive main button is still red. Other
  // buttons keep just their outline.
  const fill = button.style === 'destructive' ? colors.danger : main ? colors.accent : undefined;
  return (
    <Pressable
      role="button"
      aria-label={button.text}
      onPress={onPress}
      style={({ pressed }) => [styles.button, fill ? { backgroundColor: fill, borderColor: fill } : undefined, pressed && styles.pressed]}
    >
      <Text style={[styles.buttonText, fill ? styles.darkText : undefined]}>{button.text}</Text>
    </Pressable>
  );
};

/** The browser's own dialog element keeps the keyboard, the pointer and screen readers inside, above everything else. */
const Dialog = ({ request, close }: { request: AlertRequest; close: () => void }) => {
  const element = useRef<HTMLDialogElement>(null);
  // Rendering the element does not make it modal; this call does. Once is enough, since each
  // request gets a component of its own by its key.
  useEffect(() => element.current?.showModal(), []);

  // The request is removed first, so it is gone even if the action throws or asks the next
  // question.
  const answer = (action?: () => void) => {
    close();
    action?.();
  };
  // Escape, a click beside the card and a close by the browser all end here. A request without
  // `leave` has to be answered by a button: the cancel is prevented, and a dialog that was closed
  // anyway is opened again.
  const leave = (event: SyntheticEvent) => {
    event.preventDefault();
    if (request.leave) answer(request.leave);
    // Browsers close a dialog by force when somebody insists.
    else if (!element.current?.open) element.current?.showModal();
  };
  // The last button that is no cancel stands out: with "OK" and a cancel button after it that is
  // index 0. With nothing but cancel buttons it is -1, and none does.
  const main = request.buttons.findLastIndex(({ style }) => style !== 'cancel');

  return (
    <dialog
      ref={element}
      role="alertdialog"
      aria-label={request.title || request.text}
      style={screen}
      onCancel={leave}
      onClose={leave}
      onClick={(event) => event.target === element.current && leave(event)}
    >
      <View style={styles.card} {...directionProps()}>
        {request.title ? (
          <Text role="heading" style={styles.title}>
            {request.title}
          </Text>
        ) : null}
        {request.text ? (
          <ScrollView style={styles.body}>
            <Text style={styles.text}>{request.text}</Text>
          </ScrollView>
        ) : null}
        <View style={styles.buttons}>
          {request.buttons.map((button, index) => (
            <DialogButton key={index} button={button} main={index === main} onPress={() => answer(button.onPress)} />
          ))}
        </View>
      </View>
    </dialog>
  );
};

const Toasts = ({ dialogId }: { dialogId?: number }) => {
  const notice = useNotice();
  const element = useRef<HTMLDivElement>(null);
  const id = notice?.id;

  // What is shown last lies on top, so a dialog that opens meanwhile would cover the notice. It costs the browser a look at the whole page.
  useEffect(() => {
    if (id === undefined) return;
    // Showing an open popover again would not move it to the top, so it is hidden first. Browsers
    // without popovers skip both calls and still draw the notice in its fixed place.
    element.current?.hidePopover?.();
    element.current?.showPopover?.();
  }, [id, dialogId]);

  // The element stays when there is no notice, because screen readers announce changes inside a
  // status region that already exists.
  return (
    <div ref={element} role="status" popover="manual" style={{ ...screen, ...place }}>
      {notice && <Notice key={id} text={notice.value} />}
    </div>
  );
};

/** Drawn last by the root view: the dialogs and notices that a phone's system would draw. */
export const PlatformHost = () => {
  // The dialog has to stand before the notices below: effects of earlier siblings run first, so
  // `showModal` comes before the popover is raised.
  const [dialog] = useSyncExternalStore(dialogs.watch, dialogs.entries);
  return (
    <>
      {dialog && <Dialog key={dialog.id} request={dialog.value} close={() => dialogs.remove(dialog.id)} />}
      <Toasts dialogId={dialog?.id} />
    </>
  );
};

/**
 * Undoes the browser's own size, margin and border for dialogs and popovers. The element itself is
 * the dark area around the card, which is how a click beside the card is recognised. The inline
 * `display` also overrides the hiding of a closed popover, so the notices' layer, which shares
 * this style, must let the pointer through.
 */
const screen: CSSProperties = {
  position: 'fixed',
  inset: 0,
  width: '100%',
  height: '100%',
  maxWidth: 'none',
  maxHeight: 'none',
  margin: 0,
  padding: 24,
  border: 0,
  boxSizing: 'border-box',
  display: 'flex',
  alignItems: 'center',
  justifyContent: 'center',
  background: 'rgba(0, 0, 0, 0.75)',
};

/** Below the tab bar, and above the buttons of a question. */
const place: CSSProperties = { background: 'none', pointerEvents: 'none', alignItems: 'flex-start', paddingTop: 92 };

const regular = fontFace('Lato-Regular');
const bold = fontFace('Lato-Bold', '700');

/**
 * Of the card's parts the body alone shrinks, so a long text scrolls while the title and the
 * buttons stay in view. At full width 420 - 48 - 2 = 370 pixels are left inside: two buttons need
 * 130 + 12 + 130 = 272 and share a row, while a third would need 414 and wraps.
 */
const styles = StyleSheet.create({
  card: {
    width: '100%',
    maxWidth: 420,
    maxHeight: '100%',
    padding: 24,
    gap: 16,
    borderRadius: 20,
    borderWidth: 1,
    borderColor: colors.line,
    backgroundColor: colors.card,
  },
  title: { color: colors.text, ...bold, fontSize: 20, lineHeight: 28 },
  body: { flexGrow: 0, flexShrink: 1 },
  text: { color: colors.quiet, ...regular, fontSize: 16, lineHeight: 24 },
  buttons: { flexDirection: 'row', flexWrap: 'wrap', gap: 12, marginTop: 8 },
  button: {
    flexGrow: 1,
    minWidth: 130,
    minHeight: 48,
    paddingHorizontal: 16,
    paddingVertical: 10,
    borderRadius: 24,
    borderWidth: 1,
    borderColor: colors.line,
    alignItems: 'center',
    justifyContent: 'center',
  },
  pressed: { opacity: 0.7 },
  buttonText: { color: colors.text, ...bold, fontSize: 16, textAlign: 'center' },
  darkText: { color: '#000' },
});
