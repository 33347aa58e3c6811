/** Followed by the kind of the new set and, for a group of an incident, by the incident. */
export const CREATE_GROUP = '/createGroup';
/** Followed by the set. */
export const EDIT_ROSTER = '/editRoster';
