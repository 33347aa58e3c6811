let isAsked = true;

/**
 * Asks before the page is closed, until the function that this gives is called: what is only in its memory would be lost. A phone has no
 * such page.
 */
export const holdPage = () => {
  const ask = (event: Event) => isAsked && event.preventDefault();
  globalThis.addEventListener?.('beforeunload', ask);
  return () => globalThis.removeEventListener?.('beforeunload', ask);
};

/** For what must leave the page at once, or only looks to the browser as if it did. */
export const leaveUnasked = <T>(leave: () => T): T => {
  isAsked = false;
  try {
    return leave();
  } finally {
    isAsked = true;
  }
};
