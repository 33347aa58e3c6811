import { useMemo } from 'react';
import { FlatList, StyleSheet, Text, View, type GestureResponderEvent } from 'react-native';
import { OFFLINE, ONLINE } from '../app/colors';
import type { ModalMetadata } from '../app/modalMetadata';
import { resourcesByJid } from '../app/selectors';
import type { SetRecord } from '../app/sets/types';
import { useSelect } from '../app/store/hooks';
import { getAlias } from '../groups/alias';
import { getUserPresence, type Presence } from '../groups/presence';
import { CommonIcons } from '../icons/common';
import { FontIcon } from './FontIcon';
import { PersonRow } from './PersonRow';
import { font, fontColor } from './styles';
import { SvgUri } from './SvgUri';

type Member = { user: SetRecord; presence: Presence; name: string };

const FIRST: Presence[] = ['Online', 'Unavailable'];
const BRIGHT: Presence[] = ['Online', 'Available'];

const RADIO = { role: 'radio', on: CommonIcons.radioBtnPressed, off: CommonIcons.radioBtn } as const;
const CHECKBOX = { role: 'checkbox', on: CommonIcons.checkboxChecked, off: CommonIcons.checkbox } as const;

const inOrder = (members: Member[]) => {
  const byName = members.sort((a, b) => (a.name < b.name ? -1 : a.name > b.name ? 1 : 0));
  const isFirst = ({ presence }: Member) => FIRST.includes(presence);
  return [...byName.filter(isFirst), ...byName.filter((member) => !isFirst(member))];
};

const useMembers = (set = '') => {
  const entries = useSelect((state) => state.affiliations[set]);
  const users = useSelect((state) => state.users);
  const resources = useSelect(resourcesByJid);
  return useMemo(() => {
    // Somebody whose record has not come yet has no name to show.
    const known = (entries ?? []).flatMap(({ user }) => users[user] ?? []);
    return inOrder(known.map((user) => ({ user, presence: getUserPresence(user, resources), name: getAlias(user).toLowerCase() })));
  }, [entries, users, resources]);
};

type Properties = {
  /** Its `selector` names the set, its `recipient` the member that is chosen. */
  metadata: ModalMetadata;
  search: string;
  /** Members that are picked; without it one is chosen at a time. */
  picked?: Record<string, true>;
  handlePress: (jid: string, event: GestureResponderEvent) => void;
};

/** The members of a set, those who are there first. */
export const AffiliationOptions = ({ metadata: { selector, recipient }, search, picked, handlePress }: Properties) => {
  const theme = useSelect((state) => state.theme);
  const statusColors = useSelect((state) => state.statusColors);
  const members = useMembers(selector);
  const shown = useMemo(() => {
    const text = search.toLowerCase();
    return members.filter(({ user, name }) => name.includes(text) || user.username?.toLowerCase().includes(text));
  }, [members, search]);

  const renderItem = ({ item: { user, presence } }: { item: Member }) => {
    const chosen = recipient === user.jid || !!picked?.[user.jid];
    const icons = picked ? CHECKBOX : RADIO;
    const status = user.status?.value;
    const dot = <FontIcon name="circle" size={12} color={BRIGHT.includes(presence) ? ONLINE : OFFLINE} />;
    return (
      <PersonRow user={user} theme={theme} role={icons.role} checked={chosen} mark={dot} onPress={(event) => handlePress(user.jid, event)}>
        <View style={styles.state}>
          <Text numberOfLines={1} style={[styles.text, status !== undefined && { color: statusColors[status] }]}>
            {status}
          </Text>
          <Text numberOfLines={1} style={styles.text}>
            {user.notes}
          </Text>
        </View>
        <SvgUri width={20} height={20} svgXmlData={chosen ? icons.on() : icons.off()} />
      </PersonRow>
    );
  };
  return (
    <FlatList
      data={shown}
      keyExtractor={({ user }) => user.jid}
      renderItem={renderItem}
      extraData={picked}
      initialNumToRender={20}
      keyboardShouldPersistTaps="always"
      style={styles.list}
    />
  );
};

const styles = StyleSheet.create({
  list: { flexGrow: 0 },
  state: { flexShrink: 1, maxWidth: '45%', alignItems: 'flex-end' },
  text: { color: fontColor.SECONDARY, fontFamily: font.REGULAR, fontSize: 14 },
});
