import { isRecord } from './utils';

/** What was kept elsewhere, with all that has been changed here since `before`. */
export const withChanges = (kept: any, before: any, now: any): any => {
  if (now === before) return kept;
  if (!isRecord(kept) || !isRecord(now)) return now;
  const merged = { ...kept };
  for (const field of Object.keys({ ...before, ...now })) {
    if (now[field] === before?.[field]) continue;
    if (field in now) merged[field] = withChanges(kept[field], before?.[field], now[field]);
    else delete merged[field];
  }
  return merged;
};
