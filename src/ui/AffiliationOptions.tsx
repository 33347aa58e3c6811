/*
 * Lists the members of a set to choose one or pick several. `useMembers` joins affiliations, user
 * records and presence into a sorted list, the search narrows it, and each hit becomes a
 * `MemberRow`. The choice itself is held by the caller: `recipient` and `picked` come in as props,
 * and a tap only goes out through `handlePress`.
 */
import sortBy from 'lodash/sortBy';
import { memo, useMemo } from 'react';
import { FlatList, StyleSheet, Text, View, type GestureResponderEvent } from 'react-native';
import { getAlias } from '../core/alias';
import { OFFLINE, ONLINE } from '../core/colors';
import { isFound } from '../core/utils';
import { presences } from '../data/sets/memberSelectors';
import { isAtHand, type Presence } from '../data/sets/presence';
import type { SetRecord } from '../data/sets/types';
import type { ModalMetadata } from '../data/view/modalMetadata';
import { inOneLine, readable } from '../platform/longText';
import { useSelect } from '../store/hooks';
import { FontIcon } from './FontIcon';
import { PersonRow } from './PersonRow';
import { markOf } from './SelectOption';
import { SvgUri } from './SvgUri';
import { font, fontColor } from './styles';

/**
 * `name` is the alias in lower case, made for sorting and searching and not for display.
 */
type Member = { user: SetRecord; presence: Presence; name: string };

/**
 * The presences that get the online colour for their dot; the others get the offline one. The
 * order of the list goes by `isAtHand` instead.
 */
const BRIGHT: Presence[] = ['Online', 'Available'];

/**
 * A set without entries in the store gives an empty list.
 */
const useMembers = (set = '') => {
  const entries = useSelect((state) => state.affiliations[set]);
  const users = useSelect((state) => state.users);
  const known = useSelect(presences);
  return useMemo(() => {
    // Somebody whose record has not come yet has no name to show.
    const members = (entries ?? []).flatMap(({ user }) => users[user] ?? []);
    // Lower case keeps capitals from deciding the order: `Zoe` would otherwise come before `adam`.
    const all = members.map((user): Member => ({ user, presence: known[user.jid] ?? 'Offline', name: getAlias(user).toLowerCase() }));
    // `false` sorts before `true`, hence the negation: those at hand come first, and within both
    // halves the name decides. If Zoe is at hand and Adam is not, Zoe stands above Adam.
    return sortBy(all, [(member) => !isAtHand(member), 'name']);
  }, [entries, users, known]);
};

type Press = (jid: string, event: GestureResponderEvent) => void;
/**
 * The row draws from `user`, so the sort name is left out.
 */
type RowProps = Omit<Member, 'name'> & { chosen: boolean; role: 'radio' | 'checkbox'; onPress: Press };

/**
 * `memo` compares the props one by one, so a row is drawn again only when one of them or a
 * selected store value changes. That helps only while the caller keeps `handlePress` the same
 * function.
 */
const MemberRow = memo(({ user, presence, chosen, role, onPress }: RowProps) => {
  const theme = useSelect((state) => state.theme);
  const status = user.status?.value;
  // Selecting the one colour, not the whole map, spares the row a render when the colour of
  // another status changes.
  const color = useSelect((state) => (status === undefined ? undefined : state.statusColors[status]));
  const dot = <FontIcon name="circle" size={12} color={BRIGHT.includes(presence) ? ONLINE : OFFLINE} />;
  return (
    <PersonRow user={user} theme={theme} role={role} checked={chosen} mark={dot} onPress={(event) => onPress(user.jid, event)}>
      <View style={styles.state}>
        <Text numberOfLines={1} style={[styles.text, { color }]}>
          {status && inOneLine(status)}
        </Text>
        <Text numberOfLines={1} style={styles.text}>
          {user.notes && readable(user.notes)}
        </Text>
      </View>
      <SvgUri width={20} height={20} svgXmlData={markOf(role === 'radio', chosen)} />
    </PersonRow>
  );
});
// The arrow function inside `memo` has no name of its own for React's tools to show.
MemberRow.displayName = 'MemberRow';

type Properties = {
  /** Its `selector` names the set, its `recipient` the member that is chosen. */
  metadata: ModalMetadata;
  search: string;
  /** Members that are picked; without it one is chosen at a time. */
  picked?: Record<string, true>;
  /**
   * Gets the jid together with the press event, for choosing and for picking alike.
   */
  handlePress: Press;
};

/** The members of a set, those who are there first. */
export const AffiliationOptions = ({ metadata: { selector, recipient }, search, picked, handlePress }: Properties) => {
  const members = useMembers(selector);
  // A search matches the alias or the username. It filters the sorted list, so typing does not
  // sort again.
  const shown = useMemo(() => members.filter(({ user, name }) => isFound(search, name, user.username)), [members, search]);

  // The mere presence of `picked` decides the mode: an empty record already gives checkboxes.
  const role = picked ? 'checkbox' : 'radio';
  // `recipient` marks its member in both modes, even where `picked` does not hold that jid.
  const isChosen = ({ jid }: SetRecord) => recipient === jid || !!picked?.[jid];
  return (
    <FlatList
      data={shown}
      keyExtractor={({ user }) => user.jid}
      renderItem={({ item: { user, presence } }) => (
        <MemberRow user={user} presence={presence} chosen={isChosen(user)} role={role} onPress={handlePress} />
      )}
      extraData={picked}
      initialNumToRender={20}
      keyboardShouldPersistTaps="always"
      style={styles.list}
    />
  );
};

/**
 * `flexGrow: 0` keeps a short list as high as its rows. The status column stops at 45% of the row,
 * so that a long note leaves room for the person.
 */
const styles = StyleSheet.create({
  list: { flexGrow: 0 },
  state: { flexShrink: 1, maxWidth: '45%', alignItems: 'flex-end' },
  text: { color: fontColor.SECONDARY, ...font.REGULAR, fontSize: 14 },
});
