import { until } from '../../../scripts/testing/appSession';
import { LocalDatabase } from '../../net/database';
import { processOfflineQueue, queueRequest, stopOfflineQueue } from '../../net/queue';
import { Files } from '../../platform/files';
import { RequestError } from '../../net/request';
import { registerReports } from './queue';

/** What reaches the server: each report with its text and the content of its files. */
const sent: string[] = [];
let isReachable = false;
let answerLater: Promise<unknown> | undefined;

const arrive = (how: string, { jid, data, files_added = [] }: any) =>
  sent.push([how, jid, data.text, ...files_added.map((file: any) => file.uri)].join(' '));

registerReports({
  uploadFile: async ({ uri }) => ({ success: true, data: { url: await Files.text(uri) } }),
  publishSitrep: async (_, report) => {
    if (!isReachable) throw new RequestError('No answer');
    arrive('new', report);
    await answerLater;
    return { status: 200, body: '{"result2":[{"json":{"jid":"7@object.localhost"}}]}' };
  },
  updateSitrep: async (report) => {
    arrive('update', report);
    return { status: 200, body: '{}' };
  },
  changeSitrepSubstate: async ({ jid }) => {
    sent.push(`submit ${jid}`);
    return { status: 200, body: '{}' };
  },
});

const photo = (uri: string) => ({ uid: uri, uri, name: 'roof.jpg', unpublished: true });
const save = (type: 'sitrep' | 'sitrep-update', text: string, ...files: object[]) =>
  queueRequest({ type, setOpts: { set: 'g1@group.localhost' }, sitrep: { jid: 'local', id: 'local', data: { text }, files_added: files } });

const isDone = () => until(async () => !(await LocalDatabase.getTable('uploadItems').next()));

beforeAll(() => LocalDatabase.initialize('alice'));
afterAll(stopOfflineQueue);

test('a report that is saved again and again is published once, with all its files, and then updated under its new name', async () => {
  await save('sitrep', 'Smoke', photo('data:,first'), photo('file:///gone.jpg'));
  await save('sitrep-update', 'Fire', photo('data:,second'));

  let answer = () => {};
  answerLater = new Promise<void>((resolve) => (answer = resolve));
  isReachable = true;
  processOfflineQueue();
  await until(() => sent.length > 0);
  await save('sitrep-update', 'Fire is out');
  await queueRequest({ type: 'sitrep-substate', sitrep: { jid: 'local', substate: '1' } });
  answer();
  await isDone();
  await save('sitrep-update', 'Nobody hurt');
  await isDone();

  expect(sent).toEqual([
    'new local Fire first  second',
    'update 7@object.localhost Fire is out',
    'submit 7@object.localhost',
    'update 7@object.localhost Nobody hurt',
  ]);
});
