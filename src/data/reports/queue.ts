import { sameLogin } from '../../core/loginNumber';
import { flashRefusal } from '../../core/flashMessage';
import { uuid } from '../../core/utils';
import { i18n } from '../../i18n';
import { locked } from '../../net/database';
import { ANSWER_TIMEOUT, changeRequest, OfflineRequestType, registerHandler, waitingRequests, type Handler } from '../../net/queue';
import { isRefusal, RequestError } from '../../net/request';
import { CrashReporter } from '../../platform/crash';
import { Files } from '../../platform/files';
import { dispatch, state } from '../../store/access';
import { removePendingFile } from '../files/actions';
import { reportsFolder } from '../files/folders';
import { isInBin } from '../files/isInBin';
import { flashUploadFailure } from '../transfers/failure';
import type { PublishReply } from '../files/requests';
import type { NodeId, ObjectRecord } from '../files/types';
import { askAboutConflicts, changeKnown, conflicts, noteConflict } from './conflicts';
import { placeOf } from './records';
import type { ReportFile, Sitrep } from './slices';
import {
  CONFLICT,
  findSaved,
  forgetCopies,
  nameOfReport,
  published,
  refusedRequests,
  unsentReport,
  withServerJid,
  type ReportRequest,
  type SetOpts,
} from './unsent';

type Submission = { jid: string; substate: string; version?: number; dept?: string };

/** How reports reach the server. */
export type ReportRequests = {
  /** Fails after a minute without progress, however long the whole takes. */
  uploadFile: (
    file: ReportFile & { uri: string },
  ) => Promise<{ status?: number; success: boolean; data?: { url?: string }; reason?: string }>;
  publishSitrep: (setOpts: SetOpts | undefined, report: Sitrep, timeout: number) => Promise<PublishReply>;
  updateSitrep: (report: Sitrep, timeout: number) => Promise<unknown>;
  changeSitrepSubstate: (change: Submission, timeout: number) => Promise<unknown>;
  /** Looks for a report that the server has published, among those that could be meant. */
  findSitrep: (report: Sitrep, setOpts: SetOpts, isPossible: (jid: string) => boolean) => Promise<ObjectRecord | undefined>;
  /** The folder for which a report was meant, or the root in place of one that is gone. */
  findFolder: (place: SetOpts) => Promise<NodeId | undefined>;
  /** Brings the server's copy into the store. */
  reload: (jid: string) => Promise<unknown>;
};

const { SITREP, SITREP_UPDATE, SITREP_SUBSTATE } = OfflineRequestType;

/** The system may clean up a picture before there is a connection. */
const keepFile = async (file: ReportFile): Promise<ReportFile> => {
  if (!file.unpublished || !file.uri || file.copy) return file;
  const copy = `${reportsFolder()}/${uuid()}`;
  try {
    await Files.copy(file.uri, copy);
    return { ...file, copy };
  } catch {
    return file;
  }
};

/** The later text, with the files of both. */
const joined = (before: Sitrep, later: Sitrep): Sitrep => ({
  ...before,
  ...later,
  files_added: [...(before.files_added ?? []), ...(later.files_added ?? [])],
  files_removed: [...(before.files_removed ?? []), ...(later.files_removed ?? [])],
});

/** A report that is saved again before it has been sent is still one report, also when the server did not take it as it was. */
const admit = async (request: ReportRequest) => {
  const sitrep = { ...request.sitrep, files_added: await Promise.all((request.sitrep.files_added ?? []).map(keepFile)) };
  const found = await findSaved(sitrep.jid, [...(await refusedRequests()), ...(await waitingRequests())]);
  if (!found) {
    const { name, files } = state().sitreps[sitrep.jid] ?? {};
    return { ...request, sitrep, ...(!request.setOpts && { former: { name, files } }) };
  }
  const { refusal, ...waiting } = found.request;
  await changeRequest(found, { ...waiting, sitrep: joined(waiting.sitrep, sitrep) });
  if (refusal !== undefined) await conflicts().delete((await withServerJid(sitrep)).jid);
  return undefined;
};

/** Leaves a report to its next save, if that waits already. One that the server does not know has to be published then. */
const leaveToNext = ({ sitrep, setOpts }: ReportRequest) =>
  locked(async () => {
    const next = await findSaved(sitrep.jid, await waitingRequests());
    const type = setOpts ? SITREP : SITREP_UPDATE;
    if (next) await changeRequest({ id: next.id, type }, { ...next.request, setOpts, sitrep: joined(sitrep, next.request.sitrep) });
    return !!next;
  });

