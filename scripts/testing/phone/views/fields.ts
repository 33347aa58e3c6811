/*
 * Plays the system's part for text fields: it remembers the typed text by tag, with a count of the
 * changes, and the one field that has focus. `write` and `focus` report to the app through `send`,
 * while the keyboard is announced to the whole app through `emit`. The count settles whether the
 * app's text or the typed one holds.
 */
import type { App } from '../app';
import type { View } from './tree';

const KEYBOARD = 300;

/** Text fields: the system keeps what is typed, which of them has the keyboard, and tells the app. */
export const createFields = ({ device, emit }: App, send: (view: View, event: string, payload?: object) => void) => {
  const texts = new Map<number, { text: string; count: number }>();
  let focused: View | undefined;

  // After two changes the count is 2: a `text` with `mostRecentEventCount` 1 is out of date and
  // the typed text stays, with 2 it wins.
  const textOf = ({ tag, props }: View): string => {
    const typed = texts.get(tag);
    // A text from the app counts when it has seen the last one that was typed.
    const isCurrent = props.text !== undefined && props.text !== null && (props.mostRecentEventCount ?? 0) >= (typed?.count ?? 0);
    return isCurrent ? props.text : (typed?.text ?? props.text ?? '');
  };
  const write = (view: View, text: string) => {
    const count = (texts.get(view.tag)?.count ?? 0) + 1;
    texts.set(view.tag, { text, count });
    send(view, 'topChange', { text, eventCount: count });
  };
  // `focused` is cleared before the events go out, so a handler that asks already finds the field
  // without focus.
  const blur = () => {
    const left = focused;
    focused = undefined;
    if (!left) return;
    send(left, 'topBlur');
    send(left, 'topEndEditing', { text: textOf(left) });
  };
  const showKeyboard = (isShown: boolean) => {
    const { width, height } = device.window;
    const top = isShown ? height - KEYBOARD : height;
    emit(isShown ? 'keyboardDidShow' : 'keyboardDidHide', {
      easing: 'keyboard',
      duration: 0,
      endCoordinates: { screenX: 0, screenY: top, width, height: height - top },
    });
  };
  const focus = (view: View) => {
    if (focused?.tag === view.tag) return;
    // Has to be read before `blur` clears it. Going from one field to another leaves the keyboard
    // up and announces nothing.
    const wasShown = Boolean(focused);
    blur();
    focused = view;
    send(view, 'topFocus');
    if (!wasShown) showKeyboard(true);
  };

  return {
    textOf,
    focus,
    write,
    isFocused: ({ tag }: View) => focused?.tag === tag,
    // The field keeps its focus here; only the command `blur` takes both away.
    hideKeyboard() {
      if (focused) showKeyboard(false);
    },
    submit(view: View) {
      send(view, 'topSubmitEditing', { text: textOf(view) });
    },
    commands: {
      focus,
      blur(view: View) {
        if (focused?.tag !== view.tag) return;
        blur();
        showKeyboard(false);
      },
      setTextAndSelection(view: View, count: number, text: string | null) {
        const typed = texts.get(view.tag);
        if (text !== null && count >= (typed?.count ?? 0)) texts.set(view.tag, { text, count: typed?.count ?? 0 });
      },
    },
  };
};
export type Fields = ReturnType<typeof createFields>;
