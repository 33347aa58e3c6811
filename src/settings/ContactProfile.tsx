/*
 * Shows name, email and mobile number as rows, with two ways of editing them. The fields in the
 * table share one input modal, whose submit sends the changed field alone. The mobile number needs
 * a country too, so its own page replaces this one until it closes.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { formatPhone } from '../core/phone';
import type { ModalMetadata } from '../data/view/modalMetadata';
import { showModal } from '../data/view/slices';
import { dispatch } from '../store/access';
import { useSelect } from '../store/hooks';
import { InputListItem } from '../ui/InputListItem';
import { isEmailValid } from '../ui/validators';
import { changeMe } from './changeMe';
import { ContactActiveMobile } from './ContactActiveMobile';
import { Page } from './Page';

/**
 * The extras of a field are spread last into the modal's data, so they add to the common settings
 * or override them. A plain text field needs none.
 */
const FIELDS: { field: 'firstName' | 'lastName' | 'email'; input?: Partial<ModalMetadata> }[] = [
  { field: 'firstName' },
  { field: 'lastName' },
  { field: 'email', input: { validators: [isEmailValid], keyboard: 'email-address' } },
];

/** What stays the same from shift to shift. */
export const ContactProfile = ({ onPressBack }: { onPressBack: () => void }) => {
  const { t } = useTranslation();
  const me = useSelect((state) => state.users[state.me]);
  const [isMobileOpen, setIsMobileOpen] = useState(false);
  if (isMobileOpen) return <ContactActiveMobile mobile={me?.mobile} onClose={() => setIsMobileOpen(false)} />;

  const row = (label: string, value: string | undefined, onPress: () => void) => (
    <InputListItem key={label} label={label} value={value || t('common:labels:unknown')} updateStateOnChange onPress={onPress} />
  );
  return (
    <Page label={t('settings:menu:contactProfile')} onPressBack={onPressBack}>
      {FIELDS.map(({ field, input }) => {
        const label = t(`common:labels:${field}`);
        // A missing field becomes an empty text, so submitting an empty input for it counts as
        // unchanged.
        const value = me?.[field] ?? '';
        const onSubmit = (text: string) => {
          // An unchanged text sends nothing. Clearing a filled field does count as a change and
          // sends an empty text.
          if (text !== value) void dispatch(changeMe({ [field]: text }));
          return true;
        };
        return row(label, value, () => dispatch(showModal({ type: 'input', label, value, clearText: true, onSubmit, ...input })));
      })}
      {row(t('common:labels:mobile'), me?.mobile && formatPhone(me.mobile), () => setIsMobileOpen(true))}
    </Page>
  );
};
