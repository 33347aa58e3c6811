import { CrashReporter } from '../../platform/crash';
import { dispatch } from '../../store/access';
import type { Pushes } from '../pushes';
import { getSitrep } from './actions';

/** A report that has come or changed is loaded anew. */
export const receiveSitreps = (sitreps: Pushes['sitrep'][]) => {
  for (const jid of new Set(sitreps.map((sitrep) => sitrep.jid))) dispatch(getSitrep(jid)).catch(CrashReporter.report);
};
