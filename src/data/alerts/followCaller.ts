import { bareJid } from '../../core/jid';
import type { Thunk } from '../../store/access';
import { updateWhiteboardView } from '../drawings/actions';

/** The map of a set follows the device that called for help. Who is no member of the set shows there with the own department. */
export const followCaller =
  (set: string, target: string): Thunk =>
  (dispatch, getState) => {
    const { affiliations, users, whiteboardViews } = getState();
    const caller = bareJid(target);
    const dept = users[caller]?.defaultDept;
    const isGuest = dept && !affiliations[set]?.some(({ user }) => user === caller);
    const shown = isGuest && { externalDepts: [...new Set([...(whiteboardViews[set]?.externalDepts ?? []), dept])] };
    dispatch(updateWhiteboardView(set, { trackedResource: target, ...shown }));
  };
