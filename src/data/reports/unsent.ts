import { i18n } from '../../i18n';
import { LocalDatabase, locked } from '../../net/database';
import { OfflineRequestType, queuedRequests, reviseRequest, type Queued } from '../../net/queue';
import { Files } from '../../platform/files';
import { state } from '../../store/access';
import type { NodeId } from '../files/types';
import type { ReportFile, Sitrep } from './slices';

/** Where a report is published. */
export type SetOpts = { set: string; container: 'share' | 'archive'; node?: NodeId };
export type ReportRequest = {
  sitrep: Sitrep;
  setOpts?: SetOpts;
  /** What a change does not say of its report: should that be gone by then, only this device still knows. */
  former?: Pick<Sitrep, 'name' | 'files'>;
};

/** What a report was called before the server named it → its JID. A form may save it under the old name for long. */
export const published = () => LocalDatabase.getTable('publishedSitreps');

export const withServerJid = async <R extends { jid: string }>(report: R): Promise<R> => {
  const jid = await published().get<string>(report.jid);
  return jid ? { ...report, jid, ...('id' in report && { id: jid }) } : report;
};

/** The last of these rows with which a report is saved. */
export const findSaved = async (jid: string, rows: Queued[]) => {
  const names = await published().getDict<string>();
  const nameOf = (name: string) => names[name] ?? name;
  const saves: string[] = [OfflineRequestType.SITREP, OfflineRequestType.SITREP_UPDATE];
  const isMeant = ({ type, request }: Queued) => saves.includes(type) && nameOf(request.sitrep.jid) === nameOf(jid);
  return rows.findLast(isMeant) as Queued<ReportRequest> | undefined;
};

/** Those that the server did not take, and that are kept until somebody has decided. */
export const refusedRequests = async () => (await queuedRequests()).filter(({ request }) => request.refusal !== undefined);

/** Has a refused report sent again as `change` makes it, or gives it up when nothing is left of it. Gives what was refused. */
export const reviseRefused = async (jid: string, change: (request: ReportRequest) => ReportRequest | undefined) => {
  // After the queue has noted the refusal.
  const row = await locked(async () => findSaved(jid, await refusedRequests()));
  if (row) await reviseRequest(({ id }) => id === row.id, change);
  return row?.request;
};

export const nameOfReport = ({ sitrep: { jid, name }, former }: { sitrep: Partial<Sitrep>; former?: ReportRequest['former'] }) =>
  name ?? former?.name ?? state().sitreps[jid ?? '']?.name ?? i18n.t('common:nouns:sitrep');

/** The reason of a refusal after which the row stays until somebody has chosen between two texts. */
export const CONFLICT = 'conflict';

/** Why the server did not take it, "" when it did not say. */
export const refusalOf = ({ request: { refusal } }: Queued) => (refusal === CONFLICT ? undefined : refusal);

/** What has been written here about a report, as long as the server does not have it. */
export const unsentReport = async (jid: string): Promise<Sitrep | undefined> => {
  const row = await findSaved(jid, await queuedRequests());
  return row && { ...row.request.sitrep, refused: refusalOf(row) };
};

/** Of the files that a report has, those that stay as they are. */
export const untouchedFiles = (files: ReportFile[] | undefined, { files_added = [], files_removed = [] }: Partial<Sitrep>) => {
  const changed = new Set([...files_added, ...files_removed].map(({ uid }) => uid));
  return (files ?? []).filter(({ uid }) => !changed.has(uid));
};

export const forgetCopies = (files: ReportFile[] = []) => Promise.all(files.map(({ copy }) => copy && Files.delete(copy)));
