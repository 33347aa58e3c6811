import { checkPermissions, requestPermissions, type PermissionStatuses } from './permissions';

/** What the app may do. The user is asked only where the system would still show the question, and about everything in one go. */
export const askPermissions = async (names: string[]): Promise<PermissionStatuses> => {
  const known = await checkPermissions(names);
  const open = names.filter((name) => known[name] !== 'granted' && known[name] !== 'blocked');
  return open.length > 0 ? { ...known, ...(await requestPermissions(open)) } : known;
};
