import { useTranslation } from 'react-i18next';
import { flashMessage } from '../core/flashMessage';
import { dispatch } from '../store/access';
import { useSelect } from '../store/hooks';
import { changeMe, flashFailure } from './changeMe';
import { TextInputModal } from './TextInputModal';

type Properties = { visible: boolean; onRequestClose: () => void };

const save = (fields: { alias: string } | { notes: string }, done: string) =>
  void dispatch(changeMe(fields, (reply) => (reply?.success ? flashMessage(done) : flashFailure(reply))));

export const EditAliasModal = (window: Properties) => {
  const { t } = useTranslation();
  const theme = useSelect((state) => state.theme);
  const alias = useSelect(({ users, me }) => users[me]?.alias);
  const submit = (text: string) => {
    const newAlias = text.trim();
    save({ alias: newAlias }, t('mobile:aliasChangedSuccess', { newAlias }));
  };
  return <TextInputModal {...window} theme={theme} label={t('common:labels:alias')} defaultValue={alias} onSubmit={submit} />;
};

const NOTES_LENGTH = 99;

export const EditNotesModal = (window: Properties) => {
  const { t } = useTranslation();
  const theme = useSelect((state) => state.theme);
  const notes = useSelect(({ users, me }) => users[me]?.notes);
  const field = useSelect(({ depts, defaultDept }) =>
    depts[defaultDept]?.userprofile_extraparams?.find(({ prettykeyname }) => prettykeyname === 'Notes'),
  );
  return (
    <TextInputModal
      {...window}
      theme={theme}
      label={t('common:labels:notes')}
      defaultValue={notes}
      // A department that names the field without a length sets no limit.
      maxLength={field ? field.valuedefn?.maxlength : NOTES_LENGTH}
      multiline
      onSubmit={(text) => save({ notes: text }, t('mobile:notesUpdated'))}
    />
  );
};
