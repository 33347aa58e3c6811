/*
 * Draws a list of devices, for Bluetooth and audio alike, with an optional action hidden behind
 * the end of each row. `DeviceList` decides per device whether the row is wrapped in a
 * `SlideOption`. The sliding lives outside React's state: `createSlide` adds two animated values,
 * a resting place and the finger's movement, and the sum shifts the panel. Moving a row thus needs
 * no render.
 */
import { useState, type ReactElement, type ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { Animated, FlatList, PanResponder, StyleSheet, Text, View } from 'react-native';
import { CommonIcons } from '../../icons/common';
import { nativeDriver } from '../../platform/animation';
import { isRightToLeft } from '../../platform/direction';
import { HorizontalRule } from '../../ui/HorizontalRule';
import { SvgUri } from '../../ui/SvgUri';
import { Touch } from '../../ui/Touch';
import { centeredRow, cover, font, fontColor, MOVING_RETENTION, textBaseSize } from '../../ui/styles';

type ListedDevice = { name?: string; address: string; type?: number; rssi?: number; isSink?: boolean };

const OPEN_DELTA = 50;
/** The speaker and the microphone of the phone itself. */
const BUILT_IN = new Set<number | undefined>([2, 15]);

/** Strength in dBm → how many of a hundred the four bars show. */
const LEVELS: [above: number, level: number][] = [
  [-50, 100],
  [-75, 75],
  [-85, 50],
  [-Infinity, 25],
];
/**
 * The bounds are exclusive: -50 is not above -50 and gives 75, and -85 gives 25. Zero is caught
 * first, as it would otherwise pass for the strongest signal.
 */
const levelOf = (rssi: number) => (rssi === 0 ? 0 : (LEVELS.find(([above]) => rssi > above)?.[1] ?? 25));

/**
 * The type is part of the key, so entries that share an address but differ in type stay apart.
 */
export const getDeviceKey = ({ type, address }: ListedDevice) => `${type}:${address}`;

const createSlide = () => {
  // Turns the signs round for right-to-left layouts, where the end of a row is on the left and the
  // panel opens with a positive shift.
  const direction = isRightToLeft() ? -1 : 1;
  const [base, moved] = [new Animated.Value(0), new Animated.Value(0)];
  // The gesture is taken on its way, and counts from there on.
  let taken = 0;
  const settle = () => Animated.spring(moved, { toValue: 0, useNativeDriver: nativeDriver }).start();
  const { panHandlers } = PanResponder.create({
    onMoveShouldSetPanResponder: (_, { dx }) => {
      taken = dx;
      // Shorter movements are left to the row and the list, so a tap or a slightly slanted scroll
      // does not draw the panel in.
      return Math.abs(dx) > OPEN_DELTA;
    },
    // `PanResponder` counts `dx` from zero again after the grant, so `taken` keeps the way before
    // it. Drawn left by 51, `base` becomes -100; drawn right, it becomes 100, which lies outside
    // the row.
    onPanResponderGrant: () => base.setValue(2 * OPEN_DELTA * Math.sign(taken)),
    onPanResponderMove: (_, { dx }) => moved.setValue(taken + dx),
    // From left to right, a total of -80 is beyond -50, so the panel stays at -100 - 80 = -180.
    // Drawn back to -20, `moved` springs to 0 and the panel rests at -100. After a pull to the
    // right it rests at 100, out of sight.
    onPanResponderRelease: (_, { dx }) => void ((taken + dx) * direction >= -OPEN_DELTA && settle()),
    onPanResponderTerminate: () => settle(),
  });
  return { panHandlers, offset: Animated.add(base, moved), open: () => base.setValue(-2 * OPEN_DELTA * direction) };
};

/** A row whose action comes in from its end when a finger draws it there, or when the keyboard reaches it. */
const SlideOption = ({ text, onPress, children }: { text: string; onPress: () => void; children: ReactNode }) => {
  // Passed as an initializer, `createSlide` runs once per row, so position and gesture survive
  // later renders.
  const [{ panHandlers, offset, open }] = useState(createSlide);
  return (
    <View style={styles.slide} {...panHandlers}>
      {children}
      <Animated.View onFocus={open} style={[styles.panel, { transform: [{ translateX: offset }] }]}>
        <Touch onPress={onPress} pressRetentionOffset={MOVING_RETENTION} style={styles.action}>
          <Text style={styles.actionText}>{text}</Text>
        </Touch>
      </Animated.View>
    </View>
  );
};

const DeviceRow = ({ device, onPress }: { device: ListedDevice; onPress?: () => void }) => {
  const { t } = useTranslation();
  // The default applies only to an undefined name; an empty one is shown as it is.
  const { name = t('device:unnamed'), address, rssi } = device;
  return (
    <Touch onPress={onPress} style={styles.row}>
      <View style={styles.texts}>
        <Text style={styles.name}>{name}</Text>
        {address ? <Text style={styles.address}>{address}</Text> : null}
      </View>
      {rssi !== undefined && <SvgUri width={24} height={24} svgXmlData={CommonIcons.signalStrength(levelOf(rssi))} />}
      <HorizontalRule />
    </Touch>
  );
};

type Properties<Device> = {
  devices: readonly Device[];
  onPress?: (device: Device) => void;
  /** What can be done with a device, behind its row. */
  action?: { text: string; onPress: (device: Device) => void };
  header?: ReactElement;
  footer?: ReactElement;
  /** Keeps the last row clear of what lies over the list. */
  room?: number;
};

export const DeviceList = <Device extends ListedDevice>({ devices, onPress, action, header, footer, room }: Properties<Device>) => {
  const { t } = useTranslation();
  return (
    <FlatList
      data={devices}
      // A headset is there twice, to hear and to speak.
      keyExtractor={(device) => `${getDeviceKey(device)} ${device.isSink}`}
      renderItem={({ item: device }) => {
        const row = <DeviceRow device={device} onPress={onPress && (() => onPress(device))} />;
        // A device without a type is not in the set and so gets the action.
        if (!action || BUILT_IN.has(device.type)) return row;
        return (
          <SlideOption text={action.text} onPress={() => action.onPress(device)}>
            {row}
          </SlideOption>
        );
      }}
      ListHeaderComponent={header}
      ListFooterComponent={footer}
      ListEmptyComponent={<Text style={styles.none}>{t('bluetooth:noDevices')}</Text>}
      contentContainerStyle={{ paddingBottom: room }}
    />
  );
};

/**
 * The panel starts one full width past the end of the row, and `overflow: 'hidden'` on the slide
 * keeps it unseen until it is shifted in.
 */
const styles = StyleSheet.create({
  slide: { overflow: 'hidden' },
  panel: { ...cover, start: '100%', end: '-100%' },
  row: { ...centeredRow, gap: 15, minHeight: 60, paddingHorizontal: 15, paddingVertical: 8 },
  texts: { flex: 1 },
  name: { color: fontColor.PRIMARY, ...font.REGULAR, fontSize: textBaseSize },
  address: { color: fontColor.SECONDARY, ...font.REGULAR, fontSize: 14 },
  none: { padding: 15, color: fontColor.SECONDARY, ...font.ITALIC, fontSize: textBaseSize },
  action: { flex: 1, justifyContent: 'center', paddingHorizontal: 15, backgroundColor: '#f44e51' },
  actionText: { color: '#000', ...font.BOLD, fontSize: textBaseSize },
});
