/*
 * Checks the box that keeps its own text: which error it shows, how its owner can change the text
 * through the handle or a new default, and what loading forbids.
 */
import { act, fireEvent, screen } from '@testing-library/react-native';
import { createRef } from 'react';
import { renderScreen } from '../../scripts/testing/render';
import { LegacyTextBox, type TextBoxHandle } from './LegacyTextBox';

const longerThan = (length: number) => ({ condition: (text: string) => text.length > length, reason: `longer than ${length}` });

test('the first rule that fails is shown, then the error from outside', () => {
  const rules = [longerThan(2), longerThan(4)];
  renderScreen(<LegacyTextBox defaultValue="ab" validators={rules} error="taken" />);
  // "ab" fails both rules and the first one speaks; "abc" passes the first only; "abcde" passes
  // both, which lets the outer error through.
  for (const [text, shown] of Object.entries({ ab: 'longer than 2', abc: 'longer than 4', abcde: 'taken' })) {
    fireEvent.changeText(screen.getByDisplayValue(/./), text);
    screen.getByText(shown);
  }
});

test('its owner can write the text, and a new default replaces what was typed', () => {
  const box = createRef<TextBoxHandle>();
  const onChange = jest.fn();
  const { rerender } = renderScreen(<LegacyTextBox ref={box} defaultValue="a" onChange={onChange} />);
  act(() => void (box.current!.value = 'b'));
  expect([box.current!.value, onChange.mock.calls]).toEqual(['b', [['b']]]);
  rerender(<LegacyTextBox ref={box} defaultValue="c" onChange={onChange} />);
  // Writing through the handle is reported like typing, but a new default is not: the owner
  // already knows it, so the count stays at one.
  expect([box.current!.value, onChange.mock.calls.length]).toEqual(['c', 1]);
});

test('while it loads nobody can type or clear', () => {
  renderScreen(<LegacyTextBox defaultValue="a" clearable loading />);
  expect([screen.getByDisplayValue('a').props.editable, screen.queryByRole('button')]).toEqual([false, null]);
});
