import isEqual from 'lodash/isEqual';
import { state as currentState, type AppAction, type State } from '../../store/access';
import { bareJid } from '../../core/jid';
import { changesOfFileRoots, changesOfFiles } from '../files/mapFiles';
import { changesOfFeed, changesOfFeeds } from '../positions/mapFeeds';
import { changesOfPeople, comingAndGoingPeople } from '../positions/mapPeople';
import { MapCommands, type MapCommand } from './mapCommands';
import { changesOfBoards, drawAll, eraseAll } from './mapDrawings';
import { contentOf, type Content, type OpenPage } from './openPage';

const NOTHING: Content = { people: new Set(), fileRoots: new Set(), boards: new Set(), feeds: {}, trails: {} };

/** What a page has to hear once it shows other sets' things, or none yet: files, outside positions, people, drawings. */
const changesOfContent = (state: State, page: OpenPage, before: Content, now: Content): MapCommand[] => [
  ...changesOfFileRoots(state, before, now),
  ...changesOfFeeds(state, before, now),
  ...comingAndGoingPeople([state, before], [state, now]),
  ...changesOfBoards(state, page, before, now),
];

const changesOfTrails = ({ trails: before }: Content, { trails: now }: Content) => {
  const [old, current] = [Object.keys(before), Object.keys(now)];
  return MapCommands.UpdateTrail({
    enable: current.filter((id) => !(id in before)),
    disable: old.filter((id) => !(id in now)),
  });
};

/** These fields of a view say what lies on the map. The rest, such as its centre, changes all the time. */
const CONTENT_FIELDS = ['integrationOverlays', 'externalDepts', 'otherGroupOverlays', 'trackingTrails'];

/** What one change of the store means for an open page. */
const changesFor = (page: OpenPage, action: AppAction, previous: State, next: State): MapCommand[] => {
  const before = contentOf(previous, page);
  const now = contentOf(next, page);
  const people = (ids: Iterable<string>) => changesOfPeople([previous, before], [next, now], ids);
  const files = (jids: Iterable<string>) => changesOfFiles([previous, before], [next, now], jids);

  switch (action.type) {
    case 'UPDATE_RESOURCE':
    case 'CLEAR_LOCATION':
      return people([action.id]);
    case 'BATCH_UPDATE_RESOURCES':
      // A device that is named twice has one new state.
      return people(new Set(action.resources.map(({ id }) => id)));
    case 'UPDATE_USERS':
      return people(Object.keys(next.resources).filter((id) => bareJid(id) in action.users));
    case 'UPDATE_AFFILIATIONS':
      if (!Object.keys(action.sets).some((jid) => now.people.has(jid))) return [];
      return comingAndGoingPeople([previous, before], [next, now]);

    case 'UPDATE_OBJECTS':
      return files(Object.keys(action.objects));
    case 'OBJECT_READ':
      return files([action.payload.id]);
    case 'RETRACT_NODES':
      return files(action.payload.nodes.flatMap(([, [jid]]) => jid ?? []));

    case 'UPDATE_INTEGRATION_RESOURCES': {
      const { integrationId: id, integrationResources: items } = action;
      return changesOfFeed([previous.integrations[id] ?? {}, before], [next.integrations[id] ?? {}, now], id, Object.keys(items));
    }

    case 'ADD_FEATURE':
      return now.boards.has(action.jid) ? drawAll(page, action.jid, { [action.feature.id]: action.feature }) : [];
    case 'ADD_FEATURES':
      return now.boards.has(action.jid) ? drawAll(page, action.jid, action.features) : [];
    case 'REMOVE_FEATURE':
      return eraseAll(next, now, action.jid, [action.id]);
    case 'REMOVE_FEATURES':
      return now.boards.has(action.jid) ? eraseAll(next, now, action.jid, action.features) : [];
    case 'UPDATE_WHITEBOARD': {
      // One that could not be read says nothing of what lies on it.
      const features = action.whiteboard[action.jid]?.features;
      if (!features || !now.boards.has(action.jid)) return [];
      const old = Object.keys(previous.whiteboards[action.jid]?.features ?? {});
      const gone = action.force ? old.filter((id) => !(id in features)) : [];
      return [...eraseAll(next, now, action.jid, gone), ...drawAll(page, action.jid, features)];
    }

    case 'UPDATE_WHITEBOARD_VIEW':
      if (!CONTENT_FIELDS.some((field) => field in action.props)) return [];
      return [...changesOfContent(next, page, before, now), ...changesOfTrails(before, now)];
    case 'UPDATE_GROUPS':
    case 'UPDATE_INCIDENTS':
      // One that closes takes along what it has laid over the map. Most news of a set is not about that.
      return isEqual(before, now) ? [] : changesOfContent(next, page, before, now);
    case 'UPDATE_MY_AFFILIATION':
      return changesOfContent(next, page, before, now);
    case 'UNSYNC_STATE': {
      const mine = `${previous.me}/${previous.myResource}`;
      return MapCommands.UpdateTrail({ endTrail: Object.keys(before.trails).filter((id) => id !== mine) });
    }
    default:
      return [];
  }
};

type Observer = (commands: MapCommand[]) => void;
const open = new Set<{ page: OpenPage; observer: Observer }>();

/** Tells the open pages of what changes in the store, within the change itself. */
export const mapCommandSubscriber = {
  /** The page hears at once of everything that it shows now. */
  subscribe: (page: OpenPage, observer: Observer) => {
    observer(changesOfContent(currentState(), page, NOTHING, contentOf(currentState(), page)));
    const subscription = { page, observer };
    open.add(subscription);
    return { unsubscribe: () => void open.delete(subscription) };
  },
  post: (action: AppAction, previous: State, next: State) => {
    for (const { page, observer } of open) {
      const commands = changesFor(page, action, previous, next);
      if (commands.length > 0) observer(commands);
    }
  },
};
