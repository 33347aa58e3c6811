import { getAlias } from '../core/alias';
import { extractFileExtensionFromUri } from '../data/files/fileNames';
import type { State } from '../store/access';

/** What a file is called that nobody has named. */
export const defaultName = ({ users, me, fileNameCount }: State, ending: string | null) =>
  `${getAlias(users[me])}-${fileNameCount}${ending === null ? '' : `.${ending}`}`;

/** The addresses of picked files need not say what they are. */
export const endingOf = (uri: string, name?: string) => extractFileExtensionFromUri(uri.startsWith('content://') ? name : uri);
