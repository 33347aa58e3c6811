import type { TextInput, View } from 'react-native';

const focus = (element: Element | null) => element instanceof HTMLElement && element.focus({ preventScroll: true });

/** A browser gives the focus to nothing that is covered. */
let wanted: Element | undefined;

/** Begins to edit a field. One that lies below a layer has the focus once that has gone. */
export const editField = (input: TextInput | null) => {
  const element = input as unknown as HTMLElement | null;
  element?.focus();
  if (element?.closest('[inert]')) wanted = element;
};

/** Moves the keyboard's focus to the start of a layer that lies over the rest; what it returns gives it back. */
export const holdFocus = (start: View | null) => {
  const element = start as unknown as HTMLElement | null;
  const before = document.activeElement;
  if (!element?.parentElement?.contains(before)) focus(element);
  return () => {
    // Something else may have taken it meanwhile.
    if (document.activeElement === document.body) focus(wanted ?? before);
    wanted = undefined;
  };
};

/** Marks a part of the text in a field, or places the caret. */
export const selectText = (input: TextInput, start: number, end: number) => {
  const element = input as unknown as HTMLInputElement;
  // A field for an e-mail address has no selection, and throws.
  if (element.selectionStart !== null) element.setSelectionRange(start, end);
};

/** For a list of texts alone: a browser scrolls with the arrow keys only what can have the focus. */
export const scrollsByKeys = { tabIndex: 0 } as const;

/** For what surrounds a field: a press on it would take the focus that the field has just got. */
export const keepsFocus = {
  onMouseDown: (event: MouseEvent) => {
    if (!(event.target instanceof HTMLInputElement || event.target instanceof HTMLTextAreaElement)) event.preventDefault();
  },
};
