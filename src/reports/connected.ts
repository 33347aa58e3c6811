import type { Step } from '../data/connection';
import { getSitrepTemplate } from '../data/reports/actions';
import { resumeConflicts } from '../data/reports/conflicts';
import { CrashReporter } from '../platform/crash';
import { whenIdle } from '../platform/idle';
import { dispatch, type Thunk } from '../store/access';

/** Somebody may begin a report in a tunnel, so the forms come while there is nothing else to do. */
const fetchForms = (): Thunk<Promise<void>> => async (dispatch, getState) => {
  for (const { jid, enabled } of Object.values(getState().sitrepTypes)) {
    if (!enabled || getState().sitrepTemplates[jid]) continue;
    await whenIdle();
    await dispatch(getSitrepTemplate(jid));
  }
};

export const connected: Step = ({ isFirst }) => {
  if (isFirst) dispatch(resumeConflicts()).catch(CrashReporter.report);
  dispatch(fetchForms()).catch(CrashReporter.report);
};
