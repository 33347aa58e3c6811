/** What those may do with whom an object is shared. */
export const SharingType = { CAN_EDIT: 'canedit', READ_ONLY: 'readonly' } as const;
export type Sharing = (typeof SharingType)[keyof typeof SharingType];
