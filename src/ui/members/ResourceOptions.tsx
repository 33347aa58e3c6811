/*
 * Lists the devices of the active set that have a position, and reports the full jid of the one
 * that is tapped. The path runs from the store through two steps: first the devices are filtered
 * and sorted, then narrowed by the search text. Both steps are memoized apart, so typing repeats
 * only the second. Rows and footer use the same narrowed list, so the count agrees with what can
 * be scrolled through.
 */
import { memo, useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { FlatList, StyleSheet, Text, View } from 'react-native';
import { getAlias } from '../../core/alias';
import { isFound, naturalSort } from '../../core/utils';
import { activeGroupResources, type UserResource } from '../../data/positions/selectors';
import { resourceMarkerIcon } from '../../icons/locationMarkers';
import { inOneLine, readable } from '../../platform/longText';
import { useSelect } from '../../store/hooks';
import { centeredRow, font, fontColor, textBaseSize } from '../styles';
import { SvgUri } from '../SvgUri';
import { TableFooter, useTableFooter } from '../TableFooter';
import { useRowsClearOfTalk } from '../talkButton';
import { Touch } from '../Touch';
import { DeviceIcon } from './DeviceIcon';

/**
 * A resource whose full jid is known. The check isPlaced narrows to this type, so list keys and
 * presses can rely on the jid.
 */
type Device = UserResource & { full_jid: string };
type RowProps = { device: Device; onPress: (fullJid: string) => void };

/**
 * Memoized, so a row whose device and onPress stay the same need not be drawn again when the
 * search changes the list.
 */
const DeviceRow = memo(({ device, onPress }: RowProps) => {
  // A full jid is the person's jid, a slash and the resource. Another device of mine has a
  // different resource, so it is sorted among my own but not marked as this one.
  const isThis = useSelect(({ me, myResource }) => device.full_jid === `${me}/${myResource}`);
  const { status, notes } = device.user;
  // The colour of the status comes last in the style list and so replaces the usual one; without a
  // colour the usual one stays.
  return (
    <Touch onPress={() => onPress(device.full_jid)} style={styles.row}>
      <View style={styles.icons}>
        <SvgUri width={26} height={26} svgXmlData={resourceMarkerIcon(device, isThis, true)} />
        <DeviceIcon device={device} />
      </View>
      <View style={styles.names}>
        <Text numberOfLines={1} style={styles.alias}>
          {getAlias(device)}
        </Text>
        <Text numberOfLines={1} style={styles.detail}>
          {device.username}
        </Text>
      </View>
      <View style={styles.extras}>
        <Text numberOfLines={1} style={[styles.detail, status?.color ? { color: status.color } : undefined]}>
          {status?.value && inOneLine(status.value)}
        </Text>
        <Text numberOfLines={1} style={styles.detail}>
          {notes && readable(notes)}
        </Text>
      </View>
    </Touch>
  );
});
DeviceRow.displayName = 'DeviceRow';

/** A coordinate of exactly 0 is none. */
const isPlaced = (device: UserResource): device is Device => !!device.full_jid && !!Number(device.lat) && !!Number(device.lon);

/** Chooses one of the devices in the active set that are on the map, my own first. */
export const ResourceOptions = ({ search, onPress }: { search: string; onPress: (fullJid: string) => void }) => {
  const { t } = useTranslation();
  const me = useSelect((state) => state.me);
  const resources = useSelect(activeGroupResources);
  const placed = useMemo(() => {
    // A missing coordinate is dropped like a 0: Number(undefined) is NaN, which counts as false.
    // The filter also makes a new array, so the sorting below does not reorder anything in the
    // store.
    const devices = Object.values(resources).filter(isPlaced);
    // My own devices get 0, others 1.
    const order = (device: Device) => (device.user.jid === me ? 0 : 1);
    // For mine against another's, 0 - 1 = -1 puts mine first. Within one group the difference is
    // 0, so the comparison falls through to the aliases, where upper and lower case count alike.
    return devices.sort((a, b) => order(a) - order(b) || naturalSort(getAlias(a).toLowerCase(), getAlias(b).toLowerCase()));
  }, [resources, me]);
  const room = useRowsClearOfTalk();
  // The last row has to clear both the talk button and the footer, so the larger of the two
  // paddings is used. It is set after room is spread into the style, or it would be overwritten.
  const paddingBottom = Math.max(room.paddingBottom, useTableFooter());
  // Looks at alias and username, and keeps the sorted order.
  const shown = useMemo(() => placed.filter((device) => isFound(search, getAlias(device), device.username)), [placed, search]);

  return (
    <View style={styles.fill}>
      <FlatList
        data={shown}
        keyExtractor={(device) => device.full_jid}
        renderItem={({ item }) => <DeviceRow device={item} onPress={onPress} />}
        initialNumToRender={20}
        maxToRenderPerBatch={10}
        keyboardShouldPersistTaps="always"
        contentContainerStyle={{ ...room, paddingBottom }}
      />
      <TableFooter label={t('common:msg:user:count', { count: shown.length })} />
    </View>
  );
};

/**
 * Names and extras share the width left by the icons at 3 to 2.
 */
const styles = StyleSheet.create({
  fill: { flex: 1 },
  row: { ...centeredRow, gap: 10, minHeight: 66, paddingHorizontal: 10, borderBottomWidth: StyleSheet.hairlineWidth, borderColor: '#555' },
  icons: { alignItems: 'center', gap: 2 },
  names: { flex: 3 },
  extras: { flex: 2, alignItems: 'flex-end' },
  alias: { color: fontColor.PRIMARY, ...font.REGULAR, fontSize: 18 },
  detail: { color: fontColor.SECONDARY, ...font.REGULAR, fontSize: textBaseSize - 2 },
});
