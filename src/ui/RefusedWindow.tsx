import { useTranslation } from 'react-i18next';
import { useSelect } from '../store/hooks';
import type { Refused } from './applyTeamList';
import { SelectModal } from './SelectModal';

/** Tells whom the server did not let into a set. */
export const RefusedWindow = ({ refused, onClose }: { refused: Refused; onClose: () => void }) => {
  const { t } = useTranslation();
  const theme = useSelect((current) => current.theme);
  return <SelectModal confirm theme={theme} prompt={t('common:err:usersNotAdded', refused)} onRequestClose={onClose} />;
};
