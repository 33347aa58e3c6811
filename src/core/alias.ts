export type Named = { alias?: string; username?: string; name?: string };

export const getAlias = (record?: Named | null) => record?.alias || record?.username || record?.name || '';
