import { content } from './content';
import { groupsTab } from './groupsTab';
import type { Measurement } from './measure';
import { organisation } from './organisation';
import { pushes } from './pushes';

/** Each measures one part of the app, in a file of its own. */
export const MEASUREMENTS: Measurement[] = [organisation, content, pushes, groupsTab];
