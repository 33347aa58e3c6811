/*
 * Provides two windows in which people edit their own alias and notes. Each fills a shared text
 * window with the present value from the store and passes the entered text to one common save. The
 * message that follows depends on the reply: done, refused, or still waiting.
 */
import { useTranslation } from 'react-i18next';
import { flashMessage } from '../core/flashMessage';
import { dispatch } from '../store/access';
import { useSelect } from '../store/hooks';
import { changeMe, flashFailure } from './changeMe';
import { TextInputModal } from './TextInputModal';

type Properties = { visible: boolean; onRequestClose: () => void };

/** Without an answer the change goes out later. */
const save = (fields: { alias: string } | { notes: string }, done: string, waiting: string) =>
  void dispatch(
    changeMe(fields, (reply) => {
      // The order matters: a reply without success is a refusal and goes to `flashFailure`, while
      // no reply at all is no failure and just brings the waiting message.
      if (reply?.success) flashMessage(done);
      else if (reply) flashFailure(reply);
      else flashMessage(waiting);
    }),
  );

const usePending = (label: 'alias' | 'notes') => {
  const { t } = useTranslation();
  return `${t(`common:labels:${label}`)}: ${t('common:labels:pending')}`;
};

export const EditAliasModal = (window: Properties) => {
  const { t } = useTranslation();
  const theme = useSelect((state) => state.theme);
  // Undefined while the own user is not in the store; the window then opens without a default
  // text.
  const alias = useSelect(({ users, me }) => users[me]?.alias);
  const pending = usePending('alias');
  const submit = (text: string) => {
    // Trimmed before both saving and telling, so the message names the alias as it was sent. Notes
    // are sent as entered.
    const newAlias = text.trim();
    save({ alias: newAlias }, t('mobile:aliasChangedSuccess', { newAlias }), pending);
  };
  return <TextInputModal {...window} theme={theme} label={t('common:labels:alias')} defaultValue={alias} onSubmit={submit} />;
};

/**
 * Holds where the default department is missing or has no field named Notes.
 */
const NOTES_LENGTH = 99;

export const EditNotesModal = (window: Properties) => {
  const { t } = useTranslation();
  const theme = useSelect((state) => state.theme);
  const notes = useSelect(({ users, me }) => users[me]?.notes);
  const pending = usePending('notes');
  // A field with a `maxlength` of 200 allows 200 characters; with no such field the limit is 99.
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
      onSubmit={(text) => save({ notes: text }, t('mobile:notesUpdated'), pending)}
    />
  );
};
