import type { ObjectEntry } from './objectIndex';

/** What those may do with whom an object is shared. */
export const SharingType = { CAN_EDIT: 'canedit', READ_ONLY: 'readonly' } as const;
export type Sharing = (typeof SharingType)[keyof typeof SharingType];

/** Whether it has come from another set; nothing when it is not shared. */
export const isSharedIn = ({ shared_by_info, owner, is_incident_shared_files }: ObjectEntry) => {
  const from = is_incident_shared_files ? undefined : shared_by_info?.object_owner;
  return from && from !== owner;
};
