/*
 * Loads a report anew when a push names it, once for each jid in a batch. A failure that getSitrep
 * returns is thrown, so that it does not pass for success.
 */
import { createFollower } from '../../net/question';
import { reportFault } from '../../net/request';
import { dispatch } from '../../store/access';
import type { Pushes } from '../pushes';
import { getSitrep } from './actions';

const follow = createFollower(async ([jid]) => {
  const failure = await dispatch(getSitrep(jid));
  if (failure) throw failure;
});

/** A report that has come or changed is loaded anew. */
export const receiveSitreps = (sitreps: Pushes['sitrep'][]) => {
  for (const jid of new Set(sitreps.map((sitrep) => sitrep.jid))) void follow([jid]).catch(reportFault);
};
