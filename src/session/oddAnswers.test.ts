/*
 * Records three answers of a test server and then replays the connect over and over, each time
 * with one value of one answer set to null. `waysInto` finds the places to empty, `withNull` makes
 * the altered text, and `logIn` feeds the three texts to the app through a replaced `fetch`, fills
 * the store and runs the selectors. A round that throws is noted with the place that was emptied,
 * and the test passes when nothing was noted.
 */
import { signInApp } from '../../scripts/testing/appSession';
import * as selectors from '../../scripts/testing/selectors';
import { startServer, type TestServer } from '../../scripts/testing/server';
import { setSettings } from '../data/account/actions';
import { mergeIntegrations } from '../data/account/integrations';
import { SettingsApi } from '../data/account/serverApi';
import type { Connection } from '../data/connection';
import { setContainersState } from '../data/files/objectSlices';
import { announceNews } from '../data/news/connect';
import { PttAdapterFactory } from '../data/pushToTalk/vendors';
import { toggleActiveGroup } from '../data/sets/actions';
import { leaveSets, loadMembers, storeMyInvites, storeMySets } from '../data/sets/connect';
import { loginRequestItems } from '../data/sets/itemQuery';
import { storeHistories } from '../data/sets/organisation';
import { setMe } from '../data/sets/workspace';
import { Adapter } from '../data/video/adapters';
import { AppStore } from '../root/store';
import type { State } from '../store/access';

const { dispatch, getState } = AppStore;
/**
 * What is left in `ofState` is called with the state alone at the end of `logIn`, so a selector
 * that needs more arguments has to be taken out here.
 */
const { getFiles, setByJid, ...ofState } = selectors;
const PATH = '/api/requestItems';
let server: TestServer;

beforeAll(async () => void (server = await startServer()));
afterAll(() => server.stop());

type Way = (string | number)[];

/** The ways to all values of an answer, one for each kind: what lies under other JIDs and numbers is alike. */
const waysInto = (answer: unknown) => {
  const ways = new Map<string, Way>();
  const walk = (value: unknown, way: Way) => {
    // Ways with the same key replace each other: `groups(mine),a@x,jid` and `groups(mine),b@x,jid`
    // both become `groups(mine),*,jid`, and the last one is tried. The root is left out, as
    // nothing holds it.
    if (way.length > 0) ways.set(way.map((part) => (/@|^\d+$/.test(String(part)) ? '*' : part)).join(), way);
    if (value && typeof value === 'object') Object.entries(value).forEach(([name, inner]) => walk(inner, [...way, name]));
  };
  walk(answer, []);
  return [...ways.values()];
};

const withNull = (text: string, way: Way) => {
  const answer = JSON.parse(text);
  // Stops one step short of the end: for `query,me,jid` this is `answer.query.me`, and for a way
  // of one part the answer itself.
  const holder = way.slice(0, -1).reduce((value, part) => value[part], answer);
  holder[way.at(-1)!] = null;
  return JSON.stringify(answer);
};

/** What a connect makes of these answers, up to the screens. */
const logIn = async (answers: string[]) => {
  jest.spyOn(globalThis, 'fetch').mockImplementation(async (url, { body } = {}) => {
    // The words stand in the order of `answers`, because the index found here picks the text. A
    // request that matches none gets a network error.
    const place = ['login=true', 'affiliates', '/settings'].findIndex((word) => `${url} ${body}`.includes(word));
    return place < 0 ? Response.error() : new Response(answers[place]);
  });
  dispatch({ type: 'CLEAR_STATE' });
  dispatch(setMe('alice@localhost'));
  const [settings, reply] = [await SettingsApi.settings(), await loginRequestItems()];
  const { me } = reply.query;
  const integrations = mergeIntegrations(settings.external_integrations, me.defaultDept.externalIntegrationsData);
  dispatch(setSettings({ ...settings, external_integrations: integrations }));
  Adapter.create(integrations);
  PttAdapterFactory.create(integrations);
  const containers = [me, ...me['groups(mine)'], ...me['incidents(mine)']];
  const connection = { reply, containers, invitesBefore: {}, wait: (work) => work } as Connection;
  // Awaited only after the steps below, which have to get along without waiting for the members.
  const members = loadMembers(connection);
  storeMySets(connection);
  storeMyInvites(connection);
  dispatch(toggleActiveGroup(getState().me));
  dispatch(
    setContainersState(Object.fromEntries(containers.map(({ jid }) => [jid, { objectNotifications: '2020', chatNotifications: '2020' }]))),
  );
  dispatch(announceNews(containers));
  dispatch(storeHistories(containers));
  leaveSets(connection);
  await members;
  for (const select of Object.values<(state: State) => unknown>(ofState)) select(getState());
};

test('whatever a server leaves empty, people get in', async () => {
  await signInApp(server, 'alice');
  const { groups, incidents } = await loginRequestItems();
  const terms = Object.fromEntries(Object.keys({ ...groups, ...incidents }).map((jid) => [jid, { affiliates: 1, invites: 1 }]));
  const alice = await server.signIn('alice');
  const ask = async (fields: Record<string, string>) => JSON.stringify((await alice.post(PATH, fields)).reply);
  const settings = JSON.stringify((await alice.get('/settings')).reply);
  // The order has to match the words in `logIn`; the second question is recognised there by the
  // `affiliates` in its terms.
  const answers = [await ask({ login: 'true', interface: 'hh' }), await ask({ q: JSON.stringify(terms) }), settings];
  const failed: string[] = [];
  for (const [place, text] of answers.entries()) {
    for (const way of waysInto(JSON.parse(text))) {
      // Without these there is nobody who could sign in.
      if (/^(success|query|query,me|query,me,jid|query,me,defaultDept|query,me,defaultDept,jid)$/.test(way.join())) continue;
      // The other two answers stay whole, so a failure belongs to a single null. It is collected
      // instead of thrown, so that one run shows them together.
      await logIn(answers.map((answer, index) => (index === place ? withNull(answer, way) : answer))).catch((error) =>
        failed.push(`${way.join()}: ${error.stack.split('\n').slice(0, 3).join(' ')}`),
      );
    }
  }
  expect(failed).toEqual([]);
});
