/*
 * Drives a ReportForm from both of its sides. start() gets the function that runs a script in the
 * page and returns the one that closes the form, follow() hands over what the screen and the store
 * know, and onMessage() takes the JSON texts that a page posts. The outcome is read from
 * getState(), from the scripts the form has run, from the notices shown and from the queue of
 * saves. Saving and fetching take time, so the tests wait with until() for a visible effect before
 * they compare.
 */
import { createContext, runInContext, runInNewContext } from 'node:vm';
import { bundleScript } from '../../scripts/testing/script';
import { until } from '../../scripts/testing/until';
import { updateWhiteboard } from '../data/drawings/slices';
import { QM_SITREP } from '../data/files/objectTypes';
import type { ObjectRecord } from '../data/files/types';
import '../data/reports/queue';
import { LocalDatabase } from '../net/database';
import { OfflineRequestType, queuedRequests } from '../net/queue';
import * as Request from '../net/request';
import * as Network from '../platform/network';
import * as Toast from '../platform/toast';
import { AppStore } from '../root/store';
import { pageCall } from './page';
import { ReportForm } from './reportForm';

// Once for all the tests, and nothing here empties the queue between them. The first test reads
// the whole queue and so needs it empty; later ones pick out their own report by its jid.
beforeAll(() => LocalDatabase.initialize('alice'));

/** A form that is still open after the device could not keep its first save. */
const failToSave = async () => {
  const form = new ReportForm();
  const onCreate = jest.fn();
  const toast = jest.spyOn(Toast, 'showToast').mockReset();
  const close = form.start(() => {});
  // Without a jid among the first values this is a new report, and onCreate tells when it has
  // really been made.
  form.follow({ sitrepType: 'fire', onCreate }, { template: '<form>', type: { jid: 'fire' }, comparesVersions: true, isMine: false });
  const save = (text: string) => form.onMessage(JSON.stringify({ type: 'save', data: JSON.stringify({ text }) }));

  // Only one insert fails. The following one reaches the table again, so a test can go on with a
  // save that succeeds.
  jest.spyOn(LocalDatabase.getTable('uploadItems'), 'insert').mockRejectedValueOnce(new Error('No room'));
  save('Smoke');
  await until(() => toast.mock.calls.length);
  // The notice has been shown by now, yet the form must still be open for writing and must not
  // have announced a new report.
  expect([form.getState().mode, onCreate.mock.calls.length]).toEqual(['edit', 0]);
  return { form, save, close, onCreate };
};

test('a new report that the device cannot keep stays in the form, and its next save is its first', async () => {
  const { form, save, close, onCreate } = await failToSave();
  save('Smoke on the 2nd floor');
  await until(() => onCreate.mock.calls.length);
  // A single request with the second text shows that the failed save has left nothing behind in
  // the queue.
  const kept = (await queuedRequests()).map(({ type, request }) => [type, request.sitrep.data.text]);
  expect([form.getState().mode, kept]).toEqual(['view', [[OfflineRequestType.SITREP, 'Smoke on the 2nd floor']]]);
  close();
});

test('one that is given up then does not stay in its folder', async () => {
  const { form, close } = await failToSave();
  // The store is asked anew at each call, because closing the form changes the entry.
  const listed = () => AppStore.getState().objects.get(form.getState().created!);
  // The report is listed although the device could not keep it, so there is something to take back
  // when the form closes.
  expect(listed()).toMatchObject({ pending: true });
  close();
  expect(listed()?.retracted ?? true).toBe(true);
});

