import { fireEvent, waitFor } from '@testing-library/react-native';
import type { ReactElement } from 'react';
import { Text } from 'react-native';
import { renderScreen } from '../../scripts/testing/render';
import * as links from '../data/links/open';
import * as toast from '../platform/toast';
import { urlify } from './urlify';

test.each([
  ['Call tel:112, or see www.quelm.test/map now', ['tel:112,', 'www.quelm.test/map'], 'http://www.quelm.test/map'],
  ['https://quelm.test<br>below', ['https://quelm.test'], 'https://quelm.test'],
  ['No link', [], undefined],
])('"%s" has the links %j', async (text, expected, opened) => {
  const open = jest.spyOn(links, 'openUri').mockResolvedValue(false);
  const flash = jest.spyOn(toast, 'showToast').mockReturnValue(undefined);
  const screen = renderScreen(<Text testID="text">{urlify(text)}</Text>);
  expect(screen.getByTestId('text')).toHaveTextContent(text.replace('<br>', '\n'));
  const found = screen.queryAllByRole('link');
  expect(found.map(({ props }) => props.children)).toEqual(expected);
  if (!opened) return;
  fireEvent.press(found.at(-1)!);
  expect(open.mock.lastCall?.[0]).toBe(opened);
  await waitFor(() => expect(flash).toHaveBeenCalledWith('Unsupported Action'));
});

test('a text without end holds up nobody who reads it', () => {
  const text = 'www.quelm.test '.repeat(20_000);
  const pieces = urlify(text) as (string | ReactElement<{ link: string }>)[];
  expect(pieces.length).toBeLessThan(1000);
  const shown = pieces.map((piece) => (typeof piece === 'string' ? piece : piece.props.link)).join('');
  expect(shown).toBe(`${text.slice(0, 10_000)}…`);
});
