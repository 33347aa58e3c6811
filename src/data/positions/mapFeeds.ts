/*
 * Compares two moments of the store and of a page's content, and gives the map commands that lead
 * from the earlier to the later for items of outside services. The checks go from coarse to fine,
 * from all services to one service to one item, and rely on unchanged objects staying the same
 * objects.
 */
import isEqual from 'lodash/isEqual';
import { FEATURE_CODE, GEOMETRY_TYPE, ICON_PRESENTATION, MAP_ACTION, writeItem, type MapCommand } from '../drawings/mapCommands';
import type { Content, Moment } from '../drawings/openPage';
import type { FeedGroup } from '../drawings/slices';
import { hasPlace } from './records';
import type { IntegrationResource } from './slices';

/** The first of the item's groups that the page shows. What is nowhere is not shown. */
const groupOf = ({ feeds }: Content, integration: string, item?: IntegrationResource): FeedGroup | undefined => {
  if (!hasPlace({ lat: item?.latitude, lon: item?.longitude })) return undefined;
  // A group that the page does not have gives undefined here, hence the `?.` below. Ids are
  // compared as texts because `integration` is an object key: 7 has to match '7'.
  const groups: FeedGroup[] = (item?.feed_ids ?? []).map((id: number) => feeds[id]);
  return groups.find((group) => String(group?.integrationId) === integration);
};

const draw = (integration: string, item: IntegrationResource, group: FeedGroup): MapCommand => {
  const { groupId, iconColor, orientation, presentation } = group;
  const props = writeItem(GEOMETRY_TYPE.POINT, FEATURE_CODE.EXTERNAL_LOCATION, {
    coordinates: [item.longitude, item.latitude],
    icon: `${integration}:${groupId}`,
    presentation: ICON_PRESENTATION[presentation ?? ''] ?? ICON_PRESENTATION.DISABLE,
    colors: [iconColor && `#${iconColor.replace('#', '')}`],
    rotation: item[orientation ?? ''],
    selectable: true,
    label: item.label,
    isEmergency: item.is_emergency,
  });
  // Two services may use the same item id, so the service is added: item 12 of service 7 is
  // '12@7'. The deletion below must build the same id.
  return { type: MAP_ACTION.CREATE, id: `${item.id}@${integration}`, props };
};

/** What an open page has to hear of outside services: of what they have told, and of the groups that it shows. */
export const changesOfFeeds = ([old, before]: Moment, [state, now]: Moment): MapCommand[] => {
  const areSameGroups = isEqual(before.feeds, now.feeds);
  if (areSameGroups && old.integrations === state.integrations) return [];
  return Object.keys({ ...old.integrations, ...state.integrations }).flatMap((integration) => {
    const [oldFeed, feed] = [old.integrations[integration], state.integrations[integration]];
    if (areSameGroups && oldFeed === feed) return [];
    return Object.keys({ ...oldFeed, ...feed }).flatMap((id) => {
      const [oldItem, item] = [oldFeed?.[id], feed?.[id]];
      const [oldGroup, group] = [groupOf(before, integration, oldItem), groupOf(now, integration, item)];
      // Groups are compared by content, as equal ones may be different objects.
      if (oldItem === item && isEqual(oldGroup, group)) return [];
      if (item && group) return draw(integration, item, group);
      // Only what was drawn before, with a place and a group, needs a deletion.
      return oldItem && oldGroup ? { type: MAP_ACTION.DELETE, id: `${oldItem.id}@${integration}` } : [];
    });
  });
};
