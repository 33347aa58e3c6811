import { atob } from 'js-base64';
import { getCachedImage } from '../data/files/imageCache';
import type { DepartmentIntegration } from '../data/sets/types';
import { buildEndpoint } from '../net/servers';

/** The file's text, one character for each byte. */
const textOf = (dataUrl: string) => atob(dataUrl.slice(dataUrl.indexOf(',') + 1));

/** "integration:group" → the icon of what an outside service reports. One that cannot be had is left out. */
export const fetchFeedIcons = async (integrations: DepartmentIntegration[]): Promise<Record<string, string>> => {
  const icons: Record<string, string> = {};
  const work = integrations.flatMap(({ integration_id: id, groups = [] }) =>
    groups.map(async ({ groupId, iconUrl, iconColor }) => {
      if (!iconUrl) return;
      const text = textOf(await getCachedImage('mapIntegrationIcon', `${id}:${groupId}:${iconColor}`, buildEndpoint(iconUrl)));
      if (text) icons[`${id}:${groupId}`] = text;
    }),
  );
  await Promise.allSettled(work);
  return icons;
};
