import type { Step } from './hand';
import { drawings } from './steps/drawings';
import { files } from './steps/files';
import { incidents } from './steps/incidents';
import { messages } from './steps/messages';
import { calls, positions, profiles, settings } from './steps/people';
import { reports } from './steps/reports';
import { rosters } from './steps/rosters';
import { teamLists } from './steps/teamLists';

/** What people do, by feature. One that stands there more than once is done more often. */
export const STEPS: Record<string, Step[]> = {
  messages,
  drawings,
  files,
  reports,
  rosters,
  incidents,
  profiles,
  positions,
  teamLists,
  settings,
  calls,
};
