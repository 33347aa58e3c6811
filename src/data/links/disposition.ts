import type { ServerMap } from '../../net/servers';

type Session = { authenticated: boolean; servers: ServerMap; server: string | null };
type Disposition = { action: 'open' } | { action: 'otherServer' } | { action: 'login'; serverId: string } | { action: 'offerServer' };

/** The id of the saved server with this address. */
export const savedServerAt = (host: string, servers: ServerMap) => Object.keys(servers).find((id) => servers[id].address === host);

/** What becomes of a link that leads to an entity on `host`. */
export const entityDisposition = ({ authenticated, servers, server }: Session, host: string): Disposition => {
  if (authenticated) return { action: server && servers[server]?.address === host ? 'open' : 'otherServer' };
  const serverId = savedServerAt(host, servers);
  return serverId ? { action: 'login', serverId } : { action: 'offerServer' };
};
