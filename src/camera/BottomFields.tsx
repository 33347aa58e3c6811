/*
 * Collects the rotation, the geotag and the name of a picture, and hands the last two to
 * uploadImage. submit reads the name from the text box; a name with another ending first goes to
 * the confirming window through asked, others go straight to send. While the picture is not ready
 * or is being sent, the buttons are disabled and the text box shows that it is loading.
 */
import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import { PENDING, QM_LIGHT_GREEN } from '../core/colors';
import { hasEditedFileExtension } from '../data/files/fileNames';
import { state } from '../store/access';
import { useSelect } from '../store/hooks';
import { LegacyTextBox, type TextBoxHandle } from '../ui/LegacyTextBox';
import { centeredRow } from '../ui/styles';
import { ButtonWithIconText } from './ButtonWithIconText';
import { ExtensionConfirmModal } from './ExtensionConfirmModal';
import { NO_GEOTAG, type Geotag } from './geotag';
import { LocationOptions } from './LocationOptions';
import { defaultName } from './names';

type Properties = {
  fileName?: string;
  fileExtension: string;
  imageReady: boolean;
  handleImageRotate: () => void;
  /** Ends when the picture has gone, or when it could not. */
  uploadImage: (name: string, geotag: Geotag) => Promise<void>;
};

/** What is asked about a picture: how it stands, where it comes from and what it is called. */
export const BottomFields = ({ fileName, fileExtension, imageReady, handleImageRotate, uploadImage }: Properties) => {
  const { t } = useTranslation();
  // Only shown in the empty box; submit works out the default name again from the store as it then
  // stands.
  const placeholder = useSelect((current) => defaultName(current, fileExtension));
  const [geotag, setGeotag] = useState(NO_GEOTAG);
  const [submitting, setSubmitting] = useState(false);
  /** The name whose other ending has to be confirmed. */
  const [asked, setAsked] = useState<string>();
  const box = useRef<TextBoxHandle>(null);

  // Serves both the direct way and the confirmed one, so it closes the question first. It relies
  // on uploadImage resolving after a failure too, because a rejection would leave the fields
  // locked.
  const send = async (name: string) => {
    setAsked(undefined);
    setSubmitting(true);
    await uploadImage(name, geotag);
    setSubmitting(false);
  };
  const submit = () => {
    // A name of nothing but spaces counts as none and gets the default.
    const name = box.current?.value.trim() || defaultName(state(), fileExtension);
    // A confirmed name is later sent just as typed. Without a question the ending is added where
    // it is absent: for jpg, a plain boat becomes boat.jpg, while boat.jpg stays as it is.
    if (hasEditedFileExtension(name, fileExtension)) setAsked(name);
    else void send(name.endsWith(fileExtension) ? name : `${name}.${fileExtension}`);
  };

  // Worked out from the name in question, for the text that sets the new ending against the old
  // one.
  const newExt = hasEditedFileExtension(asked ?? '', fileExtension);
  return (
    <>
      <View style={styles.row}>
        <ButtonWithIconText
          iconName="undo"
          iconSize={32}
          iconStyle={styles.clockwise}
          iconColor={imageReady ? QM_LIGHT_GREEN : PENDING}
          text="90°"
          textStyle={styles.degrees}
          btnStyle={styles.rotate}
          disabled={!imageReady || submitting}
          onPress={handleImageRotate}
        />
        <LocationOptions updateCoordsSettings={setGeotag} disabled={!imageReady || submitting} />
      </View>
      <LegacyTextBox
        ref={box}
        label={t('common:labels:filename')}
        defaultValue={fileName}
        placeholder={placeholder}
        maxLength={50}
        submitIcon="upload"
        blurOnSubmit
        loading={!imageReady || submitting}
        onSubmit={submit}
      />
      <ExtensionConfirmModal
        isVisible={asked !== undefined}
        label={asked ?? ''}
        title={t('common:msg:extension:change', { ext: `.${fileExtension}`, newExt: `.${newExt}` })}
        subTitle={t('common:msg:extension:warning')}
        onClose={() => setAsked(undefined)}
        onSubmit={() => asked && void send(asked)}
      />
    </>
  );
};

const styles = StyleSheet.create({
  row: { ...centeredRow, flexWrap: 'wrap', columnGap: 12 },
  rotate: { ...centeredRow, justifyContent: 'center', gap: 6, width: 80, height: 50 },
  // The font's arrow goes the other way.
  clockwise: { transform: [{ scaleX: -1 }, { rotate: '20deg' }] },
  degrees: { marginTop: 0, color: '#fff', fontSize: 18 },
});
