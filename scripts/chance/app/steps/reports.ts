import { sameLogin } from '../../../../src/core/loginNumber';
import { wait } from '../../../../src/core/utils';
import { isInBin } from '../../../../src/data/files/isInBin';
import { QM_SITREP } from '../../../../src/data/files/objectTypes';
import { setByJid } from '../../../../src/data/sets/selectors';
import { CrashReporter } from '../../../../src/platform/crash';
import { knownOf } from '../../../../src/reports/known';
import { jidOf, ReportForm, type Opener } from '../../../../src/reports/reportForm';
import { AppStore } from '../../../../src/root/store';
import { state } from '../../../../src/store/access';
import type { Hand, Step } from '../hand';
import { folderFor, textOf } from './files';

const PATIENCE = 20_000;

/** Fills in the form of a report as its window shows it, and takes some time for that. */
const write = async (opener: Opener, { word, tell, release, random }: Hand) => {
  const form = new ReportForm();
  const isStillThere = sameLogin();
  const follow = () => form.follow(opener, knownOf(state(), jidOf(form.getState()) ?? (opener.jid || ''), opener.sitrepType));
  const close = [AppStore.subscribe(follow), form.start(() => {})];
  follow();
  const end = Date.now() + PATIENCE;
  while (!form.getState().loaded && Date.now() < end && isStillThere()) await wait(50);
  if (form.getState().loaded) {
    if (opener.jid) form.edit();
    let written = '';
    for (let saves = random() < 0.3 ? 2 : 1; saves > 0; saves--) {
      await wait(4000 * random());
      if (!isStillThere()) break;
      const before = form.getState().sitrep;
      // The page holds what it has saved by itself, whether the app has taken it or not.
      release(`${before?.data?.text} ${written}`);
      const text = (written = word(true, textOf(before?.name)));
      tell(`writes "${text}" into the report "${before?.name}"`);
      form.onMessage(JSON.stringify({ type: saves > 1 ? 'autosave' : 'save', data: JSON.stringify({ ...before?.data, text }) }));
    }
    // Noted down.
    await wait(500);
  }
  close.forEach((end) => end());
};

const begin: Step = (hand) => {
  const folder = folderFor(hand);
  const type = hand.pick(Object.values(state().sitrepTypes).filter(({ enabled }) => enabled));
  if (!folder || !type) return undefined;
  const name = hand.word(false);
  const { setJid, containerType: container, parentNode: nodeId } = folder;
  write({ sitrepType: type.jid, sitrepName: name, set: setByJid(state(), setJid), container, nodeId }, hand).catch(CrashReporter.report);
  return `begins the report "${name}" in ${folder.name}`;
};

const edit: Step = (hand) => {
  const mayChange = (jid: string) => 'objects.change_object' in (state().objects.get(jid)?.permissions ?? {}) && !isInBin(state(), jid);
  const report = hand.pick(
    state()
      .objects.values()
      .filter(({ type, jid, pending }) => type === QM_SITREP && !pending && mayChange(jid)),
  );
  if (!report?.sitreptype) return undefined;
  write({ jid: report.jid, sitrepType: report.sitreptype }, hand).catch(CrashReporter.report);
  return `opens the report "${report.name}"`;
};

export const reports: Step[] = [begin, edit, edit];
