/*
 * Draws a scrolling list of people from a collection in the store that the caller picks by name.
 * Each entry is joined with the users record by jid, passed through the caller's predicate and
 * then handed to the caller's icon functions. No state is kept here: the rows are worked out again
 * on each render.
 */
import type { ReactNode } from 'react';
import { FlatList, type GestureResponderEvent } from 'react-native';
import { activeGroupResources, type UserResource } from '../data/positions/selectors';
import type { AffiliateEntry, SetRecord } from '../data/sets/types';
import type { State } from '../store/access';
import { useSelect } from '../store/hooks';
import { PersonRow } from './PersonRow';

type Entry = AffiliateEntry | UserResource;

const sources: Record<string, (state: State) => Record<string, Entry | Entry[]>> = {
  affiliations: (state) => state.affiliations,
  activeGroupResources,
};

type Properties = {
  source?: string;
  /** True for the users to show. */
  returnedFromSearch: (user: SetRecord) => boolean;
  affiliationIcon?: (entry: Entry) => ReactNode;
  selectedIcon?: (entry: Entry) => ReactNode;
  handlePress: (jid: string, event: GestureResponderEvent) => void;
};

const none = () => undefined;
const jidOf = ({ user }: Entry) => (typeof user === 'string' ? user : user.jid);

/** Members or devices of users; whoever shows the list decides on its marks. */
export const AffiliationResourceList = ({ source, returnedFromSearch, affiliationIcon, selectedIcon, handlePress }: Properties) => {
  const theme = useSelect((state) => state.theme);
  const users = useSelect((state) => state.users);
  // Without a known `source` this selects undefined, which the next step turns into an empty list.
  const list = useSelect((source && sources[source]) || none);

  // A key may hold one entry or several, and `flat` brings both to one level: { a: x, b: [y, z] }
  // gives [x, y, z].
  const entries = Object.values(list ?? {}).flat();
  const rows = entries.flatMap((entry) => {
    // An entry whose user is not in the store is dropped before the predicate sees it.
    const user = users[jidOf(entry)];
    return user && returnedFromSearch(user) ? { entry, user } : [];
  });
  // One user may stand in several entries, so a row's key needs the index beside the jid.
  return (
    <FlatList
      data={rows}
      keyExtractor={({ user }, index) => `${index}_${user.jid}`}
      renderItem={({ item: { entry, user } }) => (
        <PersonRow user={user} theme={theme} onPress={(event) => handlePress(user.jid, event)}>
          {affiliationIcon?.(entry)}
          {selectedIcon?.(entry)}
        </PersonRow>
      )}
      keyboardShouldPersistTaps="always"
      style={{ backgroundColor: theme.modalColor }}
    />
  );
};
