/** The pages of the settings, as routes name them. */
export enum SettingsPage {
  SETTINGS,
  DEVICES,
  ACTIVE_PROFILE,
  CONTACT_PROFILE,
  TRACKING,
  NOTIFICATIONS,
  ADVANCED_SETTINGS,
}