// Each case gives the answer and the saves it should lead to. "Mine" goes out with version 2, the
// stored one it replaces, and not with version 1, from which the editing began.
test.each([
  ['keepMine', [['Mine', 2]]],
  ['takeStored', []],
] as const)("a form that saves itself replaces nobody else's words before its writer is asked (%s)", async (answer, saved) => {
  // A jid for each answer keeps the two runs apart in the queue they share.
  const jid = `${answer}@object.localhost`;
  const report = (version: number) => ({ jid, version, data: { text: `Version ${version}` } });
  // comparesVersions is false: this server does not find out by itself that somebody else has
  // saved, so the form has to ask. isMine is false because the newer version comes from somebody
  // else.
  const known = {
    object: { jid } as ObjectRecord,
    template: '<form>',
    type: { jid: 'fire', options: { autosave: 1 } },
    comparesVersions: false,
    isMine: false,
  };
  const run = jest.fn();
  const form = new ReportForm();
  const close = form.start(run);
  form.follow({ jid, sitrepType: 'fire' }, { ...known, report: report(1) });
  form.edit();
  // Version 2 arrives while version 1 is being edited, which brings up the question.
  form.follow({ jid, sitrepType: 'fire' }, { ...known, report: report(2) });
  // Scripts run up to here do not matter; from now on the form must not ask the page for its text.
  run.mockClear();
  form.runAutosave();
  expect(run).not.toHaveBeenCalled();
  // The page was about to do so when the question came up.
  form.onMessage(JSON.stringify({ type: 'autosave', data: JSON.stringify({ text: 'Mine' }) }));
  // Only what was queued for this report counts, whatever other tests have left there.
  const written = async () => (await queuedRequests()).map(({ request: { sitrep } }) => sitrep).filter((one) => one.jid === jid);
  expect(await written()).toEqual([]);

  form[answer]();
  await until(async () => (await written()).length === saved.length);
  expect((await written()).map(({ data, version }) => [data.text, version])).toEqual(saved);
  close();
});

test('when the system ends the page of a form, the next one begins with what was saved last, and gets the photo that was being taken', async () => {
  const form = new ReportForm();
  const run = jest.fn();
  const close = form.start(run);
  const type = { jid: 'fire', options: { autosave: 1 } };
  form.follow({ sitrepType: 'fire' }, { template: '<form>', type, comparesVersions: true, isMine: false });
  form.onMessage(JSON.stringify({ type: 'autosave', data: JSON.stringify({ text: 'Smoke' }) }));
  // The page chooses the uid and names the function that waits for the picture. It ends before the
  // answer comes, so the form has to remember both.
  form.onMessage(JSON.stringify({ type: 'addImage', uid: 'roof', callbackName: 'qm.pictureAdded0' }));
  // Taken before the end, to compare its round with that of the page that follows.
  const { page } = form.getState();
  // False is for a page ended by the system, true, as in the next test, for one that crashed.
  form.onEnd(false);
  expect(form.getState().page).toMatchObject({ round: page.round + 1, mode: 'edit', sitrep: { data: { text: 'Smoke' } } });
  await form.handleFileSelect({ uri: 'file:///roof.jpg', unpublished: true });
  // The new page gets the picture under the uid and function name that the old one gave.
  expect(run).toHaveBeenLastCalledWith(pageCall('qm.pictureAdded0', 'roof'));
  close();
});

test('what was being written into a form that does not save itself is there again after its page has crashed', async () => {
  const form = new ReportForm();
  // Answers at once, as a page would: with a draft if the app only wants to keep the text,
  // otherwise with a text to be saved.
  const qmAutosave = (isForDraft: boolean) =>
    form.onMessage(JSON.stringify({ type: isForDraft ? 'draft' : 'autosave', data: JSON.stringify({ text: 'Cracks' }) }));
  const page = { qmAutosave, qmApi: { askForDraft: () => {} } };
  // A script sees only the names in this object, and window leads back to the same ones, so both
  // ways of writing them work.
  const close = form.start((script) => runInNewContext(script, { ...page, window: page }));
  // The type has no autosave option, so what the page hands over may be kept as a draft but not
  // saved.
  form.follow({ sitrepType: 'damage' }, { template: '<form>', type: { jid: 'damage' }, comparesVersions: true, isMine: false });
  form.runAutosave();
  form.onEnd(true);
  form.renewPage();
  close();
  const { created, page: shown } = form.getState();
  // No report has been created, yet the new page opens for editing with the text from before the
  // crash.
  expect([created, shown.mode, shown.sitrep?.data]).toEqual([undefined, 'edit', { text: 'Cracks' }]);
});

