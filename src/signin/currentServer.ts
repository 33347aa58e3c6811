/*
 * Looks up the entry of the chosen server; undefined when none is chosen.
 */
import type { State } from '../app/store/access';
import { useSelect } from '../app/store/hooks';

export const currentServer = ({ servers, server }: State) => (server ? servers[server] : undefined);

export const useCurrentServer = () => useSelect(currentServer);
