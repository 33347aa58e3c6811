import { createCompletion } from '../../core/task';
import { AppStore } from '../../root/store';
import { requestItems } from './itemQuery';
import { receiveAffiliations } from './receive';
import { fetchAffiliations } from './rosters';
import { setMe } from './workspace';

jest.mock('./itemQuery', () => ({ ...jest.requireActual('./itemQuery'), requestItems: jest.fn() }));
const { dispatch, getState } = AppStore;
const SET = 'g1@group.h';
const names = () => (getState().affiliations[SET] ?? []).map(({ member }) => member).sort();

test.each([
  ['the phone knew nobody', []],
  ['the phone knew both', ['bob@h', 'cat@h']],
])('who is removed while the answer is on its way stays removed: %s', async (_, known) => {
  dispatch({ type: 'CLEAR_STATE' });
  dispatch(setMe('me@h'));
  dispatch({ type: 'UPDATE_AFFILIATIONS', sets: { [SET]: known.map((jid) => ({ jid, affiliation: 'member' })) } });
  const reply = createCompletion<any>();
  jest.mocked(requestItems).mockReturnValue(reply.promise);
  const work = dispatch(fetchAffiliations(SET, true));
  dispatch(receiveAffiliations([{ setJid: SET, affiliations: [{ jid: 'cat@h', affiliation: 'none' }] }]));
  reply.complete({
    success: true,
    query: { [SET]: { jid: SET, affiliates: ['bob@h', 'cat@h'].map((jid) => ({ jid, affiliation: 'member' })) } },
  });
  await work;
  expect(names()).toEqual(['bob@h']);
});
