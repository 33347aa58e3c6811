/*
 * Collects a control room, a discipline and a number, and hands them to onSearch when the button
 * is pressed. The form keeps the three choices itself, while the search, its progress and its
 * error belong to the caller. Each of the two lists is a Select that opens a modal through the
 * store and reports the chosen option back to the form's state.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, StyleSheet } from 'react-native';
import { QM_GREEN } from '../core/colors';
import type { Theme } from '../core/themes';
import { showModal } from '../data/view/slices';
import { dispatch } from '../store/access';
import { Buttons } from '../ui/Buttons';
import { Inputs } from '../ui/Inputs';
import { SelectBoxModalnput } from '../ui/SelectBoxModalnput';
import { InfoCard } from './InfoCard';
import { Spinner } from '../ui/Spinner';

/** An entry of a list that the department has set up: its name is shown, its value sent. */
export type Choice = { name: string; value: string };

type SelectProps = { label: string; options: Choice[]; chosen?: Choice; onChoose: (choice: Choice) => void; theme: Theme };

/**
 * Holds no choice of its own: the chosen option comes in from the form and goes back through
 * onChoose.
 */
const Select = ({ label, options, chosen, onChoose, theme }: SelectProps) => {
  // The chosen option is not offered again. With options A and B and A chosen only B is listed;
  // with A alone nothing is left, and the field is disabled.
  const others = options.filter(({ value }) => value !== chosen?.value);
  const choose = (option: Choice) => {
    onChoose(option);
    return true;
  };
  const offer = () => {
    // The rows carry the value, but choosing hands back the whole option, as its name is needed
    // for the field.
    const rows = others.map((option) => ({ text: option.name, value: option.value, noIcon: true, onSelect: () => choose(option) }));
    if (rows.length > 0) dispatch(showModal({ type: 'select', label, options: rows }));
  };
  return <SelectBoxModalnput label={label} value={chosen?.name} disabled={others.length === 0} onPress={offer} theme={theme} />;
};

type Properties = {
  regions: Choice[];
  disciplines: Choice[];
  onSearch: (wanted: { number: string; region?: string; discipline?: string }) => void;
  /**
   * While true a spinner stands in place of the button, so a second search cannot be started from
   * here.
   */
  searching: boolean;
  error: string;
  theme: Theme;
};

/** Asks for an incident by control room, discipline and number. */
export const SearchForm = ({ regions, disciplines, onSearch, searching, error, theme }: Properties) => {
  const { t } = useTranslation();
  // The first entry is preselected when the form mounts. Lists that change later do not alter the
  // choice, and an empty list leaves it undefined.
  const [region, setRegion] = useState<Choice | undefined>(regions[0]);
  const [discipline, setDiscipline] = useState<Choice | undefined>(disciplines[0]);
  const [number, setNumber] = useState('');
  // The number is passed on as typed, even when it is empty; the values of the two lists may be
  // undefined.
  const search = () => onSearch({ number, region: region?.value, discipline: discipline?.value });
  return (
    <ScrollView contentContainerStyle={styles.form} keyboardShouldPersistTaps="handled">
      <Select label={t('common:labels:region')} options={regions} chosen={region} onChoose={setRegion} theme={theme} />
      <Select label={t('common:labels:discipline')} options={disciplines} chosen={discipline} onChoose={setDiscipline} theme={theme} />
      <Inputs.Default
        label={t('common:labels:incidentNumber')}
        value={number}
        onChange={setNumber}
        keyboardType="number-pad"
        returnKeyType="done"
      />
      {error ? (
        <InfoCard isUrgent style={styles.error}>
          {error}
        </InfoCard>
      ) : null}
      {searching ? <Spinner color={QM_GREEN} style={styles.busy} /> : <Buttons.Default title={t('common:actions:find')} onPress={search} />}
    </ScrollView>
  );
};

const styles = StyleSheet.create({ form: { gap: 12, padding: 10 }, error: { margin: 0 }, busy: { height: 70 } });
