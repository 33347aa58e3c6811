import groupBy from 'lodash/groupBy';
import { scriptElement } from '../../core/pageScript';
import { LocalDatabase } from '../../net/database';
import { ApiEndpoints } from '../../net/endpoints';
import { ANSWER_TIMEOUT, ofThisAccount } from '../../net/queue';
import { fetchWithTimeout, get, RequestError } from '../../net/request';
import { buildEndpoint } from '../../net/servers';
import { CrashReporter } from '../../platform/crash';
import type { SitrepType } from './slices';

/** A form's file changes its address when its text changes, so it is fetched once. */
const getFile = async (uri: string) => {
  const files = LocalDatabase.getTable('file');
  const kept = await files.get(uri);
  if (kept) return kept.file;
  const isOurs = ofThisAccount();
  const address = buildEndpoint(ApiEndpoints.OBJECT_PREFIX + uri);
  const { status, body } = await fetchWithTimeout(address, get({ headers: { Accept: '*/*' } }), ANSWER_TIMEOUT);
  // The page of an error would stay for good.
  if (status !== 200) throw new RequestError(address, { status });
  if (isOurs()) files.set(uri, body).catch(CrashReporter.report);
  return body;
};

/** The app's own share of each form, and the place of what the page is told. The app puts them in when it shows the page. */
export const BASE_STYLE = '<link rel="stylesheet" href="sitrep_base.android.css">';
export const PAGE_SCRIPT = '<script><%= js %></script>';
export const BASE_TEXTS = '<script src="en.js"></script>';
export const BASE_SCRIPT = '<script src="sitrep_base.android.js"></script>';

/** The page with the form of a kind of report: the server's files in one text. */
export const fetchSitrepTemplate = async ({ uri, aux_files = [] }: SitrepType) => {
  const { 'text/css': styles = [], 'application/javascript': scripts = [] } = groupBy(aux_files, 'mime_type');
  const join = async (files: typeof aux_files) => (await Promise.all(files.map((file) => getFile(file.uri)))).join('\n');
  const [style, script, body] = await Promise.all([join(styles), join(scripts), uri ? getFile(uri) : '']);
  return `<!doctype html>
<html>
  <head>
    <meta name="viewport" content="width=device-width, initial-scale=1, maximum-scale=1.0, user-scalable=no">
    ${BASE_STYLE}
    <style>${style}</style>
    ${PAGE_SCRIPT}
    ${BASE_TEXTS}
    ${BASE_SCRIPT}
    ${scriptElement(script)}
    <base target="_blank">
  </head>
  <body>${body}</body>
</html>`;
};
