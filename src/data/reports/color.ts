import { state } from '../../store/access';
import { mapStyleHelpers } from '../drawings/mapStyle';

/** The colour of a report's status. */
export const getSitrepColor = (report: Parameters<typeof mapStyleHelpers.getSitrepColor>[0]) =>
  mapStyleHelpers.getSitrepColor(report, state().sitrepTypes);
