/*
 * Registers the report screens and the session's report work, so that their code is loaded only
 * when it is asked for.
 */
import { registerSessionWork } from '../data/connection';
import { CrashReporter } from '../platform/crash';
import { neededBySession } from '../session/load';
import { registerModal } from '../ui/modalRegistry';

registerModal('SitrepModal', async () => {
  const [{ fetchFormScripts }, { SitrepModal }] = await Promise.all([import('./page'), import('./SitrepModal')]);
  // completePage puts in the scripts it finds at that moment, so they have to be there before the
  // form is.
  await fetchFormScripts();
  return SitrepModal;
});
registerModal('GMS', async () => (await import('./GMS')).GMS);
registerModal('RapidSOSModal', async () => (await import('./RapidSOSModal')).RapidSOSModal);

/** Comes with the session, which it needs; the first page does without. */
let work: typeof import('./connected') | undefined;
neededBySession(async () => {
  // A failed import is reported and leaves work undefined, so the next call tries again.
  work ??= await import('./connected').catch((error) => void CrashReporter.report(error));
  return !!work;
});
registerSessionWork({ connected: (connection) => work?.connected(connection) });
