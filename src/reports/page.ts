import { scriptElement } from '../core/pageScript';
import type { FormTexts, FormValues } from '../data/reports/formContract';
import type { Sitrep, SitrepType } from '../data/reports/slices';
import { BASE_SCRIPT, BASE_STYLE, BASE_TEXTS, PAGE_SCRIPT } from '../data/reports/template';
import { i18n } from '../i18n';
import { pageAsset } from '../platform/pageAsset';

let scripts = { api: '', base: '' };

/** Forms are there only once the app's share of them is: then they open without a connection too. */
export const fetchFormScripts = async () => {
  const [api, base] = await Promise.all([pageAsset('formApi.js'), pageAsset('form.js')]);
  scripts = { api, base };
};

export type FormMode = FormValues['mode'];

const valuesOf = (report: Sitrep, { jid, statuses }: SitrepType, mode: FormMode, isDraft: boolean): FormValues => {
  const { version, latitude, longitude } = report;
  const data = report.data ?? {};
  return {
    statuses: JSON.stringify(statuses ?? {}),
    meta: JSON.stringify({ sitreptype: jid, sitrep_status: 'Unknown', version }),
    metaLocation: JSON.stringify(latitude && longitude ? [latitude, longitude] : null),
    status: data.status ?? '',
    mode,
    data: JSON.stringify(data),
    isDraft,
  };
};

/** How a form is exported is no business of whoever fills it in. */
const EXPORT_OPTIONS = /<qmOptions type="export">.*<\/qmOptions>/s;

/** Puts into a form's page what it has to know. Nothing in there is run or read in the app itself. */
export const completePage = (template: string, report: Sitrep, type: SitrepType, mode: FormMode, isDraft = false) => {
  const { t } = i18n;
  const texts: FormTexts = {
    remove: t('common:actions:remove'),
    noPlace: t('common:msg:locationIsNotAvailable'),
    discard: t('common:msg:confirmChanges'),
    yes: t('common:actions:yes'),
    no: t('common:actions:no'),
  };
  const parts = {
    [PAGE_SCRIPT]: scriptElement(`const formValues = ${JSON.stringify(valuesOf(report, type, mode, isDraft))};\n${scripts.api}`),
    [BASE_STYLE]: '',
    [BASE_TEXTS]: scriptElement(`const qmTexts = ${JSON.stringify(texts)};`),
    [BASE_SCRIPT]: scriptElement(scripts.base),
  };
  // By functions: in a plain replacement "$&" means something.
  return Object.entries(parts).reduce((page, [place, part]) => page.replace(place, () => part), template.replace(EXPORT_OPTIONS, ''));
};

/** Calls a function of the page, or a member of one of its objects, by its name. */
export const pageCall = (name: string, text: string) => `{
  const path = ${JSON.stringify(name)}.split('.');
  const member = path.pop();
  path.reduce((owner, key) => owner[key], window)[member](${JSON.stringify(text)});
}`;
