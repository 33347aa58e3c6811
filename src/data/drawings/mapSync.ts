import { state as currentState, type AppAction, type State } from '../../store/access';
import { changesOfFiles } from '../files/mapFiles';
import { changesOfFeeds } from '../positions/mapFeeds';
import { changesOfPeople } from '../positions/mapPeople';
import { MapCommands, type MapCommand } from './mapCommands';
import { changesOfBoards } from './mapDrawings';
import { contentOf, type Content, type Moment, type OpenPage } from './openPage';

const NOTHING: Content = { people: new Set(), fileRoots: new Set(), boards: new Set(), feeds: {}, trails: {} };

/** What a page has to draw and to erase between two moments. */
const changesOfContent = (page: OpenPage, before: Moment, now: Moment): MapCommand[] => [
  ...changesOfFiles(before, now),
  ...changesOfFeeds(before, now),
  ...changesOfPeople(before, now),
  ...changesOfBoards(page, before, now),
];

const changesOfTrails = ({ trails: before }: Content, { trails: now }: Content) => {
  const [old, current] = [Object.keys(before), Object.keys(now)];
  return MapCommands.UpdateTrail({
    enable: current.filter((id) => !(id in before)),
    disable: old.filter((id) => !(id in now)),
  });
};

/** While the connection is lost, nobody is told where the others go. */
const endTrails = ({ me, myResource }: State, { trails }: Content) =>
  MapCommands.UpdateTrail({ endTrail: Object.keys(trails).filter((id) => id !== `${me}/${myResource}`) });

/** What one change of the store means for an open page, whichever it is. */
const changesFor = (page: OpenPage, action: AppAction, previous: State, next: State): MapCommand[] => {
  // The page has drawn the edit itself, and after a log-out it closes.
  if (previous === next || action.type === 'UPDATE_FEATURES' || action.type === 'CLEAR_STATE') return [];
  const [before, now] = [contentOf(previous, page), contentOf(next, page)];
  return [
    ...changesOfContent(page, [previous, before], [next, now]),
    ...changesOfTrails(before, now),
    ...(action.type === 'UNSYNC_STATE' ? endTrails(previous, before) : []),
  ];
};

type Observer = (commands: MapCommand[]) => void;
const open = new Set<{ page: OpenPage; observer: Observer }>();

/** Tells the open pages of what changes in the store, within the change itself. */
export const mapCommandSubscriber = {
  /** The page hears at once of everything that it shows now. */
  subscribe: (page: OpenPage, observer: Observer) => {
    const state = currentState();
    observer(changesOfContent(page, [state, NOTHING], [state, contentOf(state, page)]));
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
