import { sameLogin } from '../../core/loginNumber';
import { CrashReporter } from '../../platform/crash';
import { ApiEndpoints } from '../../net/endpoints';
import { fetchWrapper, post } from '../../net/request';
import { buildEndpoint } from '../../net/servers';
import { forgetLocations, keepLocation, type LocationPayload } from './backlog';
import type { LocationRecord } from './records';

const now = () => new Date().toISOString();

/** Device → the last word about where it is. */
const lastWord = new Map<string, AbortController>();

/** Goes out later when it cannot go out at once. */
const publishLocation = async (payload: LocationPayload) => {
  const current = sameLogin();
  // One that is held up must not arrive behind this one: whoever has withdrawn the own place would appear there again.
  lastWord.get(payload.full_jid)?.abort();
  const mine = new AbortController();
  lastWord.set(payload.full_jid, mine);
  const { signal } = mine;
  try {
    await fetchWrapper(buildEndpoint(ApiEndpoints.LOCATION_PUBLISH), post({ geoloc: JSON.stringify(payload) }, { signal }));
  } catch {
    if (current() && !signal.aborted) await keepLocation(payload).catch(CrashReporter.report);
  }
};

/** Places a device by hand. */
export const deadReckon = (fullJid: string, [lon, lat]: [number, number]) => {
  const timestamp = now();
  const location = { mode: 'manual', source: 'user', accuracy: 1, lon, lat, timestamp };
  return publishLocation({ full_jid: fullJid, timestamp, active_mode: 'manual', locations: [location] });
};

export const clearLocation = async (fullJid: string) => {
  const current = sameLogin();
  // Before the others are forgotten: one that fails behind that would be kept.
  lastWord.get(fullJid)?.abort();
  await forgetLocations().catch(CrashReporter.report);
  if (current()) await publishLocation({ full_jid: fullJid, timestamp: now() });
};

/** Tells where this device is when that is no news of the device itself. Nobody waits for the answer. */
export const reportOwnLocation = async (record: LocationRecord & { batteryIsCharging?: boolean; batteryPercent?: number }) => {
  const headers = { Accept: 'application/json', 'Content-Type': 'application/json' };
  await fetchWrapper(buildEndpoint(ApiEndpoints.LOCATION_OWN), post(undefined, { headers, body: JSON.stringify(record) })).catch(
    () => undefined,
  );
};
