/*
 * Lets the user pick one of the statuses that the default department offers. The options come from
 * the store, are sorted here, and the choice goes out through `changeMe`. The window closes at
 * once, without waiting for the reply; a message appears later if the change succeeded.
 */
import { useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { flashMessage } from '../core/flashMessage';
import { naturalSort } from '../core/utils';
import type { StatusOption } from '../data/sets/types';
import { dispatch } from '../store/access';
import { useSelect } from '../store/hooks';
import { changeMe } from './changeMe';
import { Choice } from './Choice';
import { ChoiceWindow } from './ChoiceWindow';

/**
 * Each comparison that yields 0 hands over to the next. Orders 1 and 2 give -1 and settle it; two
 * options without an order tie at 0 and are sorted by value, then by id.
 */
const byOrder = (a: StatusOption, b: StatusOption) =>
  (a.order ?? 0) - (b.order ?? 0) || naturalSort(a.value, b.value) || (a.id ?? 0) - (b.id ?? 0);

/** Offers the statuses of my department. */
export const SetStatusModal = ({ visible, onRequestClose }: { visible: boolean; onRequestClose: () => void }) => {
  const { t } = useTranslation();
  const given = useSelect(({ depts, defaultDept }) => depts[defaultDept]?.statusOptions);
  // `sort` works in place, so the copy keeps the array in the store untouched.
  const options = useMemo(() => [...(given ?? [])].sort(byOrder), [given]);
  const current = useSelect(({ users, me }) => users[me]?.status?.value || '');

  const choose = ({ value, color }: StatusOption) => {
    const done = t('common:msg:updateSuccess', { name: t('common:labels:status') });
    void dispatch(changeMe({ status: value ? { value, color } : null }, (reply) => reply?.success && flashMessage(done)));
    onRequestClose();
  };
  return (
    <ChoiceWindow title={t('wb:setStatus')} visible={visible} onRequestClose={onRequestClose}>
      {options.map((option) => (
        <Choice
          key={`${option.id} ${option.value}`}
          text={option.value || t('common:labels:notSet')}
          color={option.color}
          isChosen={option.value === current}
          onPress={() => choose(option)}
        />
      ))}
    </ChoiceWindow>
  );
};