test("a form's own button saves, also after the app has asked for a text that it keeps here, and there was none", async () => {
  const form = new ReportForm();
  // What the page posts goes straight into the form, so a message has been handled when
  // postMessage returns.
  const window: any = { ReactNativeWebView: { postMessage: form.onMessage } };
  // The window contains itself, as in a browser: "qm" and "window.qm" are the same object to the
  // scripts.
  const page = createContext(Object.assign(window, { window }));
  // The page's real side of the exchange runs here, so the test covers both ends of it.
  runInContext(await bundleScript(`import './pages/formApi'`), page);
  const data = JSON.stringify({ text: 'Cracks' });
  window.qm = { save: () => window.qmApi.save(data), edit: () => {} };
  const close = form.start((script) => runInContext(script, page));
  form.follow({ sitrepType: 'roof' }, { template: '<form>', type: { jid: 'roof' }, comparesVersions: true, isMine: false });
  // No text comes back for this question. It must not linger, or the button's save that follows
  // would be taken for the answer and merely kept as a draft.
  form.runAutosave();
  window.qm.save();
  await until(() => form.getState().mode === 'view');

  // What the app has asked for is not saved.
  form.edit();
  // Now the page does answer, through the same call that a form saving itself would use.
  window.qmAutosave = () => window.qmApi.autosave(JSON.stringify({ text: 'More cracks' }));
  form.runAutosave();
  // The report still holds what the button saved, because this type does not save itself.
  expect(form.getState().sitrep?.data).toEqual({ text: 'Cracks' });
  close();
});

test('of the pictures that are picked without a connection the report gets what the phone has kept, and its writer hears of the others', async () => {
  const kept = '7@object.localhost';
  // Puts the picture where the phone keeps those it has fetched; its url becomes the address of
  // the report's file.
  await LocalDatabase.getTable('whiteboards').set(kept, 'data:img/jpg;base64,AAAA', { url: 'roof.jpg' });
  const form = new ReportForm();
  const [run, toast] = [jest.fn(), jest.spyOn(Toast, 'showToast').mockReset()];
  const close = form.start(run);
  form.follow({ sitrepType: 'fire' }, { template: '<form>', type: { jid: 'fire' }, comparesVersions: true, isMine: false });
  // Uses the picture's jid as the uid too, so that a later fetchImage can name it, and returns the
  // addresses of all the files the report has by then.
  const pick = async (jid: string) => {
    form.onMessage(JSON.stringify({ type: 'addImage', uid: jid, callbackName: 'qm.added' }));
    await form.handleFileSelect({ jid, name: 'Roof' } as ObjectRecord);
    return form.getState().sitrep?.files?.map(({ uri }) => uri);
  };
  expect(await pick(kept)).toEqual(['roof.jpg']);
  const listed = '6@object.localhost';
  // This picture has not been kept, but the store knows its address, and that is enough to add it.
  AppStore.dispatch(updateWhiteboard(listed, { imageUrl: 'gate.jpg' }));
  expect(await pick(listed)).toEqual(['roof.jpg', 'gate.jpg']);
  // The picture just added cannot be fetched yet. Its writer must not be told, as the notice would
  // look like a failure to add it.
  const fetched = jest.spyOn(Request, 'fetchBytes').mockRejectedValueOnce(new Request.RequestError('No network'));
  form.onMessage(JSON.stringify({ type: 'fetchImage', uid: listed, callback: 'qm.show' }));
  await until(() => fetched.mock.calls.length);
  fetched.mockRestore();
  // Neither the phone nor the store knows this one and there is no connection to ask, so the list
  // of files stays as it was.
  expect(await pick('8@object.localhost')).toEqual(['roof.jpg', 'gate.jpg']);
  // One notice in all: for the whiteboard without an address, none for the picture that will show
  // later.
  expect(toast.mock.calls).toEqual([['Something went wrong fetching the whiteboard']]);

  form.onMessage(JSON.stringify({ type: 'fetchImage', uid: kept, callback: 'qm.show' }));
  // Only the part after the comma is taken from the kept picture, and it gets a new beginning:
  // "data:img/jpg;base64,AAAA" becomes "data:image/jpeg;base64,AAAA".
  await until(() => run.mock.calls.some(([script]) => script.includes('data:image/jpeg;base64,AAAA')));
  close();
});

