/*
 * Shows the possible orders as radio options, with the one from the store marked, and writes the
 * chosen value back to the store.
 */
import { setFileSortType } from '../data/files/slices';
import { showModal } from '../data/view/slices';
import { i18n } from '../i18n';
import { CommonIcons } from '../icons/common';
import { dispatch, state } from '../store/access';

/**
 * The values are what the store holds as fileSortType, so changing one here would leave a stored
 * choice unmarked.
 */
const ORDERS = [
  { value: 'alpha', text: 'mobile:sortAlphabet', icon: CommonIcons.azSortIcon },
  { value: 'alpha-desc', text: 'mobile:sortAlphabetRev', icon: CommonIcons.zaSortIcon },
  { value: 'date-desc', text: 'mobile:sortByNewest', icon: CommonIcons.newToOldSort },
  { value: 'date', text: 'mobile:sortByOldest', icon: CommonIcons.oldToNewSort },
];

/** Asks in which order both file tabs list their files. */
export const chooseOrder = () => {
  const current = state().fileSortType;
  const options = ORDERS.map(({ value, text, icon }) => ({
    value,
    text: i18n.t(text),
    icon: icon(),
    radio: true,
    selected: value === current,
    // The double negation turns whatever dispatch gives back into the boolean that is returned.
    onSelect: () => !!dispatch(setFileSortType(value)),
  }));
  dispatch(showModal({ type: 'select', label: i18n.t('common:labels:sortBy'), value: '', options }));
};
