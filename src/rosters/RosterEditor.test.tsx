/*
 * Renders the editor without a server, makes one change in it, replaces the roster underneath and
 * looks at what onSave receives. It runs once straight through and once with a visit to the view
 * for adding people, since the list is thrown away and made again there.
 */
import { act, fireEvent, screen } from '@testing-library/react-native';
import { renderScreen } from '../../scripts/testing/render';
import { setMe } from '../data/sets/workspace';
import type { Affiliations } from '../data/sets/rosterRules';
import { AppStore } from '../root/store';
import { RosterEditor } from './RosterEditor';

jest.mock('../data/sets/departments', () => ({
  ...jest.requireActual('../data/sets/departments'),
  fetchDeptsTree: async () => [],
}));

test.each([false, true])(
  'a roster that is saved leaves others what has become of them meanwhile, after a look for more people: %s',
  async (looks) => {
    const { dispatch } = AppStore;
    dispatch(setMe('me@h'));
    const names = ['me', 'ann', 'ben', 'cem', 'dan', 'eve'];
    const record = (name: string) => ({ jid: `${name}@h`, username: name, type: 'user' as const, draftable: true, invitable: true });
    dispatch({ type: 'UPDATE_USERS', users: Object.fromEntries(names.map((name) => [`${name}@h`, record(name)])) });

    // Giving undefined is what onSave does after a sign-out: the editor shows no message and stays
    // where it is.
    const onSave = jest.fn(async () => undefined);
    const editor = (roster: Affiliations) => <RosterEditor title="Night Watch" type="group" roster={roster} onSave={onSave} />;
    const { rerender } = renderScreen(editor({ 'me@h': 'manager', 'ann@h': 'invited', 'ben@h': 'member', 'cem@h': 'member' }));
    await act(async () => undefined);
    // The only change made by hand: the press turns Cem from 'member' into 'manager-assistant'.
    fireEvent.press(screen.getByRole('button', { name: /cem/ }));
    if (looks) {
      fireEvent.press(screen.getByRole('button', { name: 'Add Users' }));
      // Eve joins while the list is away, so the new list contains her. She must not count as a
      // choice of this person, or the save would bring her back after she has been taken out.
      rerender(editor({ 'me@h': 'manager', 'ann@h': 'invited', 'ben@h': 'member', 'cem@h': 'member', 'eve@h': 'member' }));
      fireEvent.press(screen.getByRole('button', { name: 'Confirm' }));
    }
    // Ann accepts, somebody else lets Dan in, and takes Ben out and Eve, who came during the look.
    rerender(editor({ 'me@h': 'manager', 'ann@h': 'member', 'cem@h': 'member', 'dan@h': 'member' }));
    await act(async () => fireEvent.press(screen.getByRole('button', { name: 'Confirm' })));
    // Comparing all calls also proves that there was exactly one.
    expect(onSave.mock.calls).toEqual([[{ 'me@h': 'manager', 'ann@h': 'member', 'cem@h': 'manager-assistant', 'dan@h': 'member' }]]);
  },
);
