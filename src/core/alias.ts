import { inOneLine } from '../platform/longText';

export type Named = { alias?: string; username?: string; name?: string };

/** To be read: whoever has given themselves a name without end must not hold up all who see it. */
export const getAlias = (record?: Named | null) => inOneLine(record?.alias || record?.username || record?.name || '');
