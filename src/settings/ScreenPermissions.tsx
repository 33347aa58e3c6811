/*
 * Lists the Android permissions that matter on this API level and lets the user change each one. A
 * row key picked from `LEVELS` leads to an entry of `CONFIGURATION`, whose permission string
 * decides which platform call checks or requests it. The screen holds no status of its own making:
 * a tap runs `change`, and afterwards all statuses are read again. The same reading happens on
 * mount and when the app becomes active, since a permission can also change outside the app.
 */
import type { TFunction } from 'i18next';
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import { isFound } from '../core/utils';
import { AppState } from '../platform/appState';
import {
  androidApiLevel,
  checkIgnoreBatteryOptimizations,
  checkNotifications,
  checkPermission,
  openBatterySettings,
  Permissions,
  requestIgnoreBatteryOptimizations,
  requestNotifications,
  requestPermission,
  type PermissionStatus,
} from '../platform/permissions';
import { FlatListWithFilter } from '../ui/FlatListWithFilter';
import { HorizontalRule } from '../ui/HorizontalRule';
import { ScreenHeader } from '../ui/ScreenHeader';
import { SettingToggle } from '../ui/SettingToggle';
import { offerSettings, openSettings } from '../ui/offerSettings';
import { useRowsClearOfTalk } from '../ui/talkButton';

/**
 * These two strings travel in the `permission` field like real Android permissions, but they are
 * only markers. `check`, `request` and `change` compare against them to pick a dedicated call, so
 * they must not reach `checkPermission` or `requestPermission`.
 */
const NOTIFICATIONS = 'QM_NOTIFICATIONS';
const BATTERY = 'QM_BATTERY_SETTINGS';

const CONFIGURATION = {
  notifications: {
    name: 'settings:menu:notifications',
    description: 'mobile:permissions:notificationsGrant',
    permission: NOTIFICATIONS,
  },
  location: {
    name: 'common:labels:locationTracking',
    description: 'mobile:permissions:locationGrant',
    permission: Permissions.ACCESS_FINE_LOCATION,
  },
  backgroundLocation: {
    name: 'common:labels:backgroundLocation',
    description: 'mobile:permissions:backgroundLocationGrant',
    permission: Permissions.ACCESS_BACKGROUND_LOCATION,
  },
  microphone: {
    name: 'common:labels:microphone',
    description: 'mobile:permissions:microphoneGrant',
    permission: Permissions.RECORD_AUDIO,
  },
  camera: { name: 'common:labels:camera', description: 'mobile:permissions:cameraGrant', permission: Permissions.CAMERA },
  files: { name: 'common:labels:files', description: 'mobile:permissions:filesGrant', permission: Permissions.READ_EXTERNAL_STORAGE },
  bluetooth: {
    name: 'mobile:permissions:bluetooth',
    description: 'mobile:permissions:bluetoothGrant',
    permission: Permissions.BLUETOOTH_SCAN,
  },
  devices: {
    name: 'mobile:permissions:devices',
    description: 'mobile:permissions:devicesGrant',
    permission: Permissions.BLUETOOTH_CONNECT,
  },
  battery: { name: 'mobile:permissions:battery', description: 'mobile:permissions:batteryGrant', permission: BATTERY },
  mediaLocation: {
    name: 'mobile:permissions:mediaLocation',
    description: 'mobile:permissions:mediaLocationGrant',
    permission: Permissions.ACCESS_MEDIA_LOCATION,
  },
} as const;
type Key = keyof typeof CONFIGURATION;
/**
 * A key may be missing, before the first reading or when its check was unavailable. The row then
 * shows as switched off, because only 'granted' counts as on.
 */
type Statuses = Partial<Record<Key, PermissionStatus>>;

/**
 * Must stay sorted from the highest `from` to the lowest, because `orderFor` takes the first entry
 * that is not above the level. Level 32 skips 33 and gets the list from 31; level 28 falls through
 * to 0. The entry for 0 is what lets the non-null assertion in `orderFor` hold for ordinary
 * levels.
 */
const LEVELS: { from: number; order: Key[] }[] = [
  {
    from: 33,
    order: ['battery', 'notifications', 'location', 'backgroundLocation', 'microphone', 'camera', 'bluetooth', 'devices', 'mediaLocation'],
  },
  {
    from: 31,
    order: ['battery', 'location', 'backgroundLocation', 'microphone', 'camera', 'files', 'bluetooth', 'devices', 'mediaLocation'],
  },
  { from: 29, order: ['battery', 'location', 'backgroundLocation', 'microphone', 'camera', 'files', 'mediaLocation'] },
  { from: 0, order: ['battery', 'location', 'microphone', 'camera', 'files'] },
];
/** What this version of Android asks its user for. */
export const orderFor = (level: number) => LEVELS.find(({ from }) => from <= level)!.order;
/**
 * The API level cannot change while the app runs, so the list is picked once and keeps its
 * identity over all renders.
 */
