/** Asks before the page is closed, until the function that this gives is called: what is only in its memory would be lost. */
export const holdPage = () => {
  const ask = (event: Event) => event.preventDefault();
  globalThis.addEventListener('beforeunload', ask);
  return () => globalThis.removeEventListener('beforeunload', ask);
};
