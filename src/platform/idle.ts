const AT_MOST_MS = 5000;
// Not every browser can tell.
const { requestIdleCallback: request } = globalThis as Partial<typeof globalThis>;

/** The next moment in which there is nothing to draw or to answer. */
export const whenIdle = () =>
  new Promise<void>((resolve) => {
    if (request) request(() => resolve(), { timeout: AT_MOST_MS });
    else setTimeout(resolve, 100);
  });
