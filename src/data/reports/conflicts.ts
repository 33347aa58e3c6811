import { i18n } from '../../i18n';
import { LocalDatabase, locked } from '../../net/database';
import { CrashReporter } from '../../platform/crash';
import type { Dispatch, Thunk } from '../../store/access';
import { showModal } from '../view/slices';
import { getSitrep, withoutPlaces } from './actions';
import type { Sitrep } from './slices';
import { forgetCopies, reviseRefused } from './unsent';

/** Report → the copy of somebody else, who was faster. */
export const conflicts = () => LocalDatabase.getTable('reportConflicts');

/** Being edited: the page still holds the text, and its next save brings the question. */
const edited = new Set<string>();
/** Asked already. What has been left without an answer is asked again when there is a reason. */
const asked = new Set<string>();
let isPutOff = false;

/** Keeps the copy of somebody who was faster. Also one after another is worth a question. */
export const noteConflict = (theirs: Sitrep) =>
  locked(async () => {
    asked.delete(theirs.jid);
    await conflicts().set(theirs.jid, theirs);
  });
/** Forgets that copy, unless a newer one has taken its place. */
const forgetConflict = ({ jid, version }: Sitrep) =>
  locked(async () => {
    if ((await conflicts().get<Sitrep>(jid))?.version === version) await conflicts().delete(jid);
  });

/** Changes a report that is there. Of any other it would make one that has nothing else. */
export const changeKnown =
  (fields: Sitrep): Thunk =>
  (dispatch, getState) => {
    if (getState().objects.get(fields.jid)) dispatch({ type: 'SET_SITREP', sitrep: withoutPlaces(fields, getState()) });
  };

/** Takes the refused text back, or sends it again as the successor of theirs. */
const settle = async (dispatch: Dispatch, theirs: Sitrep, isMine: boolean) => {
  const { jid, version } = theirs;
  const mine = await reviseRefused(jid, (request) => (isMine ? { ...request, sitrep: { ...request.sitrep, version } } : undefined));
  await forgetConflict(theirs);
  if (isMine) return dispatch(changeKnown({ jid, version }));
  dispatch(changeKnown(theirs));
  await forgetCopies(mine?.sitrep.files_added);
  // They may have written more before the answer.
  await dispatch(getSitrep(jid));
};

/** Asks, one after another, whose text counts where two people have changed the same report. */
export const askAboutConflicts = (): Thunk<Promise<void>> => async (dispatch, getState) => {
  // After what is being written just now: a later save of the report is asked about in its turn.
  const all = await locked(() => conflicts().getDict<Sitrep>());
  const theirs = Object.values(all).find(({ jid }) => !edited.has(jid) && !asked.has(jid));
  isPutOff = !!theirs && !!getState().modalMetadata;
  if (!theirs || isPutOff) return;
  asked.add(theirs.jid);
  const answer = (isMine: boolean) => {
    settle(dispatch, theirs, isMine).catch(CrashReporter.report);
    return true;
  };
  dispatch(
    showModal({
      type: 'confirm',
      label: `${theirs.name ?? getState().sitreps[theirs.jid]?.name ?? ''}\n\n${i18n.t('mobile:overwriteSitrepCopy')}`,
      onSubmit: () => answer(false),
      handleRequestClose: () => answer(true),
    }),
  );
};

/** Another question was open; now it has its answer. */
export const askWhatWaited = (): Thunk => (dispatch, getState) => {
  if (isPutOff && !getState().modalMetadata) dispatch(askAboutConflicts()).catch(CrashReporter.report);
};

/** The form of a report tells when its editing begins and ends. */
export const setEdited =
  (jid: string, isEdited: boolean): Thunk<Promise<void>> =>
  async (dispatch) => {
    if (isEdited) edited.add(jid);
    else edited.delete(jid);
    asked.delete(jid);
    await dispatch(askAboutConflicts());
  };

/** At a log-in nothing is being edited, and whatever has been left open comes up again. */
export const resumeConflicts = (): Thunk<Promise<void>> => async (dispatch) => {
  edited.clear();
  asked.clear();
  await dispatch(askAboutConflicts());
};
