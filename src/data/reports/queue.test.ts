/*
 * Drives the report queue with functions in the place of the server, whose behaviour the variables
 * below steer. Those variables, the names of published reports and the running queue are shared by
 * the tests, which therefore rely on their order: the first one makes the server reachable and
 * starts the queue. Each test then saves reports and compares what arrived, in the order in which
 * it arrived.
 */
import { until } from '../../../scripts/testing/appSession';
import { LocalDatabase } from '../../net/database';
import { processOfflineQueue, queueRequest, stopOfflineQueue } from '../../net/queue';
import { Files } from '../../platform/files';
import { RequestError } from '../../net/request';
import { AppStore } from '../../root/store';
import { resumeConflicts } from './conflicts';
import { dropReport, sendReportAgain, showQueuedReports } from './outbox';
import { registerReports } from './queue';
import { unsentReport } from './unsent';

const { dispatch, getState } = AppStore;

/** What reaches the server: each report with its text and the content of its files. */
const sent: string[] = [];
let isReachable = false;
/**
 * Until this settles, publishSitrep holds back its answer although the report has arrived, which
 * leaves time to save again during a publication.
 */
let answerLater: Promise<unknown> | undefined;
/** The version that the server has, when somebody else has changed it. */
let theirVersion: number | undefined;
/** So many files take longer than the server waits. */
let slow = 1;
/** Why the server takes no new report. */
let refusal: string | undefined;
/** What arrives although its sender never hears of it. */
let arrived: string | undefined;

/**
 * Notes one line for each arrival, such as 'new local Fire first  second'. A file that is gone has
 * null as its uri, which join turns into nothing: hence the two spaces in that line.
 */
const arrive = (how: string, { jid, data, files_added = [] }: any) =>
  sent.push([how, jid, data.text, ...files_added.map((file: any) => file.uri)].join(' '));
const object = (jid: string) => ({ jid, type: '', name: '' });

registerReports({
  uploadFile: async ({ uri }) => {
    const url = await Files.text(uri);
    // Only the very first upload fails: slow goes from 1 to 0, and later calls find 0 or less. The
    // 408 makes the whole try fail, so nothing is published until a later try has uploaded the
    // files again.
    return slow-- > 0 ? { status: 408, success: false } : { success: true, data: { url } };
  },
  publishSitrep: async (_, report) => {
    // Without a status the error is no refusal, so the report stays in the queue for another try.
    if (!isReachable) throw new RequestError('No answer');
    if (refusal) throw new RequestError('Refused', { status: 400, reason: refusal });
    arrive('new', report);
    await answerLater;
    if (report.jid !== 'lost') return { result2: [{ json: object('7@object.localhost') }] };
    // From here on findSitrep can find the report, although its sender only gets an error.
    arrived = '8@object.localhost';
    throw new RequestError('No answer');
  },
  // The value of arrived outlives its test. Later reports cannot be taken for it, because
  // isPossible turns down a name that already belongs to another report, here to 'lost'.
  findSitrep: async (_report, _place, isPossible) => (arrived && isPossible(arrived) ? object(arrived) : undefined),
  findFolder: async ({ node }) => node,
  updateSitrep: async (report) => {
    arrive('update', report);
    // Twice somebody else is faster.
    if (report.data?.text === 'Late') theirVersion = Math.min(Number(report.version) + 1, 3);
    const theirs = { jid: report.jid, version: theirVersion, data: { text: 'Theirs' } };
    // A report with the text 'Late' and version 1 meets version 2, with version 2 it meets 3, and
    // with version 3 it passes, since Math.min stops there. While theirVersion is undefined, the
    // comparison is false and the update passes.
    if (Number(report.version) < theirVersion!) throw new RequestError('Conflict', { status: 409, body: { value: theirs } });
  },
  changeSitrepSubstate: async ({ jid }) => sent.push(`submit ${jid}`),
  reload: async () => {},
});

/**
 * The mark makes the queue copy the file when the report is saved and upload that copy later. With
 * a data: uri the copy holds what follows the comma, which is how the content can be checked.
 */
const photo = (uri: string) => ({ uid: uri, uri, name: 'roof.jpg', unpublished: true });
const save = (type: 'sitrep' | 'sitrep-update', jid: string, text: string, ...files: object[]) =>
  queueRequest({
    type,
    setOpts: { set: 'g1@group.localhost' },
    sitrep: { jid, id: jid, version: 1, data: { text }, files_added: files },
  });

const isDone = () => until(async () => !(await LocalDatabase.getTable('uploadItems').next()));

beforeAll(() => LocalDatabase.initialize('alice'));
// The array is emptied in place because arrive keeps writing to the same one. With void, the hook
// returns no number.
beforeEach(() => void (sent.length = 0));
afterAll(stopOfflineQueue);

