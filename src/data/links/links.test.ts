import { encode } from 'js-base64';
import { addressFromJid, toEnvelope } from './address';
import { LinksService, type DeepLinkEvent } from './service';

jest.mock('../../platform/utils', () => ({ UtilsModule: { getConstants: () => ({ DEEPLINK_HOST: 'links.test:8443' }) } }));

const read = async (url: string) => {
  const links = new LinksService();
  const events: DeepLinkEvent[] = [];
  links.observable.subscribe((event) => events.push(event));
  await links.parse(url);
  expect(events).toHaveLength(1);
  return events[0];
};
const json = (value: unknown) => `quelm://json/${encodeURIComponent(encode(JSON.stringify(value), true))}`;

test.each([
  ['https://links.test:8443/app/a.test/chat', true],
  ['HTTPS://LINKS.test:8443//json/x', true],
  ['quelm://app/', true],
  ['quelm://app', false],
  ['quelm://else/x', false],
  ['https://links.test/app', false],
  ['https://links.test:8443/', false],
  ['https://links.test:8443/application', false],
  ['http://links.test:8443/app', false],
  ['javascript:alert(1)', false],
  ['', false],
])('%s is one of our links: %s', (url, own) => expect(new LinksService().validate(url)).toBe(own));

const entity = (address: object, host = 'a.test') => ({ type: 'entity', payload: { host, address } });
const server = (payload: object) => ({ type: 'server_add', payload });
const unknown = { type: 'unknown' };

test.each<[string, object]>([
  ['quelm://app/a.test%3A8443/chat/group/7', entity({ kind: 'chat', class: 'group', id: '7' }, 'a.test:8443')],
  ['quelm://app/a.test/chat', entity({ kind: 'chat', class: null })],
  [
    'quelm://app/a.test/map/5?zoom=3&center=1&center=2',
    entity({ kind: 'map', class: null, id: '5', refinements: { zoom: '3', center: '1,2' } }),
  ],
  ['quelm://app/a.test/incident', unknown],
  ['quelm://app/a.test/chat/constructor/7', unknown],
  ['quelm://app/a.test/file/7%3Frecipient=x', unknown],
  ['quelm://app/a.test/user/ann%40b.test', unknown],
  ['quelm://app/a.test/user/%E0%A4%A', unknown],
  [
    'quelm://app/?host=a.test&kind=archive&jid=2@agency.a.test&nodeId=9',
    entity({ kind: 'archive', class: 'dept', id: '2', refinements: { nodeId: '9' } }),
  ],
  ['quelm://app/?host=a.test&host=b.test&kind=chat&h=c.test', server({ host: 'c.test' })],
  ['quelm://app/?h=a.test&u=ann&p=p%20w', server({ host: 'a.test', username: 'ann', password: 'p w' })],
  ['quelm://app/?u=ann', unknown],
  ['quelm://app/?h=fire.gov.example@a.test', unknown],
  ['quelm://app/fire.gov.example%40a.test/chat', unknown],
  [`quelm://app/?h=${'long.'.repeat(60)}test`, unknown],
  [json({ type: 'server_add', payload: { host: 'fire.gov.example/?a.test' } }), unknown],
  [
    json({ type: 'entity', payload: { host: 'a.test', kind: 'file', jid: '7@object.a.test', view: { nodeId: 4 } } }),
    entity({ kind: 'file', class: null, id: '7', refinements: { nodeId: '4' } }),
  ],
  [json({ type: 'entity', payload: { host: 'a.test', kind: 'user', jid: 'ann/x@a.test' } }), unknown],
  [json({ type: 'server_add', payload: { host: 'ü.test', username: 'Jürgen' } }), server({ host: 'ü.test', username: 'Jürgen' })],
  [json({ type: 'server_add' }), unknown],
  [json(null), unknown],
  [json({ type: 'party' }), { type: 'error' }],
  ['quelm://json/%%%', unknown],
  ['quelm://query/', unknown],
  ['', { type: 'empty' }],
])('%s gives %j', async (url, event) => expect(await read(url)).toEqual(event));

test('a form can open what is in the app, but add no server', async () => {
  const links = new LinksService();
  const told = jest.fn();
  links.observable.subscribe(told);
  expect(await links.parse('quelm://app/?h=a.test', false)).toBe(false);
  expect(told).not.toHaveBeenCalled();
  expect(await links.parse('quelm://app/a.test/chat', false)).toBe(true);
  expect(told).toHaveBeenCalledTimes(1);
});

test('an entity is looked for on the domain of the account', () => {
  const jidOf = (kind: string, jid?: string) => toEnvelope(addressFromJid(kind, jid, {})!, 'b.test', 'me@b.test')?.payload.jid;
  expect([jidOf('chat', 'ann@a.test'), jidOf('archive', '2@agency.a.test'), jidOf('map')]).toEqual([
    'ann@b.test',
    '2@agency.b.test',
    'me@b.test',
  ]);
});
