/*
 * Times how long the list of entries takes to compute after one group in a freshly filled store
 * has got a new name. The rename is dispatched as the preparing step of each run, so only
 * `listEntries` is on the clock.
 */
import { updateGroups } from '../../src/data/sets/records';
import { AppStore } from '../../src/root/store';
import { listEntries } from '../../src/groups/list';
import { median, repeat, time, type Measurement } from './measure';
import { startAnew } from './organisation';

const { dispatch, getState } = AppStore;
const GROUP = 'r7@group.localhost';

/** What a changed group costs before its row is drawn. */
export const groupsTab: Measurement = (answers) => {
  startAnew(answers);
  const { length } = listEntries(getState());
  let number = 0;
  const rename = () => dispatch(updateGroups({ [GROUP]: { name: `Renamed ${++number}` } }));
  const ms = median(repeat(() => time(() => listEntries(getState()), rename)));
  return [{ name: `One changed group among the ${length} rows of the groups tab`, ms, limit: 5 }];
};
