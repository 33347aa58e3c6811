import type { State } from '../../store/access';
import { FEATURE_CODE, GEOMETRY_TYPE, ICON_PRESENTATION, MAP_ACTION, writeItem, type MapCommand } from '../drawings/mapCommands';
import type { Content, FeedGroup } from '../drawings/openPage';
import type { IntegrationResource } from './slices';

type Feed = Record<string, IntegrationResource>;

/** The first of the item's groups that the page shows. */
const groupOf = ({ feeds }: Content, integration: string, item?: IntegrationResource): FeedGroup | undefined => {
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
  return { type: MAP_ACTION.CREATE, id: `${item.id}@${integration}`, props };
};

/** What an open page has to hear when these items of an outside service have changed, or when it shows others of them. */
export const changesOfFeed = (before: [Feed, Content], now: [Feed, Content], integration: string, ids: string[]): MapCommand[] =>
  ids.flatMap((id) => {
    const [[old, oldContent], [feed, content]] = [before, now];
    const group = groupOf(content, integration, feed[id]);
    if (group) return draw(integration, feed[id], group);
    return groupOf(oldContent, integration, old[id]) ? { type: MAP_ACTION.DELETE, id: `${old[id].id}@${integration}` } : [];
  });

/** The same for every outside service, once the page shows other groups. */
export const changesOfFeeds = ({ integrations }: State, before: Content, now: Content) =>
  Object.entries(integrations).flatMap(([integration, feed]) => {
    const groupIn = (content: Content, id: string) => groupOf(content, integration, feed[id])?.groupId;
    const changed = Object.keys(feed).filter((id) => groupIn(before, id) !== groupIn(now, id));
    return changesOfFeed([feed, before], [feed, now], integration, changed);
  });
