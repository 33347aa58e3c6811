export const withoutPort = (address: string) => address.trim().replace(/:\d+$/, '');

/**
 * The address of a host, "" when there is no such host. A page cannot look names up, so its own server does;
 * where that one cannot either, the host itself stands in, and whoever tests a connection can go on.
 */
export const lookUpHost = async (host: string): Promise<string> => {
  if (!host || !globalThis.location) return host;
  try {
    const reply = await fetch(`/dev/resolve?${new URLSearchParams({ host })}`, { signal: AbortSignal.timeout(5000) });
    const { address } = await reply.json();
    return reply.ok && typeof address === 'string' ? address : host;
  } catch {
    return host;
  }
};
