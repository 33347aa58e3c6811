import { until } from '../../scripts/testing/until';
import '../data/reports/queue';
import { LocalDatabase } from '../net/database';
import { OfflineRequestType, queuedRequests } from '../net/queue';
import * as Toast from '../platform/toast';
import { AppStore } from '../root/store';
import { ReportForm } from './reportForm';

beforeAll(() => LocalDatabase.initialize('alice'));

/** A form that is still open after the device could not keep its first save. */
const failToSave = async () => {
  const form = new ReportForm();
  const onCreate = jest.fn();
  const toast = jest.spyOn(Toast, 'showToast').mockReset();
  const close = form.start(() => {});
  form.follow({ sitrepType: 'fire', onCreate }, { template: '<form>', type: { jid: 'fire' }, comparesVersions: true });
  const save = (text: string) => form.onMessage(JSON.stringify({ type: 'save', data: JSON.stringify({ text }) }));

  jest.spyOn(LocalDatabase.getTable('uploadItems'), 'insert').mockRejectedValueOnce(new Error('No room'));
  save('Smoke');
  await until(() => toast.mock.calls.length);
  expect([form.getState().mode, onCreate.mock.calls.length]).toEqual(['edit', 0]);
  return { form, save, close, onCreate };
};

test('a new report that the device cannot keep stays in the form, and its next save is its first', async () => {
  const { form, save, close, onCreate } = await failToSave();
  save('Smoke on the 2nd floor');
  await until(() => onCreate.mock.calls.length);
  const kept = (await queuedRequests()).map(({ type, request }) => [type, request.sitrep.data.text]);
  expect([form.getState().mode, kept]).toEqual(['view', [[OfflineRequestType.SITREP, 'Smoke on the 2nd floor']]]);
  close();
});

test('one that is given up then does not stay in its folder', async () => {
  const { form, close } = await failToSave();
  const listed = () => AppStore.getState().objects.get(form.getState().created!);
  expect(listed()).toMatchObject({ pending: true });
  close();
  expect(listed()?.retracted ?? true).toBe(true);
});
