/*
 * Takes one file from the device, handed in or picked through the route's picker, examines it and
 * shows what fits: the picture editor, a form for name and location, or an error. `useFile` does
 * the picking and examining once per mount, and its result decides what is rendered. On submit the
 * name is read from the text box through a ref and goes to `onSubmit` with the geotag. A temporary
 * copy from the picker belongs to this form and is deleted on unmount, unless `handOver` has given
 * it away first.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text } from 'react-native';
import { getAllowedFileTypesForQmObject } from '../data/files/fileNames';
import { readRoute } from '../data/view/route';
import { CrashReporter } from '../platform/crash';
import { Files } from '../platform/files';
import type { PickedFile } from '../platform/picker';
import { state } from '../store/access';
import { useSelect } from '../store/hooks';
import { FontIcon } from '../ui/FontIcon';
import { LegacyTextBox, type TextBoxHandle } from '../ui/LegacyTextBox';
import { font, fontColor, textBaseSize } from '../ui/styles';
import { UrgentText } from '../ui/Urgent';
import type { Target } from './destination';
import { examineFile, type Examined } from './examineFile';
import { NO_GEOTAG, type Geotag } from './geotag';
import { LocationOptions } from './LocationOptions';
import { defaultName } from './names';
import { pickFile } from './pickFile';
import { Sheet } from './Sheet';
import { UploadImage } from './UploadImage';

/** A file with its name, and where it comes from. */
export type Submission = Geotag & {
  uri: string;
  contentType: string;
  size: number;
  isTempFile?: boolean;
  fileExtension: string;
  /** As it stands in the box, which may be empty. */
  fileName: string;
};

export type UploadProperties = Target & {
  /** The file is in hand already. */
  file?: PickedFile & { fileName?: string };
  onSubmit: (submission: Submission) => unknown;
  onClose: () => void;
  onBack?: () => void;
};

/** Asks for a file unless there is one, and finds out what can be done with it. */
const useFile = ({ file, onClose }: UploadProperties) => {
  // Read once at the first render, so a later change of route cannot switch the picker or the
  // read-only flag under an open form.
  const [{ query }] = useState(() => readRoute(state().route));
  const [shown, setShown] = useState<Examined>();
  /** What the library has copied for this form: nobody else deletes it. */
  const copy = useRef<string>(undefined);

  // A file in hand is examined without a list of allowed endings; a picked one is checked against
  // those for the object type in the route. When nothing was picked the form closes, but not a
  // second time if it is gone already.
  const begin = useEffectEvent(async (isOpen: () => boolean) => {
    if (file) return examineFile(file);
    const picked = await pickFile(query.picker, isOpen);
    // Noted before the examination, so that a copy which is then refused or fails to be examined
    // is still deleted on unmount.
    if (picked?.isTempFile) copy.current = picked.uri;
    if (picked) return examineFile(picked, getAllowedFileTypesForQmObject(query.qmobjectUploadType, state().capabilities));
    if (isOpen()) onClose();
    return undefined;
  });
  useEffect(() => {
    let isOpen = true;
    const fail = (error: unknown) => {
      CrashReporter.report(error);
      setShown({ error: true });
    };
    // `fail` also catches what `begin` throws, so `work` is fulfilled after an error too and the
    // cleanup below can build on it.
    const work = begin(() => isOpen).then(setShown, fail);
    return () => {
      isOpen = false;
      // Waits for `work`, because the picker may deliver its copy after the form has closed, and
      // the examination may still be reading it.
      void work.then(() => (copy.current ? Files.delete(copy.current) : undefined)).catch(CrashReporter.report);
    };
  }, []);
  return { shown, isReadOnly: !!query.readOnly, handOver: () => void (copy.current = undefined) };
};

/** What every new file of the device passes through: a picture can be turned and cut, any other file gets a name. */
export const Upload = (properties: UploadProperties) => {
  const { onSubmit, onClose, onBack, ...rest } = properties;
  const { t } = useTranslation();
  const { shown, isReadOnly, handOver } = useFile(properties);
  const [geotag, setGeotag] = useState(NO_GEOTAG);
  const name = useRef<TextBoxHandle>(null);
  const isSubmitting = useRef(false);
  const file = shown && 'file' in shown ? shown.file : undefined;
  // Until the file is known the ending is null and the placeholder has none: first "name-7", then
  // "name-7.pdf".
  const placeholder = useSelect((current) => defaultName(current, file?.fileExtension ?? null));
  if (shown && 'image' in shown) {
    return <UploadImage {...rest} imageData={shown.image} fileName={shown.fileName} closeUploadScreen={onClose} />;
  }

  const submit = async () => {
    // A ref changes at once, while state would let a second press through before the next render.
    if (!file || isSubmitting.current) return;
    isSubmitting.current = true;
    const { uri, type: contentType = '', size = 0, isTempFile, fileExtension } = file;
    // Must come before `onSubmit`, which may navigate away: the unmount would otherwise delete the
    // file that has just been passed on.
    handOver();
    await onSubmit({ ...geotag, uri, contentType, size, isTempFile, fileExtension, fileName: name.current?.value ?? '' });
    isSubmitting.current = false;
  };
  const fields = (
    <>
      <LocationOptions updateCoordsSettings={setGeotag} />
      <LegacyTextBox
        ref={name}
        label={t('common:labels:name')}
        defaultValue={file?.name}
        placeholder={placeholder}
        submitIcon="upload"
        readOnly={isReadOnly}
        loading={!file}
        onSubmit={submit}
      />
    </>
  );
  const hasFailed = shown && 'error' in shown;
  return (
    <Sheet onClose={onClose} onBack={onBack} fields={!hasFailed && fields}>
      {file && <FontIcon name="file" size={96} color="#fff" />}
      {file && <Text style={[styles.text, styles.type]}>{file.type}</Text>}
      {!shown && <Text style={styles.text}>{t('mobile:waitForLoading')}</Text>}
      {hasFailed && <UrgentText style={styles.text}>Unable to import file</UrgentText>}
      {hasFailed && shown.allowed && <Text style={styles.text}>{shown.allowed}</Text>}
    </Sheet>
  );
};

const styles = StyleSheet.create({
  text: { color: fontColor.PRIMARY, ...font.REGULAR, fontSize: textBaseSize, textAlign: 'center', paddingHorizontal: 16 },
  type: { ...font.ITALIC },
});