/** Sends reports through the given requests. */
export const registerReports = (requests: ReportRequests) => {
  /** A file that is gone, or that the server refuses, must not hold up the report. */
  const upload = async (ask: ReportRequests, { copy, unpublished, ...file }: ReportFile): Promise<ReportFile> => {
    if (!unpublished) return file;
    const reply = copy && (await Files.exists(copy)) ? await ask.uploadFile({ ...file, uri: copy }) : undefined;
    const uri = (reply?.success && reply.data?.url) || null;
    const isRefused = !reply || reply.status === 200 || isRefusal(new RequestError('The file was refused', reply));
    // A server that is busy, or had waited too long for a weak line, may take it the next time.
    if (!uri && !isRefused) throw new RequestError('The file did not arrive');
    if (!uri) flashUploadFailure(file.name, reply?.reason);
    return { ...file, uri };
  };
  const withFiles = async (ask: ReportRequests, report: Sitrep) => ({
    ...report,
    files_added: await Promise.all((report.files_added ?? []).map((file) => upload(ask, file))),
  });

  const about = async ({ sitrep }: { sitrep: { jid: string } }) => (await withServerJid(sitrep)).jid;
  const tell = (request: Pick<ReportRequest, 'former'> & { sitrep: Partial<Sitrep> }, reason: string) =>
    flashRefusal(i18n.t('common:err:updateFail', { name: nameOfReport(request) }), reason);

  const saves: Pick<Handler<ReportRequest>, 'about' | 'admit' | 'refused' | 'done'> = {
    about,
    admit,
    refused: (request, reason) => {
      const { sitrep } = request;
      if (reason === CONFLICT) {
        dispatch(askAboutConflicts()).catch(CrashReporter.report);
        return true;
      }
      tell(request, reason);
      const mark = async () => dispatch(changeKnown({ jid: await about({ sitrep }), refused: reason }));
      mark().catch(CrashReporter.report);
      // Its writer can mend it, send it again or give it up.
      return true;
    },
    done: ({ sitrep }) => {
      const current = sameLogin();
      const finish = async () => {
        const left = new Set((await unsentReport(sitrep.jid))?.files_added?.map(({ copy }) => copy));
        await forgetCopies(sitrep.files_added?.filter(({ copy }) => !left.has(copy)));
        const jid = await about({ sitrep });
        await requests.reload(jid);
        // Somebody has deleted it since it was written here.
        if (current() && isInBin(state(), jid)) flashRefusal(nameOfReport({ sitrep }), i18n.t('mobile:itemWasDeleted'));
      };
      finish().catch(CrashReporter.report);
    },
  };

  /** A publication without an answer may have arrived: then it is found among those that no other report of mine has become. */
  const findArrived = async (ask: ReportRequests, sitrep: Sitrep, setOpts?: SetOpts) => {
    const others = new Set(Object.values(await published().getDict<string>()));
    return setOpts && ask.findSitrep(sitrep, setOpts, (jid) => !others.has(jid));
  };

  const publications: Handler<ReportRequest, ReportRequests> = {
    ...saves,
    requests,
    process: async ({ sitrep, setOpts, wasTried }, ask, isOurs) => {
      const current = sameLogin();
      // It may have been changed since the try that arrived.
      const update = { type: SITREP_UPDATE, sitrep };
      if (await published().get(sitrep.jid)) return update;
      const arrived = wasTried && (await findArrived(ask, sitrep, setOpts));
      const publish = async () => ask.publishSitrep(setOpts, await withFiles(ask, sitrep), ANSWER_TIMEOUT);
      let object: ObjectRecord | undefined = arrived;
      try {
        object ??= (await publish()).result2?.[0]?.json;
      } catch (error) {
        if (!isRefusal(error)) throw error;
        if (await leaveToNext({ sitrep, setOpts })) return undefined;
        // With a deleted folder it would be out of sight, and its writer could neither send it again nor give it up.
        const node = setOpts && (await ask.findFolder(setOpts));
        if (!node || node === setOpts.node) throw error;
        const place = placeOf(sitrep.jid, setOpts.set, node);
        const known = state().sitreps[sitrep.jid];
        if (known && current()) dispatch({ type: 'SET_SITREP', sitrep: { ...known, ...place } });
        return { type: SITREP, sitrep: { ...sitrep, ...place }, setOpts: { ...setOpts, node } };
      }
      if (!isOurs() || !object) return undefined;
      await published().set(sitrep.jid, object.jid);
      if (current()) dispatch(removePendingFile(sitrep.jid, object));
      return arrived ? update : undefined;
    },
  };

  const updates: Handler<ReportRequest, ReportRequests> = {
    ...saves,
    requests,
    process: async ({ sitrep }, ask, isOurs) => {
      const report = await withServerJid(sitrep);
      try {
        await ask.updateSitrep(await withFiles(ask, report), ANSWER_TIMEOUT);
      } catch (error) {
        if (!isRefusal(error) || error.status !== 409) throw error;
        if (!isOurs() || (await leaveToNext({ sitrep }))) return;
        // Somebody else was faster. Whose text counts is not for a machine to say.
        const { value } = (error.body ?? {}) as { value?: Sitrep };
        await noteConflict({ ...value, jid: report.jid });
        throw new RequestError('Somebody else has changed the report', { status: 409, reason: CONFLICT });
      }
      if (isOurs()) await conflicts().delete(report.jid);
    },
  };

  const submissions: Handler<{ sitrep: Submission }, ReportRequests> = {
    about,
    requests,
    process: async ({ sitrep }, ask) => void (await ask.changeSitrepSubstate(await withServerJid(sitrep), ANSWER_TIMEOUT)),
    refused: ({ sitrep }, reason) => {
      const allowAgain = async () => dispatch(changeKnown({ jid: await about({ sitrep }), pendingSubmit: false }));
      allowAgain().catch(CrashReporter.report);
      tell({ sitrep: { jid: sitrep.jid } }, reason);
    },
  };

  registerHandler(SITREP, publications);
  registerHandler(SITREP_UPDATE, updates);
  registerHandler(SITREP_SUBSTATE, submissions);
};
