/*
 * Renders an `InformationBlock` with one group and one description, then presses both and checks
 * what appears and what reaches the link opener.
 */
import { fireEvent } from '@testing-library/react-native';
import { renderScreen } from '../../scripts/testing/render';
import * as links from '../data/links/open';
import { InformationBlock, type InformationRow } from './InformationBlock';
import { sanitize } from './sanitize';

/**
 * Row "1" has no value either, but at level 2 it is a plain fact and not a group of its own.
 */
const rows: InformationRow[] = [
  { label: 'name', value: 'Pump 4', level: 1, root: '' },
  { label: 'valves', value: '', level: 1, root: 'valves' },
  { label: '1', value: '', level: 2, root: 'valves' },
  { label: 'open', value: true, level: 3, root: 'valves' },
  { value: sanitize('<script>x</script>See <a href="https://quelm.test/4">the plan</a>'), level: 2, root: 'sources', isDescription: true },
];

test('a group opens as a whole, and a link of a description goes through the one link opener', () => {
  // Replaced so that no link is really opened and the address can be checked.
  const open = jest.spyOn(links, 'openUri').mockResolvedValue(true);
  const screen = renderScreen(<InformationBlock data={rows} header="Water" />);
  expect(screen.queryByText('open')).toBeNull();
  fireEvent.press(screen.getByText('valves'));
  // One press is enough to show a row at level 3.
  screen.getByText('open');
  fireEvent.press(screen.getByText('the plan'));
  expect(open.mock.calls).toEqual([['https://quelm.test/4']]);
  // The pattern matches an x in any text, so labels and values added to `rows` must do without
  // that letter.
  expect(screen.queryByText(/x/)).toBeNull();
  fireEvent.press(screen.getByText('valves'));
  expect(screen.queryByText('open')).toBeNull();
});
