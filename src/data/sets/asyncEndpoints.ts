import type { CapabilityTree } from '../account/capabilities';
import { state } from '../../store/access';

/** Whether this server answers a long request with a task to wait for. */
export const isAsync = (flag: keyof CapabilityTree['AsyncEndpoints']) => state().capabilities.AsyncEndpoints?.[flag] ?? false;
