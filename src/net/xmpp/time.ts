/** What the server's clock is ahead of this device's. */
let offset = 0;

/** `start` is when the server was asked. */
export const setSystemOffset = (start: number, server: number) => {
  const now = Date.now();
  offset = server - (now - start) / 2 - now || 0;
};

export const getServerTime = (at = Date.now()) => at + offset;

/** A time as chat messages have it: "2025-01-01T12:00:00Z". */
export const toXmppDate = (at: number) => new Date(at).toISOString().replace(/\.\d+/, '');
export const getXmppDate = () => toXmppDate(getServerTime());
