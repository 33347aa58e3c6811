/*
 * Updates the notification settings by merging the changed fields into the stored record.
 */
import { NotificationConfigActions, type NotificationConfig } from '../data/alerts/notificationConfig';
import { dispatch, state } from '../store/access';

export type Category = keyof NotificationConfig['categories'];

/** The whole record is kept, whatever has changed in it. */
export const change = (fields: Partial<NotificationConfig>) =>
  dispatch(NotificationConfigActions.update({ ...state().notificationConfig, ...fields }));
/**
 * `change` merges only the top level, so the other categories must be copied here or they would be
 * lost.
 */
export const changeCategory = (category: Category, value: number) =>
  change({ categories: { ...state().notificationConfig.categories, [category]: value } });
