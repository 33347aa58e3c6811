import { state } from '../../store/access';
import type { CapabilityTree } from '../account/capabilities';

/** Whether this server answers a long request with a task to wait for. */
export const isAsync = (flag: keyof CapabilityTree['AsyncEndpoints']) => state().capabilities.AsyncEndpoints?.[flag] ?? false;
