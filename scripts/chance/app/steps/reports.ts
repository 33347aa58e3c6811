/*
 * Random steps of somebody who fills in reports or saves incidents from the dispatch system. A
 * report goes through open, which runs a ReportForm without its window: it feeds the form from the
 * store, waits until it has loaded, lets the work happen and then detaches it. The step returns
 * its sentence at once while this goes on in the background, and failures go to the crash
 * reporter. Other items are published or updated by a plain request.
 */
import { sameLogin } from '../../../../src/core/loginNumber';
import { wait } from '../../../../src/core/utils';
import { ACTION } from '../../../../src/data/files/actionRules';
import { isInBin } from '../../../../src/data/files/isInBin';
import { GeoTag, GmsItem } from '../../../../src/data/files/itemModels';
import { QM_GMS, QM_SITREP } from '../../../../src/data/files/objectTypes';
import { queryGms, updateGms } from '../../../../src/data/files/requests';
import type { ObjectRecord } from '../../../../src/data/files/types';
import type { SitrepType } from '../../../../src/data/reports/slices';
import { setByJid } from '../../../../src/data/sets/selectors';
import { attempt } from '../../../../src/data/transfers/failure';
import { CrashReporter } from '../../../../src/platform/crash';
import { placeOf } from '../../../../src/reports/incident';
import { knownOf } from '../../../../src/reports/known';
import { jidOf, ReportForm, type Opener } from '../../../../src/reports/reportForm';
import { AppStore } from '../../../../src/root/store';
import { dispatch, state } from '../../../../src/store/access';
import type { Hand, Step } from '../hand';
import { fileFor, folderFor, sendModel, textOf } from './files';

/**
 * In milliseconds, the longest that a form gets to load.
 */
const PATIENCE = 20_000;

/** Does something with a report once its window shows it. */
const open = async (opener: Opener, work: (form: ReportForm, isStillThere: () => boolean) => unknown) => {
  const form = new ReportForm();
  const isStillThere = sameLogin();
  // A new report has no jid at first, so the form's own state is asked each time and the opener's
  // jid serves until then.
  const follow = () => form.follow(opener, knownOf(state(), jidOf(form.getState()) ?? (opener.jid || ''), opener.sitrepType));
  // Subscribes before the first follow, so that no change of the store falls in between. Both
  // entries are functions that end what they started, and are called at the close.
  const close = [AppStore.subscribe(follow), form.start(() => {})];
  follow();
  const end = Date.now() + PATIENCE;
  // Ends on whichever comes first: the form has loaded, 20 seconds have passed or the login is
  // another one. That is why loaded is tested once more below.
  while (!form.getState().loaded && Date.now() < end && isStillThere()) await wait(50);
  if (form.getState().loaded) {
    await work(form, isStillThere);
    // Noted down.
    await wait(500);
  }
  // Also reached when the form has not loaded in time, so a form that got no work is detached as
  // well.
  close.forEach((end) => end());
};

/** Fills in the form of a report, and takes some time for that. */
const write = (opener: Opener, { word, tell, release, random }: Hand) =>
  open(opener, async (form, isStillThere) => {
    // A report that exists has to be put into editing first. One that is new has no jid and skips
    // this.
    if (opener.jid) form.edit();
    let written = '';
    // In three of ten cases there are two rounds: saves is 2 in the first, which goes out as an
    // autosave, and 1 in the last, which is the real save. Otherwise there is just the save.
    for (let saves = random() < 0.3 ? 2 : 1; saves > 0; saves--) {
      await wait(4000 * random());
      // The wait takes up to 4 seconds, in which somebody may have logged out, and then nothing
      // more may be written.
      if (!isStillThere()) break;
      // Taken anew in each round, because the round before may have changed what the report holds.
      const before = form.getState().sitrep;
      // The page holds what it has saved by itself, whether the app has taken it or not.
      release(`${before?.data?.text} ${written}`);
      const text = (written = word(true, textOf(before?.name)));
      tell(`writes "${text}" into the report "${before?.name}"`);
      // The data is text within text: it is encoded by itself and then again as part of the
      // message. The other fields of the report are kept, and only the text is replaced.
      form.onMessage(JSON.stringify({ type: saves > 1 ? 'autosave' : 'save', data: JSON.stringify({ ...before?.data, text }) }));
    }
  });

