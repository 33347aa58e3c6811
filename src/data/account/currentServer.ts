/*
 * Finds the entry of the chosen server, undefined when none is chosen or listed.
 */
import type { State } from '../../store/access';
import { useSelect } from '../../store/hooks';

export const currentServer = ({ servers, server }: State) => (server ? servers[server] : undefined);

export const useCurrentServer = () => useSelect(currentServer);
