/** Replaces the whole state by its payload. */
export const STORE_REHYDRATE = '@@store/REHYDRATE';
