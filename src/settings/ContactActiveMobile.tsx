/*
 * Edits a mobile number as a country and a local text, and joins the two again when saving. The
 * stored number is parsed once to fill both fields; after that the fields stand on their own. The
 * validator of the chosen country decides whether the confirm button works, and the page closes
 * itself when the save has gone through.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import { flashMessage } from '../core/flashMessage';
import { parsePhone, writePhone } from '../core/phone';
import { dispatch } from '../store/access';
import { useSelect } from '../store/hooks';
import { ConfirmCancelButtons } from '../ui/ConfirmCancelButtons';
import { LegacyTextBox } from '../ui/LegacyTextBox';
import { isMobileValid } from '../ui/phoneValidators';
import { useIsOpen } from '../ui/useIsOpen';
import { changeMe, flashFailure } from './changeMe';
import { Page } from './Page';
import { phoneCountriesList, phoneCountriesMap } from './phoneCountries';
import { SelectBox } from './SelectBox';

/**
 * Serves both as the country for parsing the stored number and as the first choice when that
 * number cannot be read.
 */
const HOME = 'US';

/** Edits my mobile number; the server gets its international form. */
export const ContactActiveMobile = ({ mobile, onClose }: { mobile?: string; onClose: () => void }) => {
  const { t } = useTranslation();
  const theme = useSelect((state) => state.theme);
  const [stored] = useState(() => parsePhone(mobile, HOME));
  const [country, setCountry] = useState<string>(stored?.country ?? HOME);
  // A stored text that cannot be parsed is shown as it stands, so that it can be corrected instead
  // of lost; with no number at all the field starts empty.
  const [number, setNumber] = useState(stored ? writePhone(stored) : (mobile ?? ''));
  const [isSaving, setIsSaving] = useState(false);
  const isOpen = useIsOpen();
  // Made anew on each render from the chosen country, so the same digits may become valid or
  // invalid when only the country changes.
  const rule = isMobileValid(country);
  const label = t('common:labels:mobile');

  const save = () => {
    setIsSaving(true);
    // Parsed with the country chosen now, not the stored one. Should the text not parse, an empty
    // number is sent.
    const fields = { mobile: parsePhone(number, country)?.number ?? '' };
    void dispatch(
      changeMe(fields, (reply) => {
        // Released before the reply is looked at, so that a refused number can be changed and sent
        // again.
        setIsSaving(false);
        // Without an answer it is sent later.
        if (reply?.success === false) return flashFailure(reply);
        flashMessage(t('common:msg:updateSuccess', { name: label }));
        // The page may have been left while the request was under way; closing is then no longer
        // its business, though the message is still shown.
        if (isOpen()) onClose();
      }),
    );
  };
  return (
    <Page label={label} onPressBack={onClose}>
      <View style={styles.fields}>
        <SelectBox
          label={t('common:labels:countryCode')}
          text={phoneCountriesMap()[country]?.value ?? country}
          value={country}
          options={phoneCountriesList().map(({ key, value }) => ({ value: key, text: value, radio: true }))}
          onSelect={({ value }) => setCountry(value)}
        />
        <LegacyTextBox label={label} defaultValue={number} onChange={setNumber} clearable keyboardType="phone-pad" validators={[rule]} />
        <ConfirmCancelButtons
          theme={theme}
          confirmBtnDisabled={isSaving || !rule.condition(number)}
          handleAction={save}
          handleRequestClose={onClose}
        />
      </View>
    </Page>
  );
};

const styles = StyleSheet.create({ fields: { gap: 10, padding: 10 } });
