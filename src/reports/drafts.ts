import { sameLogin } from '../core/loginNumber';
import type { ReportFile, Sitrep } from '../data/reports/slices';
import { Events } from '../platform/events';
import { named } from './rules';

type Files = ReadonlyMap<string, ReportFile>;
/** What has been written into a form and not been saved. Its version is the one from which the editing began. */
type Draft = { sitrep: Sitrep; added: Files; removed: Files };

const kept = new Map<string, Draft>();
let isSame = sameLogin();

/** Half-written reports outlive the app's screen, which a swipe or another size of the letters takes away, but no log-in. */
export const drafts = () => {
  if (!isSame()) kept.clear();
  isSame = sameLogin();
  return kept;
};

Events.addListener<{ oldJid: string; file: Sitrep }>('sitrepSync', ({ oldJid, file }) => {
  const draft = drafts().get(oldJid);
  if (draft) kept.set(file.jid, { ...draft, sitrep: named(draft.sitrep, file) });
  kept.delete(oldJid);
});
