import { sameLogin } from '../../core/loginNumber';
import { dispatch } from '../../store/access';
import { uuid } from '../../core/utils';
import { Files } from '../../platform/files';
import { documents } from '../files/folders';
import { LocalDatabase } from '../../net/database';
import { flashRefusal } from '../../core/flashMessage';
import { i18n } from '../../i18n';
import { CrashReporter } from '../../platform/crash';
import {
  ANSWER_TIMEOUT,
  changeRequest,
  OfflineRequestType,
  registerHandler,
  waitingRequests,
  type Handler,
  type Queued,
} from '../../net/queue';
import { accepted } from '../../net/request';

/** A file of a report. One that is `unpublished` lies on the device; its `copy` outlives the original. */
type ReportFile = { uri?: string | null; name?: string; type?: string; unpublished?: boolean; copy?: string; [field: string]: unknown };
type Report = { jid: string; files_added?: ReportFile[]; files_removed?: ReportFile[]; [field: string]: unknown };
type ReportRequest = { sitrep: Report; setOpts?: Record<string, unknown> };

/** How reports reach the server. They give its answer as it comes; a failure means that there was none. */
export type ReportRequests = {
  /** Fails after a minute without progress, however long the whole takes. */
  uploadFile: (file: ReportFile & { uri: string }) => Promise<{ success: boolean; data?: { url?: string } }>;
  publishSitrep: (setOpts: ReportRequest['setOpts'], report: Report, timeout: number) => Promise<Answer>;
  updateSitrep: (report: Report, timeout: number) => Promise<Answer>;
  changeSitrepSubstate: (change: Report, timeout: number) => Promise<Answer>;
};
type Answer = { status: number; body: string };

const { SITREP, SITREP_UPDATE, SITREP_SUBSTATE } = OfflineRequestType;

/** What a report was called before the server named it → its JID. A form may save it under the old name for long. */
const published = () => LocalDatabase.getTable('publishedSitreps');
const withServerJid = async (report: Report): Promise<Report> => {
  const jid = await published().get<string>(report.jid);
  return jid ? { ...report, jid, ...('id' in report && { id: jid }) } : report;
};

/** The system may clean up a picture before there is a connection. */
const keepFile = async (file: ReportFile): Promise<ReportFile> => {
  if (!file.unpublished || !file.uri) return file;
  const copy = `${documents()}/reports/${uuid()}`;
  try {
    await Files.copy(file.uri, copy);
    return { ...file, copy };
  } catch {
    return file;
  }
};

const joined = (before: ReportFile[] = [], now: ReportFile[] = []) => [...before, ...now];

/** A report that is saved again before it has been sent is still one report. */
const admit = async (request: ReportRequest) => {
  const report = { ...request.sitrep, files_added: await Promise.all((request.sitrep.files_added ?? []).map(keepFile)) };
  const names = await published().getDict<string>();
  const nameOf = ({ jid }: Report) => names[jid] ?? jid;
  const saved = (await waitingRequests()).filter(({ type }) => type === SITREP || type === SITREP_UPDATE) as Queued<ReportRequest>[];
  const found = saved.findLast(({ request: { sitrep } }) => nameOf(sitrep) === nameOf(report));
  if (!found) return { ...request, sitrep: report };

  const { request: waiting } = found;
  const files = {
    files_added: joined(waiting.sitrep.files_added, report.files_added),
    files_removed: joined(waiting.sitrep.files_removed, report.files_removed),
  };
  await changeRequest(found, { ...waiting, sitrep: { ...waiting.sitrep, ...report, ...files } });
  return undefined;
};

const readCopy = (body: string): Report | undefined => {
  try {
    return JSON.parse(body).value;
  } catch {
    return undefined;
  }
};

/** Sends reports through the given requests. */
export const registerReports = ({ uploadFile, publishSitrep, updateSitrep, changeSitrepSubstate }: ReportRequests) => {
  /** A file that is gone, or that the server refuses, must not hold up the report. */
  const upload = async ({ copy, ...file }: ReportFile): Promise<ReportFile> => {
    if (!file.unpublished) return file;
    const reply = copy && (await Files.exists(copy)) ? await uploadFile({ ...file, uri: copy }) : undefined;
    return { ...file, uri: (reply?.success && reply.data?.url) || null };
  };
  const withFiles = async (report: Report) => ({ ...report, files_added: await Promise.all((report.files_added ?? []).map(upload)) });
  const forgetCopies = ({ files_added: files = [] }: Report) => Promise.all(files.map(({ copy }) => copy && Files.delete(copy)));

  const handler: Pick<Handler<ReportRequest>, 'about' | 'refused'> = {
    about: async ({ sitrep }) => (await withServerJid(sitrep)).jid,
    refused: ({ sitrep }, reason) => {
      flashRefusal(i18n.t('common:err:updateFail', { name: sitrep.name ?? i18n.t('common:nouns:sitrep') }), reason);
      forgetCopies(sitrep).catch(CrashReporter.report);
    },
  };

  const publications: Handler<ReportRequest> = {
    ...handler,
    admit,
    process: async ({ sitrep, setOpts }, isOurs) => {
      const { result2 } = accepted(await publishSitrep(setOpts, await withFiles(sitrep), ANSWER_TIMEOUT));
      if (!isOurs()) return;
      const jid = result2?.[0]?.json?.jid;
      if (jid) await published().set(sitrep.jid, jid);
      await forgetCopies(sitrep);
    },
  };

  const updates: Handler<ReportRequest> = {
    ...handler,
    admit,
    process: async ({ sitrep }, isOurs) => {
      const current = sameLogin();
      const answer = await updateSitrep(await withFiles(await withServerJid(sitrep)), ANSWER_TIMEOUT);
      // Somebody else was faster: theirs counts.
      const theirs = answer.status === 409 ? readCopy(answer.body) : undefined;
      if (!theirs) accepted(answer);
      else if (current()) dispatch({ type: 'SET_SITREP', sitrep: theirs });
      if (isOurs()) await forgetCopies(sitrep);
    },
  };

  const submissions: Handler<ReportRequest> = {
    ...handler,
    process: async ({ sitrep }) => void accepted(await changeSitrepSubstate(await withServerJid(sitrep), ANSWER_TIMEOUT)),
  };

  registerHandler(SITREP, publications);
  registerHandler(SITREP_UPDATE, updates);
  registerHandler(SITREP_SUBSTATE, submissions);
};
