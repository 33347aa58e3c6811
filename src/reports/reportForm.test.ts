import { until } from '../../scripts/testing/until';
import '../data/reports/queue';
import { LocalDatabase } from '../net/database';
import { OfflineRequestType, queuedRequests } from '../net/queue';
import * as Toast from '../platform/toast';
import { ReportForm } from './reportForm';

test('a new report that the device cannot keep stays in the form, and its next save is its first', async () => {
  await LocalDatabase.initialize('alice');
  const form = new ReportForm();
  const onCreate = jest.fn();
  const toast = jest.spyOn(Toast, 'showToast').mockReturnValue(undefined);
  form.follow({ sitrepType: 'fire', onCreate }, { template: '<form>', type: { jid: 'fire' }, comparesVersions: true });
  const save = (text: string) => form.onMessage(JSON.stringify({ type: 'save', data: JSON.stringify({ text }) }));

  jest.spyOn(LocalDatabase.getTable('uploadItems'), 'insert').mockRejectedValueOnce(new Error('No room'));
  save('Smoke');
  await until(() => toast.mock.calls.length);
  expect([form.getState().mode, onCreate.mock.calls.length]).toEqual(['edit', 0]);

  save('Smoke on the 2nd floor');
  await until(() => onCreate.mock.calls.length);
  const kept = (await queuedRequests()).map(({ type, request }) => [type, request.sitrep.data.text]);
  expect([form.getState().mode, kept]).toEqual(['view', [[OfflineRequestType.SITREP, 'Smoke on the 2nd floor']]]);
});