test('a picture that did not come is asked for again as soon as there is a network, though the session has not noticed its loss', async () => {
  // The spy lets the calls through and records them, which gives the test the listeners that the
  // form registers.
  const found = jest.spyOn(Network, 'onNetwork');
  const fetched = jest.spyOn(Request, 'fetchBytes');
  // Three bytes of zero are 24 bits, or four times the base64 digit "A", hence the AAAA expected
  // below.
  fetched.mockRejectedValueOnce(new Request.RequestError('No network')).mockResolvedValueOnce(new Uint8Array(3));
  const toast = jest.spyOn(Toast, 'showToast').mockReset();
  const report = { jid: '9@object.localhost', name: 'Fire', type: QM_SITREP, files: [{ uid: 'roof', uri: 'roof.jpg' }] };
  const known = {
    report,
    object: report as ObjectRecord,
    template: '<form>',
    type: { jid: 'fire' },
    comparesVersions: true,
    isMine: false,
  };
  const form = new ReportForm();
  const run = jest.fn();
  const close = form.start(run);
  form.follow({ jid: report.jid, sitrepType: 'fire' }, known);
  form.onMessage(JSON.stringify({ type: 'fetchImage', uid: 'roof', callback: 'qm.show' }));
  await until(() => toast.mock.calls.length);
  expect(toast).toHaveBeenCalledWith('Unable to reach the server. Check your connection and try again.');
  // Calls the listeners as if a network had been found, while nothing changes in the session's own
  // state.
  found.mock.calls.forEach(([hasNetwork]) => hasNetwork());
  await until(() => run.mock.calls.some(([script]) => script.includes('data:image/jpeg;base64,AAAA')));
  // One attempt that failed and one repeat: a picture that has come is not fetched again.
  expect(fetched).toHaveBeenCalledTimes(2);
  close();
});

test('whoever saves what they were writing when the report went away does not lose it', async () => {
  const jid = 'gone@object.localhost';
  const report = { jid, name: 'Oil', version: 1, data: { text: 'Oil' } };
  const known = { report, template: '<form>', type: { jid: 'fire' }, comparesVersions: true, isMine: false };
  // The report has to be in the store first, so that the retraction further down has something to
  // take away.
  AppStore.dispatch({ type: 'SET_SITREP', sitrep: report });
  const form = new ReportForm();
  const onRequestClose = jest.fn();
  const close = form.start(() => {});
  const follow = (object?: ObjectRecord) => form.follow({ jid, sitrepType: 'fire', onRequestClose }, { ...known, object });
  follow({ jid } as ObjectRecord);
  form.edit();
  AppStore.dispatch({ type: 'RETRACT_NODES', payload: { nodes: [['1', [jid, 'g1@group.localhost']]] } });
  // Without an object the form learns that the report is gone, in the midst of the editing.
  follow();
  form.onMessage(JSON.stringify({ type: 'save', data: JSON.stringify({ text: 'Oil is burning' }) }));

  await until(() => form.getState().mode === 'view');
  // flatMap both picks out this report's requests and takes their texts, as an empty list adds
  // nothing.
  const texts = (await queuedRequests()).flatMap(({ request: { sitrep } }) => (sitrep.jid === jid ? sitrep.data.text : []));
  expect(texts).toEqual(['Oil is burning']);
  // With the text saved, hearing once more that the report is gone makes the form ask to be
  // closed.
  follow();
  expect(onRequestClose).toHaveBeenCalled();
  // Saving the text must not bring the retracted report back into the list.
  expect(AppStore.getState().objects.get(jid)).toBeUndefined();
  close();
});
