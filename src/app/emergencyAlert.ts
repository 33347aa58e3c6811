/*
 * Keeps the alert; CLEAR_STATE restores alert: null rather than an empty object.
 */
import { slice } from './store/slice';

export const emergencyAlert = slice<any>({ alert: null }, { CLEAR_STATE: () => ({ alert: null }) });
