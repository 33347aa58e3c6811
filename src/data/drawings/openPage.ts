import type { State } from '../../store/access';
import { hasConnection } from '../account/slices';
import { setByJid } from '../sets/selectors';

/** An open page: the whiteboard that it edits, and on a map the set whose people, files and overlays it shows. */
export type OpenPage = { board: string; owner?: string };

/** Sets that I have left show nothing any more, even while a view still names them. */
const isOpenTo = (state: State, jid: string) => setByJid(state, jid)?.myAffiliation !== 'none';

/** Whose things a page shows at the moment. */
export const contentOf = (state: State, { board, owner }: OpenPage) => {
  const view = state.whiteboardViews[owner ?? ''] ?? {};
  const isOwnerOpen = !owner || isOpenTo(state, owner);
  const overlaid = (kind: 'files' | 'locations' | 'annotations') =>
    Object.keys(view.otherGroupOverlays?.[kind] ?? {}).filter((jid) => isOpenTo(state, jid));
  const active = (jids: string[]) => jids.flatMap((jid) => setByJid(state, jid) ?? []).filter((set) => set.active !== false);
  const own = owner && isOwnerOpen ? [owner] : [];
  const incident = own.length > 0 ? setByJid(state, own[0])?.incident : undefined;
  return {
    people: new Set([...own, ...(view.externalDepts ?? []), ...overlaid('locations')]),
    fileRoots: new Set(active([...own, ...overlaid('files')]).map(({ rootNodeId }) => rootNodeId)),
    boards: new Set([
      ...(isOwnerOpen ? [board] : []),
      ...active([...overlaid('annotations'), ...(incident ? [incident] : [])]).map(({ map }) => map),
    ]),
    feeds: (isOwnerOpen && view.integrationOverlays) || {},
    trails: (isOwnerOpen && view.trackingTrails) || {},
  };
};

/** How it stands with drawings that a page should show and does not have: a map without its warnings would pass for the truth. */
export const missingDrawings = (state: State, page: OpenPage) => {
  const boards = [...contentOf(state, page).boards].flatMap((jid) => (jid ? [state.whiteboards[jid]?.drawings] : []));
  if (boards.every((drawings) => drawings === 'loaded')) return undefined;
  return hasConnection(state) && boards.includes(undefined) ? 'loading' : 'failed';
};

export type Content = ReturnType<typeof contentOf>;
/** What a page showed, or shows, of a state. */
export type Moment = [state: State, content: Content];
