/*
 * Lists the devices of the active group's members and lets the user draw the trail of any of them
 * or follow one. Selectors turn affiliations, users and positions into one flat list of devices,
 * sorted by member and then by device, which the modal filters by the search text. Each press
 * dispatches straight to the store, and the new state returns through the whiteboardView prop, so
 * there is nothing to save or discard on closing.
 */
import { memo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { FlatList, StyleSheet, View } from 'react-native';
import { QM_WHITE } from '../../core/colors';
import { getDisplayName } from '../../core/jid';
import { isFound, naturalSort } from '../../core/utils';
import { toggleTrackingTrails, updateWhiteboardView } from '../../data/drawings/actions';
import type { WhiteboardView } from '../../data/drawings/slices';
import { resourcesByJid, type UserResource } from '../../data/positions/selectors';
import type { SetRecord } from '../../data/sets/types';
import { MapToolIcons } from '../../icons/mapTools';
import { MiddleText } from '../../platform/middleText';
import { dispatch } from '../../store/access';
import { createSelector } from '../../store/createSelector';
import { useSelect } from '../../store/hooks';
import { Search } from '../../ui/Inputs';
import { NoResults } from '../../ui/NoResults';
import { DeviceIcon } from '../../ui/members/DeviceIcon';
import { presenceIcon } from '../../ui/presenceIcon';
import { centeredRow, font, fontColor } from '../../ui/styles';
import { SvgUri } from '../../ui/SvgUri';
import { useRowsClearOfTalk } from '../../ui/talkButton';
import { Check, CHECK_WIDTH } from './Check';
import { WindowFrame } from './WindowFrame';

/** Not people of their own. */
const LEFT_OUT = new Set<string | undefined>(['owner', 'group']);

/**
 * The first active group decides who is listed. The selector works on three pieces of the store
 * and is itself the first input of memberDevices.
 */
const membersOf = createSelector(
  [(state) => state.affiliations[state.activeGroups[0]], (state) => state.users, (state) => state.me],
  (entries, users, me): SetRecord[] => {
    // Without affiliations for the group, the list consists of the user alone.
    const jids = entries ? entries.flatMap(({ user, affiliation }) => (LEFT_OUT.has(affiliation) ? [] : user)) : [me];
    // The Set drops a jid that occurs twice, and a jid without a user record vanishes, since
    // flatMap flattens the empty array away. The result is a new array, so the sort below does not
    // touch the store.
    const members = [...new Set(jids)].flatMap((jid) => users[jid] ?? []);
    // Gives 1 or 0 so that it can be subtracted: if a is the user, 0 - 1 is negative and a comes
    // first. Names decide only when the difference is 0.
    const isMine = ({ jid }: SetRecord) => Number(jid === me);
    return members.sort((a, b) => isMine(b) - isMine(a) || naturalSort(getDisplayName(a), getDisplayName(b)));
  },
);

/**
 * Used in the same way, to put a member's online devices before the others; equal ones are ordered
 * by id.
 */
const isOnline = ({ presence }: UserResource) => Number(presence === 'online');

/** Several devices of one person are told apart by their numbers. */
const numbered = <Row,>(rows: Row[]) => rows.map((row, index) => ({ ...row, number: rows.length > 1 ? ` ${index + 1}` : '' }));

/** The devices of the members, each member's together. */
const memberDevices = createSelector([membersOf, resourcesByJid], (members, devices) =>
  members.flatMap(({ jid }) =>
    numbered(
      Object.entries(devices[jid] ?? {})
        .map(([id, device]) => ({ id, device }))
        .sort((a, b) => isOnline(b.device) - isOnline(a.device) || naturalSort(a.id, b.id)),
    ),
  ),
);
/**
 * Derived from the selector, so a field added to its rows reaches RowProps without a second
 * declaration. The number is given before the search filters, so filtering does not renumber the
 * devices.
 */
type Device = ReturnType<typeof memberDevices>[number];

/**
 * The fields are passed as separate props because memo compares them one by one. The selector
 * builds new row objects on each run, but a row whose device object and flags are the same is not
 * drawn again.
 */
type RowProps = Device & { mapJid: string; isTrailed: boolean; isFollowed: boolean };

/** People move all the time: only the row of whoever has moved is drawn again. */
const Row = memo(({ id, device, number, mapJid, isTrailed, isFollowed }: RowProps) => {
  const { t } = useTranslation();
  const { presence, user } = device;
  const name = getDisplayName(user);
  return (
    <View style={styles.row}>
      {presenceIcon(presence)}
      <DeviceIcon device={device} />
      <View style={styles.names}>
        <MiddleText style={styles.name}>{name}</MiddleText>
        <MiddleText style={styles.username}>{user.username}</MiddleText>
      </View>
      <Check label={`${t('wb:trail')}, ${name}${number}`} checked={isTrailed} onPress={() => dispatch(toggleTrackingTrails(mapJid, id))} />
      <Check
        role="radio"
        label={`${t('wb:follow')}, ${name}${number}`}
        checked={isFollowed}
        onPress={() => dispatch(updateWhiteboardView(mapJid, { trackedResource: isFollowed ? '' : id }))}
      />
    </View>
  );
});
// The arrow function handed to memo has no name of its own for React's developer tools to show.
Row.displayName = 'Row';

type Properties = {
  visible: boolean;
  /** The set whose map is changed, and how that map is seen. */
  mapJid: string;
  /**
   * May be missing; then no trail is drawn and nobody is followed.
   */
  whiteboardView?: WhiteboardView;
  onRequestClose: () => void;
};

/** Whose way the map draws, and whom it follows. Each press counts at once. */
export const UserTrackingModal = ({ visible, mapJid, whiteboardView, onRequestClose }: Properties) => {
  const { t } = useTranslation();
  const [search, setSearch] = useState('');
  const devices = useSelect(memberDevices);
  // Taken apart because the end padding is needed twice: the tool row and the list must share it,
  // or the two icons would not stand over their columns of checks.
  const { paddingEnd, paddingBottom } = useRowsClearOfTalk();
  // Trails are keyed by device id and the presence of the key alone counts, so several can be on.
  // The followed device is a single id, so following another replaces it, and pressing the
  // followed one again clears it.
  const { trackingTrails = {}, trackedResource } = whiteboardView ?? {};
  return (
    <WindowFrame visible={visible} title={t('wb:trackUsers')} confirmColor={QM_WHITE} onClose={onRequestClose}>
      <View style={[styles.tools, { paddingEnd }]}>
        <View style={styles.search}>
          <Search value={search} onChange={setSearch} placeholder={t('common:labels:search')} />
        </View>
        {[MapToolIcons.trailsIcon(), MapToolIcons.trackUserIcon()].map((icon, key) => (
          <View key={key} style={styles.column}>
            <SvgUri width={28} height={28} svgXmlData={icon} />
          </View>
        ))}
      </View>
      <FlatList
        data={search ? devices.filter(({ device: { user } }) => isFound(search, user.alias, user.username)) : devices}
        extraData={whiteboardView}
        keyExtractor={({ id }) => id}
        renderItem={({ item }) => (
          <Row {...item} mapJid={mapJid} isTrailed={item.id in trackingTrails} isFollowed={trackedResource === item.id} />
        )}
        ListEmptyComponent={NoResults}
        keyboardShouldPersistTaps="handled"
        contentContainerStyle={{ paddingEnd, paddingBottom }}
      />
    </WindowFrame>
  );
};

/**
 * Shared by the rows and the icon columns: CHECK_WIDTH plus one gap is the step from one check to
 * the next.
 */
const GAP = 6;

const styles = StyleSheet.create({
  tools: { ...centeredRow, minHeight: 52, paddingVertical: 4, paddingStart: 10 },
  search: { flex: 1 },
  column: { width: CHECK_WIDTH + GAP, alignItems: 'center' },
  row: { ...centeredRow, gap: GAP, minHeight: 50, paddingStart: 12, borderBottomWidth: StyleSheet.hairlineWidth, borderColor: '#555' },
  names: { flex: 1, minWidth: 0, paddingHorizontal: GAP },
  name: { color: QM_WHITE, ...font.BOLD, fontSize: 16 },
  username: { color: fontColor.SECONDARY, ...font.REGULAR, fontSize: 13 },
});