const begin: Step = (hand) => {
  const folder = folderFor(hand);
  const type = hand.pick(Object.values(state().sitrepTypes).filter(({ enabled }) => enabled));
  if (!folder || !type) return undefined;
  const name = hand.word(false);
  const { setJid, containerType: container, parentNode: nodeId } = folder;
  // The set and the node tell where the report goes. There is no jid, which is how write knows
  // that it is a new one.
  write({ sitrepType: type.jid, sitrepName: name, set: setByJid(state(), setJid), container, nodeId }, hand).catch(CrashReporter.report);
  return `begins the report "${name}" in ${folder.name}`;
};

const reportFor = ({ pick }: Hand, isMeant: (kind: SitrepType | undefined) => boolean) => {
  const mayChange = (jid: string) => 'objects.change_object' in (state().objects.get(jid)?.permissions ?? {}) && !isInBin(state(), jid);
  // Goes through the objects themselves and not their nodes, so a report that stands in several
  // places has no greater chance.
  const isFor = ({ type, jid, pending, sitreptype }: ObjectRecord) =>
    type === QM_SITREP && !pending && mayChange(jid) && isMeant(state().sitrepTypes[sitreptype ?? '']);
  return pick(state().objects.values().filter(isFor));
};

const edit: Step = (hand) => {
  const report = reportFor(hand, () => true);
  if (!report?.sitreptype) return undefined;
  write({ jid: report.jid, sitrepType: report.sitreptype }, hand).catch(CrashReporter.report);
  return `opens the report "${report.name}"`;
};

const submit: Step = (hand) => {
  const report = reportFor(hand, (kind) => kind?.form_type === 'form-workflow');
  // A report whose submission is still under way is not submitted a second time.
  if (!report?.sitreptype || state().sitreps[report.jid]?.pendingSubmit) return undefined;
  open({ jid: report.jid, sitrepType: report.sitreptype }, (form) => form.handleConfirmSubmit()).catch(CrashReporter.report);
  return `submits the report "${report.name}"`;
};

const hasDispatch = () => !!state().depts[state().defaultDept]?.integrations?.some(({ name }) => name === 'gms_integration');

/** Looks up an incident of the national dispatch system, and saves it. */
const save: Step = (hand) => {
  const folder = folderFor(hand);
  // Only the share of a set will do here, and only for a department with the integration; an
  // archive ends the step.
  if (!folder || folder.containerType !== 'share' || !hasDispatch()) return undefined;
  const { setJid, parentNode, name } = folder;
  const publish = async () => {
    const { result } = await queryGms({ control_room: 'HRB', discipline: 'B', incident_number: '1207' });
    const { Meldkamer: room, IncidentNummer: number } = result;
    const [latitude, longitude] = placeOf(result)!;
    // The name is the room and the number without a space: HRB and 1207 in the answer make
    // HRB1207. Whether it shows on the map is an even draw.
    const item = new GmsItem(undefined, `${room}${number}`, new GeoTag(latitude, longitude, hand.random() < 0.5), room, number, result);
    await sendModel(setJid, parentNode, item, ACTION.PUBLISH);
  };
  void dispatch(attempt(publish));
  return `saves the incident HRB 1207 in ${name}`;
};
const refresh: Step = (hand) => {
  const incident = fileFor(hand, 'change', ({ type }) => type === QM_GMS);
  if (!incident || !hasDispatch()) return undefined;
  void dispatch(attempt(() => updateGms(incident.jid)));
  return `brings the incident "${incident.name}" up to date`;
};

export const reports: Step[] = [begin, edit, edit, submit, save, refresh];
