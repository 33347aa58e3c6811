/*
 * Switches between the settings menu and its pages by means of local state, not the route. The
 * route matters in two places: its query can name the page to start on, and it can name where to
 * go after the contact profile. `ENTRIES` drives both the menu and the lookup of the page to show,
 * so one entry is enough for both.
 */
import { useEffect, useState, type ComponentType } from 'react';
import { useTranslation } from 'react-i18next';
import { setRoute } from '../data/view/navigation';
import { readRoute, ROUTES } from '../data/view/route';
import { SettingsPage } from '../data/view/settingsPages';
import { setHideCommand } from '../data/view/slices';
import { dispatch, state } from '../store/access';
import { InputListItem } from '../ui/InputListItem';
import { ActiveProfile } from './ActiveProfile';
import { AdvancedSettings } from './AdvancedSettings';
import { ContactProfile } from './ContactProfile';
import { DeviceManager } from './device/DeviceManager';
import { Page } from './Page';
import { ScreenNotifications } from './ScreenNotifications';
import { Tracking } from './Tracking';

type Entry = { page: SettingsPage; Component: ComponentType<{ onPressBack: () => void }>; label: string };

/** In the order of the menu. */
const ENTRIES: Entry[] = [
  { page: SettingsPage.ACTIVE_PROFILE, Component: ActiveProfile, label: 'activeProfile' },
  { page: SettingsPage.CONTACT_PROFILE, Component: ContactProfile, label: 'contactProfile' },
  { page: SettingsPage.TRACKING, Component: Tracking, label: 'tracking' },
  { page: SettingsPage.DEVICES, Component: DeviceManager, label: 'device' },
  { page: SettingsPage.NOTIFICATIONS, Component: ScreenNotifications, label: 'notifications' },
  { page: SettingsPage.ADVANCED_SETTINGS, Component: AdvancedSettings, label: 'advancedTools' },
];

const query = () => readRoute(state().route).query;

/** The menu of the settings, or one of its pages in the same place. */
export const SettingsTab = () => {
  const { t } = useTranslation();
  // Read once, on mount. A missing or non-numeric `initialScreen` becomes NaN, which is falsy, and
  // gives the menu; so does a number that no entry has, because the lookup below then finds
  // nothing.
  const [page, setPage] = useState(() => Number(query().initialScreen) || SettingsPage.SETTINGS);

  useEffect(() => {
    dispatch(setHideCommand(true));
    return () => void dispatch(setHideCommand(false));
  }, []);

  const leave = () => {
    // `returnTo` counts only for the contact profile; the back button of the other pages leads to
    // the menu.
    const { returnTo } = query();
    if (page === SettingsPage.CONTACT_PROFILE && returnTo) dispatch(setRoute(returnTo));
    else setPage(SettingsPage.SETTINGS);
  };
  const shown = ENTRIES.find((entry) => entry.page === page);
  if (shown) return <shown.Component onPressBack={leave} />;
  return (
    <Page label={t('common:labels:settings')} onPressBack={() => dispatch(setRoute(ROUTES.groups))}>
      {ENTRIES.map((entry) => (
        <InputListItem
          key={entry.page}
          label={t(`settings:menu:${entry.label}`)}
          description={t(`settings:menu:${entry.label}Desc`)}
          onPress={() => setPage(entry.page)}
        />
      ))}
    </Page>
  );
};