const ORDER = orderFor(androidApiLevel);

const check = (permission: string) => {
  if (permission === BATTERY) return checkIgnoreBatteryOptimizations();
  return permission === NOTIFICATIONS ? checkNotifications() : checkPermission(permission);
};
/**
 * `BATTERY` has no branch here: `change` hands it to `changeBattery` before a request is made.
 */
const request = (permission: string) => (permission === NOTIFICATIONS ? requestNotifications() : requestPermission(permission));

/** What could be found out: a check that fails says nothing about its permission. */
const readAll = async (): Promise<Statuses> => {
  // The checks run side by side, and each result is paired with its key so that
  // `Object.fromEntries` can build the record.
  const statuses = await Promise.all(ORDER.map(async (key) => [key, await check(CONFIGURATION[key].permission)] as const));
  return Object.fromEntries(statuses.filter(([, status]) => status !== 'unavailable'));
};

/** The statuses of all rows, read again when the user comes back from the system's settings. */
const useStatuses = () => {
  const [statuses, setStatuses] = useState<Statuses>({});
  // Merges instead of replacing: `readAll` leaves out what was unavailable, so a row keeps its
  // last known status when a later check gives no answer.
  const refresh = () => readAll().then((found) => setStatuses((current) => ({ ...current, ...found })));
  useEffect(() => {
    void refresh();
    let last = AppState.current();
    const listener = AppState.add((state) => {
      // Only the change into 'active' counts. `last` is a plain variable of this effect, as
      // remembering the previous state needs no render.
      if (state === 'active' && last !== 'active') void refresh();
      last = state;
    });
    return listener.remove;
  }, []);
  return { statuses, refresh };
};

/** The app can neither give a permission back nor ask for it once more; the system's settings can. */
const explain = (status: PermissionStatus, name: string, t: TFunction) => {
  const title = t('common:nouns:note');
  // A granted permission gets the text about removal and a blocked one the default text. Any other
  // status goes straight to the settings without a question.
  if (status === 'granted') offerSettings(title, name, t, t('mobile:permissions:alertBodyRemove'));
  else if (status === 'blocked') offerSettings(title, name, t);
  else openSettings();
};

const changeBattery = async () => {
  // An exemption already given can only be changed in the system's own screen, hence the two ways.
  // A failure to open that screen is swallowed, so the refresh after `change` still runs.
  if ((await checkIgnoreBatteryOptimizations()) === 'granted') await openBatterySettings().catch(() => undefined);
  else await requestIgnoreBatteryOptimizations();
};

const change = async (permission: string, name: string, t: TFunction) => {
  if (permission === BATTERY) return changeBattery();
  const status = await check(permission);
  // Only 'denied' can still be asked for in the app. The status is read afresh here, as the one on
  // the screen may be out of date.
  if (status !== 'denied') return explain(status, name, t);
  const answer = await request(permission);
  // A plain refusal needs no more words, since the next tap can ask again. Once the answer is
  // 'blocked', the settings are the way left.
  if (answer === 'blocked') explain(answer, name, t);
};

/** What the device lets the app do, and the way to change it. */
export const ScreenPermissions = ({ onPressBack }: { onPressBack: () => void }) => {
  const { t } = useTranslation();
  const { statuses, refresh } = useStatuses();

  // The search runs over the translated texts, so it matches what the user reads and not the keys.
  const contains = (key: Key, search: string) => {
    const { name, description } = CONFIGURATION[key];
    return isFound(search, t(name), t(description));
  };
  const renderItem = ({ item: key }: { item: Key }) => {
    const { name, description, permission } = CONFIGURATION[key];
    // The switch does not flip by itself: it follows `statuses`, which `refresh` updates once the
    // change is through. After a refusal it therefore stays off.
    const toggle = () => void change(permission, t(name), t).then(refresh);
    return (
      <View>
        <SettingToggle label={t(name)} description={t(description)} isEnabled={statuses[key] === 'granted'} toggleSwitch={toggle} />
        <HorizontalRule />
      </View>
    );
  };
  // `data` is the same array on every render, so `extraData` is what tells the list to draw its
  // rows again when a status arrives.
  return (
    <View style={styles.page}>
      <ScreenHeader label={t('settings:menu:devicePermissions')} onPressBack={onPressBack} />
      <FlatListWithFilter
        data={ORDER}
        filterFn={contains}
        keyExtractor={(key) => key}
        renderItem={renderItem}
        extraData={statuses}
        contentContainerStyle={useRowsClearOfTalk()}
        initialNumToRender={10}
        maxToRenderPerBatch={10}
      />
    </View>
  );
};

const styles = StyleSheet.create({ page: { flex: 1 } });