test('a report that is saved again and again is published once, with all its files, and then updated under its new name', async () => {
  await save('sitrep', 'local', 'Smoke', photo('data:,first'), photo('file:///gone.jpg'));
  // Nothing has been sent yet, so this is joined to the waiting publication: the text of the later
  // save, the files of both.
  await save('sitrep-update', 'local', 'Fire', photo('data:,second'));

  let answer = () => {};
  answerLater = new Promise<void>((resolve) => (answer = resolve));
  isReachable = true;
  processOfflineQueue(() => true);
  await until(() => sent.length > 0);
  // The publication is already under way, so this text can no longer join it and has to follow as
  // an update.
  await save('sitrep-update', 'local', 'Fire is out');
  await queueRequest({ type: 'sitrep-substate', sitrep: { jid: 'local', substate: '1' } });
  answer();
  await isDone();
  // The writer's side still says 'local', even though the report has long been published. The
  // stored names lead from there to the server's jid.
  await save('sitrep-update', 'local', 'Nobody hurt');
  await isDone();

  expect(sent).toEqual([
    'new local Fire first  second',
    'update 7@object.localhost Fire is out',
    'submit 7@object.localhost',
    'update 7@object.localhost Nobody hurt',
  ]);
});

test('a report that is submitted before the server has it stays so after a restart, and under its new name', async () => {
  const [wasReachable, REPORT] = [isReachable, '7@object.localhost'];
  isReachable = false;
  await save('sitrep', 'submitted', 'Smoke');
  await queueRequest({ type: 'sitrep-substate', sitrep: { jid: 'submitted', substate: '1' } });
  // Emptying the store does what a restart would do. Afterwards pendingSubmit can only come from
  // the submission that waits in the queue.
  dispatch({ type: 'CLEAR_STATE' });
  await dispatch(showQueuedReports());
  expect(getState().sitreps.submitted.pendingSubmit).toBe(true);
  isReachable = wasReachable;
  processOfflineQueue();
  await isDone();
  expect(getState().sitreps[REPORT].pendingSubmit).toBe(true);
});

test('a publication whose answer was lost does not make a second report', async () => {
  await save('sitrep', 'lost', 'Smoke');
  await until(() => arrived);
  processOfflineQueue();
  await isDone();
  // The second try finds the report under its new jid and does not publish again. It sends an
  // update instead, as the text may have changed since the first try.
  expect(sent).toEqual(['new lost Smoke', 'update 8@object.localhost Smoke']);
});

test.each([
  ['mended', () => save('sitrep-update', 'refused', 'Mended'), ['new refused Mended roof']],
  ['sent again', () => dispatch(sendReportAgain('refused')), ['new refused Smoke roof']],
  ['given up', () => dispatch(dropReport({ jid: 'refused', pending: true })), []],
] as const)('a refused report says why, also after a restart, until it is %s', async (_, act, reached) => {
  refusal = 'The folder is full';
  // All rounds use the same name. If an earlier round has published it, the report would go out as
  // an update and never meet the refusal.
  await LocalDatabase.getTable('publishedSitreps').delete('refused');
  await save('sitrep', 'refused', 'Smoke', photo('data:,roof'));
  await until(async () => (await unsentReport('refused'))?.refused);
  dispatch({ type: 'CLEAR_STATE' });
  await dispatch(showQueuedReports());
  expect(getState().sitreps.refused).toMatchObject({ data: { text: 'Smoke' }, refused: 'The folder is full' });

  refusal = undefined;
  await act();
  await isDone();
  // The refused try leaves no trace in sent, because publishSitrep throws before it notes the
  // arrival.
  expect(sent).toEqual(reached);
});

const answerWith = async (choice: 'handleRequestClose' | 'onSubmit') => {
  const question = await until(({ modalMetadata }) => modalMetadata || undefined);
  // The question is cleared before it is answered. Otherwise a second call could find the old
  // question and answer that one again.
  dispatch({ type: 'SET_KEYBOARD_MODAL_METADATA', metadata: false });
  question?.[choice]?.();
};

const REPORT = '9@object.localhost';
const MINE = `update ${REPORT} Mine roof`;

test.each([
  ['keeps the own text', 'handleRequestClose', [MINE, MINE], { version: 5 }],
  ['takes the other text', 'onSubmit', [MINE], { version: 5, data: { text: 'Theirs' } }],
] as const)('whoever %s after another person has saved is asked before, also after a restart', async (_, choice, reached, shown) => {
  theirVersion = 5;
  dispatch({ type: 'SET_SITREP', sitrep: { jid: REPORT, version: 1 } });
  await save('sitrep-update', REPORT, 'Mine', photo('data:,roof'));
  await until(({ modalMetadata }) => modalMetadata);
  // Takes the question away without an answer, as a restart would. The conflict has been noted, so
  // resumeConflicts can ask again, and the own text must still be there.
  dispatch({ type: 'SET_KEYBOARD_MODAL_METADATA', metadata: false });
  expect((await unsentReport(REPORT))?.data).toEqual({ text: 'Mine' });

  await dispatch(resumeConflicts());
  await answerWith(choice);
  await isDone();
  expect(sent).toEqual(reached);
  await until(({ sitreps }) => sitreps[REPORT]?.version === 5);
  expect(getState().sitreps[REPORT]).toMatchObject(shown);
});

test('whoever keeps the own text is asked again when somebody has saved meanwhile', async () => {
  await save('sitrep-update', '10@object.localhost', 'Late');
  await answerWith('handleRequestClose');
  await answerWith('handleRequestClose');
  await isDone();
  // One arrival for the first try, and one after each of the two answers.
  expect(sent).toEqual(Array(3).fill('update 10@object.localhost Late'));
});
