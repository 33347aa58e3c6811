/*
 * Renders NoMessages with a request that is refused with status 403, first before the login is
 * complete and then after it.
 */
import { act, screen } from '@testing-library/react-native';
import { renderScreen } from '../../scripts/testing/render';
import * as itemQuery from '../data/sets/itemQuery';
import { updateGroupFilters } from '../data/sets/workspace';
import { RequestError } from '../net/request';
import { AppStore } from '../root/store';
import { loginComplete } from '../session/actions';
import { NoMessages } from './NoMessages';

const ALPHA = 'g1@group.h';

test('a conversation that cannot be read does not pass for an empty one', async () => {
  AppStore.dispatch({ type: 'TOGGLE_ACTIVE_GROUP', jid: ALPHA });
  AppStore.dispatch(updateGroupFilters(ALPHA, [ALPHA]));
  jest.spyOn(itemQuery, 'requestItems').mockRejectedValue(new RequestError('No', { status: 403 }));
  await renderScreen(<NoMessages />);
  await screen.findByText('Unable to reach the server. Check your connection and try again.');
  // The mocked refusal stays the same; it is the connection that changes, so the text goes from
  // the unreachable server to the general error.
  await act(async () => void AppStore.dispatch(loginComplete()));
  await screen.findByText('Sorry, something went wrong.');
});
