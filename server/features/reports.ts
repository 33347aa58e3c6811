/*
 * Reads, updates and submits situation reports held as objects, and makes the fields of new ones.
 * Updating and submitting both end in change, which raises the version, notes the device that made
 * it and tells the sessions of all viewers. An update first compares those notes with the version
 * the client started from, so that edits from another device are not overwritten.
 */
import { publish, sessionsOf, item } from '../push';
import { isTexts, json, refuse, text, type Call, type Feature } from '../routing';
import { objectFor, viewersOf } from '../tree';
import { now, type ObjectFields, type ObjectRecord, type World } from '../world';

interface ReportFile {
  uid: string;
  [field: string]: unknown;
}
interface Report {
  jid: string;
  version: number;
  data?: Record<string, unknown>;
  files_added?: ReportFile[];
  files_removed?: ReportFile[];
  [field: string]: unknown;
}
interface ReportType {
  jid: string;
  statuses?: Record<string, { color: string }>;
}

/** Report → the device that has made each of its versions. */
const authors = new WeakMap<ObjectRecord, string[]>();

const typesOf = (world: World) =>
  Object.values(world.departmentData).flatMap((data) => (data as { sitreptypes?: ReportType[] }).sitreptypes ?? []);

const asked = ({ fields }: Call) => json<string[]>(text(fields, 'q'), isTexts);

/**
 * Files are told apart by uid alone, so a file sent again replaces the earlier one.
 */
const isOther = (one: ReportFile) => (other: ReportFile) => other.uid !== one.uid;

/** What a client may say about a report. */
const reportFields = (
  { data, latitude, longitude, sitrep_status, files_added = [], files_removed = [] }: Report,
  before?: ObjectRecord,
) => {
  // Additions come before removals. With a and b stored, adding a new a gives b, a; removing b
  // then leaves a. A uid in both lists ends up removed.
  const added = files_added.reduce((files, file) => [...files.filter(isOther(file)), file], (before?.files as ReportFile[]) ?? []);
  const files = files_removed.reduce((left, file) => left.filter(isOther(file)), added);
  // Without a place the fields are missing rather than undefined, so Object.assign in change keeps
  // the place that the report had.
  const place = latitude && longitude ? { latitude, longitude, mappable: true } : {};
  return { data, sitrep_status: sitrep_status ?? '', files, ...place };
};

/** The first version. */
export const newReport = (report: Report): Partial<ObjectFields> => ({ sitreptype: report.sitreptype, ...reportFields(report) });

const change = ({ world, user, session }: Call, report: ObjectRecord, fields: Partial<ObjectRecord>) => {
  const version = Number(report.version) + 1;
  Object.assign(report, fields, { version, modified: now(), modified_by: user });
  const versions = authors.get(report) ?? [];
  // The version is the index in the list. The first version is not noted, so its slot stays a
  // hole, which some skips.
  versions[version] = `${user}/${session.resource}`;
  authors.set(report, versions);
  // The message names the report but carries none of its data or files.
  const news = item(undefined, JSON.stringify({ jid: report.jid, name: report.name, creator: report.creator, type: report.type }));
  publish(sessionsOf(world, viewersOf(world, report)), 'sitrep:publish', news);
};

export const reports: Feature = {
  routes: {
    'GET /api/objects/sitrep': (call) => ({
      result: Object.fromEntries(asked(call).map((jid) => [jid, objectFor(call.world, call.user, jid, 'view_object')])),
    }),
    'POST /api/objects/sitreptype': (call) => ({
      result: Object.fromEntries(typesOf(call.world).flatMap((type) => (asked(call).includes(type.jid) ? [[type.jid, type]] : []))),
    }),

    'POST /api/objects/sitrep/update': (call) => {
      const { world, user, session, fields } = call;
      const sent = json<Report>(text(fields, 'data'));
      const report = objectFor(world, user, sent.jid, 'change_object');
      // An editing that lasts sends the version with which it began each time: its own saves do not count.
      const since = authors.get(report)?.slice(Number(sent.version ?? 0) + 1) ?? [];
      // If the client began with version 3 and the report is at 5, the authors of 4 and 5 are
      // compared. One other device is enough for a refusal, which hands back the current report.
      if (since.some((author) => author !== `${user}/${session.resource}`)) refuse('Somebody else has changed it', { value: report }, 409);
      change(call, report, reportFields(sent, report));
      return { version: report.version };
    },
    'POST /api/objects/submit': (call) => {
      const { jid, substate } = json<{ jid: string; substate: string }>(text(call.fields, 'data'));
      const report = objectFor(call.world, call.user, jid, 'change_object');
      // Submitting sets the first status that the report's type lists, or '' if the type is
      // unknown or has none.
      const [status = ''] = Object.keys(typesOf(call.world).find((type) => type.jid === report.sitreptype)?.statuses ?? {});
      change(call, report, { substate, sitrep_status: status });
    },
  },
};
