import { registerSessionWork } from '../data/connection';
import { getSitrepTemplate } from '../data/reports/actions';
import { resumeConflicts } from '../data/reports/conflicts';
import { CrashReporter } from '../platform/crash';
import { whenIdle } from '../platform/idle';
import type { Thunk } from '../store/access';
import { dispatch } from '../store/access';
import { registerModal } from '../ui/modalRegistry';
import { fetchFormScripts } from './page';

registerModal('SitrepModal', async () => {
  await fetchFormScripts();
  return (await import('./SitrepModal')).SitrepModal;
});
registerModal('GMS', async () => (await import('./GMS')).GMS);
registerModal('RapidSOSModal', async () => (await import('./RapidSOSModal')).RapidSOSModal);

/** Somebody may begin a report in a tunnel, so the forms come while there is nothing else to do. */
const fetchForms = (): Thunk<Promise<void>> => async (dispatch, getState) => {
  for (const { jid, enabled } of Object.values(getState().sitrepTypes)) {
    if (!enabled || getState().sitrepTemplates[jid]) continue;
    await whenIdle();
    await dispatch(getSitrepTemplate(jid));
  }
};

registerSessionWork({
  connected: ({ isFirst }) => {
    if (isFirst) dispatch(resumeConflicts()).catch(CrashReporter.report);
    dispatch(fetchForms()).catch(CrashReporter.report);
  },
});
