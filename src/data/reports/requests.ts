/*
 * Gives the report queue its requests to the server, and fetches single reports and their kinds. A
 * new report travels as an XML item that holds the whole report as JSON, while updates and changes
 * of substate send JSON alone in a data field. The search for a folder or for a published report
 * is left to helpers, for which the queue's place is translated into their terms. The queue also
 * needs a reload, which whoever registers these requests has to add.
 */
import { XMLSerializer } from '../../core/xml';
import { ApiEndpoints } from '../../net/endpoints';
import { fetchAccepted, fetchWrapper, get, post, RequestError } from '../../net/request';
import { buildEndpoint } from '../../net/servers';
import { element } from '../drawings/element';
import { XmlNamespace } from '../drawings/namespace';
import { QM_SITREP } from '../files/objectTypes';
import { findInFolder, livingFolder } from '../files/published';
import { requestItems } from '../sets/itemQuery';
import { uploadFile } from '../transfers/uploadFile';
import type { ReportRequests } from './queue';
import type { Sitrep, SitrepType } from './slices';

/** The server wants everything but plain letters as the number of its character. What XML cannot even name so, JSON can. */
const references = (text: string) =>
  text
    .replace(/[\ufffe\uffff]/g, (character) => `\\u${character.charCodeAt(0).toString(16)}`)
    .replace(/[&<>"'`]|[^\x20-\x7e]/gu, (character) => `&#x${character.codePointAt(0)!.toString(16).toUpperCase()};`);

/** The item with which a report is published. */
const reportItem = (report: Sitrep) => {
  const { name, latitude, longitude } = report;
  const place = latitude && longitude ? [element('longitude', {}, longitude), element('latitude', {}, latitude)] : [];
  const mappable = element('mappable', {}, place.length > 0 ? 'True' : 'False');
  // Stays empty until the item has been serialized, and is then found by its tag and filled.
  const content = element('sr', { xmlns: XmlNamespace.Sitrep });
  const object = element(
    'object',
    { xmlns: XmlNamespace.Base },
    element('type', {}, QM_SITREP),
    element('name', {}, name),
    ...place,
    mappable,
    content,
  );
  const item = new XMLSerializer().serializeToString(element('item', {}, object));
  // The JSON goes in after serializing, because the serializer would escape the & of each
  // reference once more. An é, for instance, has to arrive as &#xE9; and a quotation mark as
  // &#x22;. The replacement is a function, so that a $ in the report is not read as a pattern.
  return item.replace(/<sr ([^>]*)\/>/, (_, attributes) => `<sr ${attributes}>${references(JSON.stringify(report))}</sr>`);
};

const send = <T>(path: string, fields: Parameters<typeof post>[0], timeout?: number) =>
  fetchAccepted<T>(buildEndpoint(path), post(fields), timeout);

/** How the queue sends reports. */
export const reportRequests: Omit<ReportRequests, 'reload'> = {
  uploadFile: ({ uri, name = 'image.jpg', type = 'image/jpeg' }) => uploadFile({ uri, name, type }),
  // The place is sent as fields beside the item; without setOpts the spread adds none.
  publishSitrep: (setOpts, report, timeout) => send(ApiEndpoints.OBJECT_PUBLISH, { ...setOpts, item: reportItem(report) }, timeout),
  updateSitrep: (report, timeout) => send(ApiEndpoints.SITREP_UPDATE, { data: JSON.stringify(report) }, timeout),
  changeSitrepSubstate: (change, timeout) => send(ApiEndpoints.SITREP_CHANGE_SUBSTATE, { data: JSON.stringify(change) }, timeout),
  findFolder: ({ set, container, node }) => livingFolder(requestItems, { setJid: set, containerType: container, parentNode: node }),
  // A report called 'Smoke' is also found as 'Smoke 2'. Without a name every name fits, and the
  // creator, the kind and isPossible decide alone.
  findSitrep: ({ name = '', creator, sitreptype }, { set, container, node }, isPossible) =>
    findInFolder(
      requestItems,
      { setJid: set, containerType: container, parentNode: node },
      // The server may add to the name.
      (one) => one.creator === creator && one.sitreptype === sitreptype && one.name.startsWith(name) && isPossible(one.jid),
    ),
};

/** The server takes these queries only as they stand. */
const named = (jid: string) => `q=${JSON.stringify([jid])}`;

export const fetchSitrep = async (jid: string): Promise<Sitrep> => {
  const { body } = await fetchWrapper<{ result?: Record<string, Sitrep> }>(
    `${buildEndpoint(ApiEndpoints.SITREP_GET)}?${named(jid)}`,
    get(),
  );
  const report = body.result?.[jid];
  // An answer can succeed and still lack the report, so this case is turned into an error here.
  if (!report) throw new RequestError(`The server did not give the report ${jid}`);
  // Earlier versions have sent the files with the marks of their writer's device.
  return { ...report, files: (report.files ?? []).map(({ unpublished, copy, ...file }) => file) };
};

export const fetchSitRepType = async (jid: string): Promise<Record<string, SitrepType>> => {
  const { body } = await fetchWrapper<{ result?: Record<string, SitrepType> }>(
    buildEndpoint(ApiEndpoints.SITREP_TYPE_GET),
    post(undefined, { body: named(jid) }),
  );
  // Unlike a missing report, a missing kind is no error: the caller gets an empty record and has
  // nothing to store.
  return body.result ?? {};
};
