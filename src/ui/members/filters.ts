/** What a text is looked for in, by the names that the server knows. */
export const FILTER_FIELDS = { Username: 'username', Alias: 'alias', Fname: 'firstName', Lname: 'lastName' } as const;
export type FilterKey = keyof typeof FILTER_FIELDS;
export const ALL_FILTERS = Object.keys(FILTER_FIELDS) as FilterKey[];
