/*
 * Shows a menu of device settings and, once a row is pressed, the chosen screen in place of that
 * menu. The rows come from a list built as the module loads, whose audio part depends on the
 * Android version. The pressed entry is kept in state, and its screen stays until it calls one of
 * the two callbacks it gets; both lead back to the menu.
 */
import { useState, type ComponentType } from 'react';
import { useTranslation } from 'react-i18next';
import { androidApiLevel } from '../../platform/permissions';
import { InputListItem } from '../../ui/InputListItem';
import { Page } from '../Page';
import { ScreenPermissions } from '../ScreenPermissions';
import { AudioSettings, type Role } from './AudioSettings';
import { LanguageScreen } from './LanguageScreen';
import { PttDeviceManager } from './PttDeviceManager';
import { ScreenSettings } from './ScreenSettings';

type Entry = { label: string; Component: ComponentType<{ onClose: () => void; onPressBack: () => void }> };

const audio = (label: string, role: Role): Entry => {
  // Made while the module loads and not during a render: a function created anew at each render
  // would be a new component type to React, which would then remount the open screen and lose its
  // state.
  const Audio = ({ onClose }: { onClose: () => void }) => <AudioSettings role={role} onClose={onClose} />;
  return { label, Component: Audio };
};

const ENTRIES: Entry[] = [
  // Since Android 12 one device serves a conversation.
  ...(androidApiLevel >= 31 ? [audio('audio', 'communication')] : [audio('audioInput', 'input'), audio('audioOutput', 'output')]),
  { label: 'ptt', Component: PttDeviceManager },
  { label: 'devicePermissions', Component: ScreenPermissions },
  { label: 'screen', Component: ScreenSettings },
  { label: 'language', Component: LanguageScreen },
];

/** What has to do with the phone and what is connected to it. */
export const DeviceManager = ({ onPressBack }: { onPressBack: () => void }) => {
  const { t } = useTranslation();
  // Holds the entry and not its bare component: a function handed to the setter would be called as
  // an updater instead of being stored.
  const [open, setOpen] = useState<Entry>();
  const close = () => setOpen(undefined);
  if (open) return <open.Component onClose={close} onPressBack={close} />;
  return (
    <Page label={t('settings:menu:device')} onPressBack={onPressBack}>
      {ENTRIES.map((entry) => (
        <InputListItem
          key={entry.label}
          label={t(`settings:menu:${entry.label}`)}
          description={t(`settings:menu:${entry.label}Desc`)}
          onPress={() => setOpen(entry)}
        />
      ))}
    </Page>
  );
};
