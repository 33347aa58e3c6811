import { createCompletion } from '../../core/task';
import { LocalDatabase } from '../../net/database';
import { OfflineRequestType, queueRequest } from '../../net/queue';
import { AppStore } from '../../root/store';
import { retractNodes } from '../files/actions';
import { setMe } from '../sets/workspace';
import { getSitrep, submitSitrep, updateSitrep } from './actions';
import { fetchSitrep } from './requests';
import type { Sitrep } from './slices';

jest.mock('./requests');
const answers = jest.mocked(fetchSitrep);

const { dispatch, getState } = AppStore;
const REPORT = '9@object.localhost';
const copy = (version: number, text: string): Sitrep => ({ jid: REPORT, version, data: { text } });
const shown = () => getState().sitreps[REPORT].data?.text;

let accounts = 0;
beforeEach(async () => {
  dispatch({ type: 'CLEAR_STATE' });
  await LocalDatabase.initialize(`account${++accounts}`);
});

test('what is saved while the copy of the server is being read stays', async () => {
  answers.mockResolvedValueOnce(copy(2, 'Theirs'));
  jest.spyOn(LocalDatabase.getTable('uploadItems'), 'getDict').mockImplementationOnce(async () => {
    dispatch(updateSitrep(copy(1, 'Mine')));
    void queueRequest({ type: OfflineRequestType.SITREP_UPDATE, sitrep: copy(1, 'Mine') });
    return [];
  });
  await dispatch(getSitrep(REPORT));
  expect(shown()).toBe('Mine');
});

test('a report that is deleted while its copy is on its way stays deleted', async () => {
  const late = createCompletion<Sitrep>();
  answers.mockReturnValueOnce(late.promise);
  dispatch(updateSitrep(copy(1, 'Smoke')));
  const loading = dispatch(getSitrep(REPORT));
  dispatch({ type: 'RETRACT_NODES', payload: { nodes: [[1, [REPORT, 'g1@group.localhost']]] } });
  late.complete(copy(2, 'Fire'));
  await loading;
  expect(getState().objects.get(REPORT)).toBeUndefined();
});

test('a report that is no more shared here goes while its text is on its way, though it still lies with its owner', async () => {
  const place = (nodeId: number, owner: string) => ({ nodeId, parentNodeId: 1, owner, tree_path: [nodeId, 1] });
  const [alpha, bravo] = [place(10, 'g1@group.localhost'), place(20, 'g2@group.localhost')];
  const nodes = [alpha, bravo, place(30, 'bob@localhost')];
  dispatch({ type: 'BUILD_PERMISSIONS', permissions: { [alpha.owner]: {}, [bravo.owner]: {} } });
  const end = async (nodeId: number) => {
    const late = createCompletion<Sitrep>();
    answers.mockReturnValueOnce(late.promise);
    const loading = dispatch(getSitrep(REPORT));
    dispatch(retractNodes([nodeId]));
    late.complete({ ...copy(2, 'Fire'), nodes });
    await loading;
    return getState().objects.get(REPORT)?.nodes;
  };
  answers.mockResolvedValueOnce({ ...copy(1, 'Smoke'), nodes });
  await dispatch(getSitrep(REPORT));
  expect(await end(10)).toEqual(nodes.slice(1));
  expect(await end(20)).toBeUndefined();
});

test('a copy that was asked for before another one does not take its place', async () => {
  const late = createCompletion<Sitrep>();
  answers.mockReturnValueOnce(late.promise).mockResolvedValueOnce(copy(3, 'Fire'));
  const first = dispatch(getSitrep(REPORT));
  await dispatch(getSitrep(REPORT));
  late.complete(copy(2, 'Smoke'));
  await first;
  expect(shown()).toBe('Fire');
});

test.each([
  ['somebody else', 'frank@localhost', false],
  ['oneself, as each submission does,', 'alice@localhost/hh.1', true],
])('a submitted report that %s has changed since can be submitted again, or not', async (_, modified_by, isSubmitted) => {
  dispatch(setMe('alice@localhost'));
  dispatch(updateSitrep(copy(1, 'Smoke')));
  dispatch(submitSitrep(copy(1, 'Smoke')));
  answers.mockResolvedValueOnce({ ...copy(2, 'Fire'), modified_by });
  await dispatch(getSitrep(REPORT));
  expect(getState().sitreps[REPORT]).toMatchObject({ version: 2, pendingSubmit: isSubmitted });
});
