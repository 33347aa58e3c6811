import { flashMessage } from '../../core/flashMessage';
import { isUserJid } from '../../core/jid';
import { sameLogin } from '../../core/loginNumber';
import { i18n } from '../../i18n';
import { dispatch, state, type State, type Thunk } from '../../store/access';
import { updateWhiteboardView } from '../drawings/actions';
import { syncObjects } from '../files/lookup';
import type { ObjectEntry } from '../files/objectIndex';
import { indexedObjects } from '../files/selectors';
import { toggleActiveGroup } from '../sets/actions';
import { fetchAffiliations } from '../sets/rosters';
import { myGroups, setByJid } from '../sets/selectors';
import type { SetRecord } from '../sets/types';
import { setRoute } from '../view/navigation';
import { ROUTES, routeTo } from '../view/route';
import { toEnvelope, type DeepLinkAddress, type DeepLinkKind, type Refinements } from './address';

type Handler = (jid: string, refinements: Refinements) => boolean;
type Location = { kind: 'archive' | 'share'; set: SetRecord; nodeId: ObjectEntry['nodeId'] };

const RETRY_MS = 1500;
const RETRIES = 2;

const go = (route: string) => dispatch(setRoute(route));
const unavailable = () => flashMessage(i18n.t('common:deepLink:unavailable'));

/** The store still knows groups that I have left and that have ended, and incidents of which I am only in a group: nobody can work there. */
const workSet = (jid: string): SetRecord | undefined => myGroups(state())[jid];

const activate = (jid: string) => {
  const { activeGroups, me } = state();
  if (activeGroups.includes(jid)) return;
  dispatch(toggleActiveGroup(jid));
  if (jid !== me) void dispatch(fetchAffiliations(jid));
};

const wholeNumber = (text?: string) => (text && /^\d+$/.test(text) ? Number(text) : undefined);

/** Where a place of an object lies, when I can get there. */
const locate = (current: State, place?: ObjectEntry): Location | undefined => {
  const set = place?.rootNodeJid && setByJid(current, place.rootNodeJid);
  if (!set) return undefined;
  const root = place.tree_path[place.tree_path.length - 1];
  if (root === set.archiveNodeId) return { kind: 'archive', set, nodeId: place.nodeId };
  return set.jid === current.me || set.jid in myGroups(current) ? { kind: 'share', set, nodeId: place.nodeId } : undefined;
};

const openChat: Handler = (jid) => {
  if (jid === state().me) return go(ROUTES.chat);
  if (isUserJid(jid)) return go(routeTo(ROUTES.chat, [], { recipient: jid }));
  if (!workSet(jid)) return false;
  activate(jid);
  return go(ROUTES.chat);
};

const openSet =
  (kind: 'group' | 'incident'): Handler =>
  (jid, refinements) => {
    const before = state();
    if (jid !== before.me && !workSet(jid)) return false;
    activate(jid);
    const node = kind === 'group' ? wholeNumber(refinements.nodeId) : undefined;
    if (!node) return go(ROUTES.groups);
    const place = indexedObjects(before).nodeId.get(node);
    const location = locate(before, place);
    const isHere = !place || (location?.kind === 'share' && location.set.jid === jid);
    return go(isHere ? routeTo(ROUTES.files, [node]) : ROUTES.groups);
  };

/** The place that the link names, else a place in a set that I work in, else any share, else an archive. */
const findLocation = (jid: string, refinements: Refinements): Location | undefined => {
  const current = state();
  const index = indexedObjects(current).nodeId;
  const named = index.get(wholeNumber(refinements.nodeId));
  const place = named?.jid === jid ? locate(current, named) : undefined;
  if (place) return place;
  const locations = (current.objects.get(jid)?.nodes ?? []).flatMap(({ nodeId }) => locate(current, index.get(nodeId)) ?? []);
  const shares = locations.filter(({ kind }) => kind === 'share');
  return shares.find(({ set }) => current.activeGroups.includes(set.jid)) ?? shares[0] ?? locations[0];
};

const openObject: Handler = (jid, refinements) => {
  const attempt = () => {
    const location = findLocation(jid, refinements);
    if (!location) return false;
    if (location.kind === 'archive') return go(routeTo(ROUTES.archive, [location.nodeId]));
    activate(location.set.jid);
    return go(routeTo(ROUTES.files, [location.nodeId]));
  };
  if (attempt()) return true;

  if (!state().objects.get(jid)) dispatch(syncObjects([jid]));
  const current = sameLogin();
  const retry = (left: number) => {
    setTimeout(() => {
      if (!current() || attempt()) return;
      if (left > 1) retry(left - 1);
      else unavailable();
    }, RETRY_MS);
  };
  retry(RETRIES);
  return true;
};

const readView = ({ center, zoom, layer }: Refinements) => {
  const point = (center ?? '').split(',').map((text) => (text.trim() ? Number(text) : NaN));
  return {
    ...(point.length === 2 && point.every(Number.isFinite) && { center: point as [number, number] }),
    ...(zoom && Number.isFinite(Number(zoom)) && { zoom: Number(zoom) }),
    ...(layer && { layer }),
  };
};

const openMap: Handler = (jid, refinements) => {
  const { me } = state();
  const owner = jid === me ? me : Object.values(myGroups(state())).find(({ map }) => map === jid)?.jid;
  if (!owner) return false;
  if (owner !== me) activate(owner);
  go(ROUTES.maps);
  const view = readView(refinements);
  if (Object.keys(view).length > 0) dispatch(updateWhiteboardView(owner, view));
  return true;
};

const openTeamList: Handler = (jid) => {
  const object = state().objects.get(jid);
  return !!object && go(routeTo(ROUTES.teamList, [object.name, jid]));
};

const openArchive: Handler = (jid, { nodeId }) => {
  const { me, defaultDept, defaultSite, permissions } = state();
  const folder = wholeNumber(nodeId);
  const open = (node?: number) => go(routeTo(ROUTES.archive, [node]));
  if (jid === me) return open(folder);
  const isMine = jid === defaultDept || jid === defaultSite;
  if (!isMine || !permissions[jid]?.archive?.['objects.view_container']) return false;
  return open(folder ?? setByJid(state(), jid)?.archiveNodeId);
};

const HANDLERS: Partial<Record<DeepLinkKind, Handler>> = {
  chat: openChat,
  group: openSet('group'),
  incident: openSet('incident'),
  user: (jid) => go(routeTo(ROUTES.userProfile, ['settings', jid])),
  file: openObject,
  sitrep: openObject,
  map: openMap,
  teamlist: openTeamList,
  roster: (jid) => !!workSet(jid) && go(routeTo(ROUTES.roster, [jid])),
  archive: openArchive,
};

/** Shows what a link names; false when it cannot be shown, and the user has been told. */
export const openDeepLink =
  (address: DeepLinkAddress): Thunk<boolean> =>
  (_, getState) => {
    const { settings, me } = getState();
    const domain = settings.domain || me.split('@')[1];
    const target = domain ? toEnvelope(address, domain, me) : undefined;
    if (!target) {
      flashMessage(i18n.t('common:deepLink:unknown'));
      return false;
    }
    const { kind, jid, refinements } = target.payload;
    const opened = HANDLERS[kind]?.(jid, refinements) ?? false;
    if (!opened) unavailable();
    return opened;
  };
