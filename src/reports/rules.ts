import isEqual from 'lodash/isEqual';
import pick from 'lodash/pick';
import type { ObjectRecord } from '../data/files/types';
import type { Sitrep, SitrepType } from '../data/reports/slices';
import type { FormMode } from './page';

type Place = Pick<Sitrep, 'latitude' | 'longitude'>;

/** What the opener asks for. Without a JID it is a new report. */
export type Wanted = { jid?: string; sitrepType: string; sitrepName?: string };

/** What the store holds of that. */
export type Known = {
  report?: Sitrep;
  object?: ObjectRecord;
  template?: string;
  type?: SitrepType;
  /** This server tells by the version whether somebody has saved since an editing began. */
  comparesVersions: boolean;
  /** The newest copy is one that I have saved. */
  isMine: boolean;
};

export type FormState = {
  wanted?: Wanted;
  loaded: boolean;
  loading: boolean;
  mode: FormMode;
  /** The working copy. */
  sitrep?: Sitrep;
  /** The last copy seen in the store. */
  pendingSitrep?: Sitrep;
  /** What is saved as the report's place. */
  location: Place;
  /** Our own name for a new report that has been saved; its opener may follow it, or not. */
  created?: string;
  /** The name that the server has given it. */
  adopted?: string;
  /** What the page was made of. Another round is another page, even of the same report. */
  page: { round: number; mode: FormMode; sitrep?: Sitrep; isDraft?: boolean; hasCrashed?: boolean };
  asksToOverwrite: boolean;
};

export const CLOSED: FormState = {
  loaded: false,
  loading: false,
  mode: 'view',
  location: {},
  page: { round: 0, mode: 'view' },
  asksToOverwrite: false,
};

const placeOf = ({ latitude, longitude }: Sitrep): Place => ({ latitude: latitude || null, longitude: longitude || null });

const shows = (page: FormState['page'], sitrep: Sitrep) => {
  const fields = ['data', 'latitude', 'longitude'] as const;
  return isEqual(pick(page.sitrep, fields), pick(sitrep, fields));
};

/** Shows a copy to read. A page that shows just that stays, unless somebody has typed there. */
export const reading = (form: FormState, sitrep: Sitrep): FormState => {
  const isSame = form.mode === 'view' && shows(form.page, sitrep);
  const page = isSame ? form.page : { round: form.page.round + 1, mode: 'view' as const, sitrep };
  return { ...form, mode: 'view', sitrep, location: placeOf(sitrep), page };
};

const opened = (form: FormState, sitrep: Sitrep, mode: FormMode): FormState => ({
  ...form,
  loaded: true,
  loading: false,
  mode,
  sitrep,
  pendingSitrep: undefined,
  location: placeOf(sitrep),
  page: { round: form.page.round + 1, mode, sitrep },
});

/** The server has named a report that was new here. Its copy is what was sent; meanwhile somebody may have written more. */
export const named = (sitrep: Sitrep | undefined, file: Sitrep): Sitrep => {
  const { data, files, sitrep_status } = sitrep ?? {};
  return { ...sitrep, ...file, data, files, sitrep_status };
};

const versionOf = (sitrep?: Sitrep) => Number(sitrep?.version ?? 0);

/** Saved over it, such a server would take the text of others for one that was read before. */
const hidesOthers = ({ comparesVersions, isMine }: Known) => !(comparesVersions || isMine);

/** Goes on with what was written before the form was gone. */
export const takenUp = (form: FormState, draft: Sitrep, known: Known): FormState => {
  const { page, ...next } = opened(form, draft, 'edit');
  const asksToOverwrite = versionOf(known.report) > versionOf(draft) && hidesOthers(known);
  return { ...next, page: { ...page, isDraft: true }, pendingSitrep: known.report, asksToOverwrite };
};

/** Somebody has deleted it. What the server has only just named is not among the objects yet. */
export const isGone = ({ adopted }: FormState, { jid }: Wanted, { report, object, template, type }: Known) =>
  !!template && !!type && !!report && !!jid && !adopted && (!object || !!object.retracted);

/** What follows for an open form from a change of the store or of what is wanted: the first rule that fits. */
export const follow = (form: FormState, wanted: Wanted, known: Known): { form: FormState; todo?: 'close' | 'load' } => {
  const { jid, sitrepType, sitrepName } = wanted;
  const { report, template, type } = known;
  const isReady = !!template && !!type;

  // What has been written there can still be read and copied.
  if (isGone(form, wanted, known)) return { form, todo: form.mode === 'edit' ? undefined : 'close' };
  if (isReady && !form.loaded && jid && report) return { form: opened({ ...form, wanted }, report, 'view') };
  if (isReady && !form.loaded && !jid) return { form: opened({ ...form, wanted }, { jid: '', name: sitrepName, data: {} }, 'edit') };

  // Somebody who reads what was just saved has it in front of them already.
  const isShown = !!jid && jid === form.created && form.mode === 'view';
  const isOther = (jid !== form.wanted?.jid && !form.adopted && !isShown) || sitrepType !== form.wanted?.sitrepType;
  if (isOther || (!form.loaded && !form.loading)) {
    return { form: { ...form, wanted, loaded: false, loading: true, mode: jid ? 'view' : 'edit', location: {} }, todo: 'load' };
  }

  const current = jid === form.wanted?.jid ? form : { ...form, wanted };
  if (!form.loaded || !report || report === form.pendingSitrep) return { form: current };
  const isNewer = versionOf(report) > versionOf(form.pendingSitrep ?? form.sitrep);
  const next = { ...current, pendingSitrep: report };
  if (!isNewer) return { form: next };
  if (form.mode === 'view') return { form: reading(next, report) };
  return { form: { ...next, asksToOverwrite: form.asksToOverwrite || hidesOthers(known) } };
};
