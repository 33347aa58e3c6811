/*
 * Runs the store with its side effects against a mocked request for report kinds. Listing reports
 * of unknown kinds sets off the fetch, and storing the answer then changes the rights of the
 * reports that are already listed.
 */
import { until } from '../../../scripts/testing/until';
import { RequestError } from '../../net/request';
import { AppStore } from '../../root/store';
import { updateObjects } from '../files/objects';
import { QM_SITREP } from '../files/objectTypes';
import { activeSitrepTypes } from '../rights/selectors';
import { updateGroups } from '../sets/records';
import { registerSideEffects } from '../sideEffects';
import { fetchSitRepType } from './requests';

jest.mock('./requests');
const ask = jest.mocked(fetchSitRepType);
const { dispatch, getState } = AppStore;
const ALPHA = 'g1@group.h';

test('the kind of a report from another department is fetched once, and brings its colour and its rights, but nobody is offered it', async () => {
  registerSideEffects();
  dispatch(updateGroups({ [ALPHA]: { jid: ALPHA, rootNodeId: 1 } }));
  const rights = { formObjectsInShare: { 'objects.submit': 1 }, objectsInShareDefault: { 'objects.change_object': 1 } } as const;
  dispatch({ type: 'BUILD_PERMISSIONS', permissions: { [ALPHA]: rights } });
  ask.mockImplementation(async (kind) => {
    if (kind === 'secret') throw new RequestError('Refused', { status: 403 });
    return { [kind]: { jid: kind, form_type: 'form-sitrep', statuses: { Open: { color: '#f00' } } } };
  });
  const nodes = [{ nodeId: 2, parentNodeId: 1, owner: ALPHA, tree_path: [2, 1] }];
  const report = (jid: string, sitreptype: string) => ({ [jid]: { jid, name: jid, type: QM_SITREP, sitreptype, nodes } });
  const list = () => dispatch(updateObjects({ ...report('a', 'theirs'), ...report('b', 'theirs'), ...report('c', 'secret') }));
  // Three reports of two kinds: 'theirs' occurs twice and is still asked for once.
  list();
  // As long as its kind is unknown, a report has the rights of a form.
  expect(getState().objects.get('b')!.permissions).toEqual(rights.formObjectsInShare);
  await until(() => getState().sitrepTypes.theirs);
  expect(getState().objects.get('b')!.permissions).toEqual(rights.objectsInShareDefault);
  // The kind is in the store by now, but marked isForeign, and is not on offer.
  expect(activeSitrepTypes(getState())).toEqual({});
  // A second listing asks for nothing, not even for 'secret', whose request failed: fetchKinds
  // remembers what it has asked for.
  list();
  expect(ask.mock.calls).toEqual([['theirs'], ['secret']]);
});
