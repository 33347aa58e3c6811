import type { TextInput, View } from 'react-native';

/** Moves the keyboard's focus to the start of a layer that lies over the rest; what it returns gives it back. Android sees to it by itself. */
export const holdFocus = (_start: View | null) => () => {};

/** Begins to edit a field. One that lies below a layer has the focus once that has gone. */
export const editField = (input: TextInput | null) => input?.focus();

/** Marks a part of the text in a field, or places the caret. */
export const selectText = (input: TextInput, start: number, end: number) => input.setSelection(start, end);

/** For a list of texts alone: a browser scrolls with the arrow keys only what can have the focus. */
export const scrollsByKeys = {};

/** For what surrounds a field: a browser takes the focus away when it is pressed. */
export const keepsFocus = {};
