/*
 * Sets sound, vibration and, for each category, which news should notify me. Switches change the
 * configuration at once, while a category row first opens a list of choices and changes it on
 * selection. What the page shows comes from the store, so a change becomes visible once the store
 * has it.
 */
import { useTranslation } from 'react-i18next';
import { ContextReceiver, ContextReceiverTranslationsMap } from '../data/alerts/notificationConfig';
import { showModal } from '../data/view/slices';
import { dispatch, state } from '../store/access';
import { useSelect } from '../store/hooks';
import { InputListItem } from '../ui/InputListItem';
import { SettingToggle } from '../ui/SettingToggle';
import { change, changeCategory, type Category } from './changeNotifications';
import { Explanation } from './Explanation';
import { Page } from './Page';

const { All, None, Active, Private, PrivateAndActive } = ContextReceiver;
/**
 * The order here is the order in which the choices are listed.
 */
const OPTIONS = [All, None, Active, Private, PrivateAndActive];
/**
 * New groups can only be switched on or off as a whole, so they offer two choices instead of five.
 */
const CATEGORIES: { category: Category; options: number[] }[] = [
  { category: 'messages', options: OPTIONS },
  { category: 'files', options: OPTIONS },
  { category: 'newGroups', options: [All, None] },
];

/** What tells me about news, and about which. */
export const ScreenNotifications = ({ onPressBack }: { onPressBack: () => void }) => {
  const { t } = useTranslation();
  // The switches are drawn from these values, but on a press they negate what the store holds at
  // that moment. A press that comes before the next render therefore does not work from an
  // outdated value.
  const { sound, vibrate, categories } = useSelect((state) => state.notificationConfig);
  const say = (key: string) => t(`settings:notificationsSettings:${key}`);

  // The same modal serves all categories; the options passed in decide which rows it offers.
  const pick = (category: Category, options: number[]) => {
    const rows = options.map((value) => ({
      value,
      text: t(ContextReceiverTranslationsMap[value]),
      radio: true,
      // Each row carries its own value in its handler, so the selection needs no lookup
      // afterwards.
      onSelect: () => changeCategory(category, value),
    }));
    // The current value goes along so that the modal can tell which row is the chosen one.
    dispatch(showModal({ type: 'select', label: say(category), value: categories[category], options: rows }));
  };
  return (
    <Page label={t('settings:menu:notifications')} onPressBack={onPressBack}>
      <Explanation text={say('generalDescription')} />
      <SettingToggle
        label={t('mobile:sound')}
        description={say('soundDescription')}
        isEnabled={sound}
        toggleSwitch={() => change({ sound: !state().notificationConfig.sound })}
      />
      <SettingToggle
        label={t('mobile:vibrate')}
        isEnabled={vibrate}
        toggleSwitch={() => change({ vibrate: !state().notificationConfig.vibrate })}
      />
      <Explanation text={say('categoryDescription')} />
      {CATEGORIES.map(({ category, options }) => (
        <InputListItem
          key={category}
          label={say(category)}
          value={t(ContextReceiverTranslationsMap[categories[category]])}
          updateStateOnChange
          onPress={() => pick(category, options)}
        />
      ))}
    </Page>
  );
};
