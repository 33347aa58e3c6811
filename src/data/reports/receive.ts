import { CrashReporter } from '../../platform/crash';
import { dispatch, type Thunk } from '../../store/access';
import type { Pushes } from '../pushes';

let getSitrep: (jid: string) => Thunk<Promise<unknown>> = () => async () => undefined;

/** Who knows situation reports loads one that has come or changed. */
export const registerSitrepLoader = (load: typeof getSitrep) => {
  getSitrep = load;
};

export const receiveSitreps = (sitreps: Pushes['sitrep'][]) => {
  for (const jid of new Set(sitreps.map((sitrep) => sitrep.jid))) dispatch(getSitrep(jid)).catch(CrashReporter.report);
};
