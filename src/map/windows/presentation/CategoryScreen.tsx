/*
 * Shows the presentation settings of one category as a list of rows, or the editor of the single
 * row that is open. Which row is open is the only local state; the values come from config, and
 * changes go out through the actions of the presentation context, to come back as new props.
 * Closing the editor leads back to the list, while the back button in the list's header leaves the
 * category.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { MODAL_BACKGROUND, QM_WHITE } from '../../../core/colors';
import type { PresentationSection } from '../../../data/drawings/mapPresentation';
import { useBackKey } from '../../../ui/backKey';
import { Shield } from '../../../ui/Layer';
import { centeredRow, cover, font, HANDLE_HEIGHT } from '../../../ui/styles';
import { useRowsClearOfTalk } from '../../../ui/talkButton';
import { usePresentation, type Category } from './context';
import { Picker, PresentationSlider } from './Editor';
import { Option } from './Option';
import { PresentationHeader } from './PresentationHeader';
import { changesOf, ICON_COLORS, infoText, positionsOf, ROWS, valueText, type Row } from './rows';
import { fromMetersPerPixel } from './scale';

/**
 * Typed as a full Record, so a new Category does not compile until it has a title here.
 */
export const TITLES: Record<Category, string> = {
  user: 'presentation:tab:users',
  external: 'presentation:tab:external',
  annotation: 'presentation:tab:annotations',
  file: 'presentation:tab:files',
};

/** How near the map is now. */
const SubHeader = () => {
  const { t } = useTranslation();
  // Until the context knows the scale, or when it is 0, a question mark takes the place of the
  // number.
  const { mpp } = usePresentation();
  return (
    <View style={styles.scale}>
      <Text style={styles.text}>{t('presentation:header:metersPerPixel')}</Text>
      <Text style={styles.text}>{mpp ? mpp.toFixed(1) : '?'}mpp</Text>
    </View>
  );
};

type Properties = { category: Category; config: PresentationSection; onPressBack: () => void };

/** The settings of one category. While one is being changed only its editor is there, and the map above it can be moved. */
export const CategoryScreen = ({ category, config, onPressBack }: Properties) => {
  const { t } = useTranslation();
  const { actions, mpp } = usePresentation();
  // Holds the row being edited; undefined means that the list is shown.
  const [open, setOpen] = useState<Row>();
  const room = useRowsClearOfTalk();
  useBackKey(onPressBack);

  const title = t(TITLES[category]);
  // Sends only the fields that change. Without actions in the context the call does nothing.
  const update = (changes: Partial<PresentationSection>) => actions?.onUpdate(category, changes);
  // All hooks stand above this branch, because it returns early and React needs the same hooks in
  // the same order on every render.
  if (open) {
    const { kind, label } = open;
    // The part common to both editors: the title names category and setting, and closing only
    // clears the open row.
    const frame = { title: `${title}: ${t(`presentation:${label}`)}`, onClose: () => setOpen(undefined) };
    // A choice is always about the icon colour here: the picker reads and writes config.iconColor,
    // whatever the row's label.
    if (kind === 'choice') {
      const options = ICON_COLORS.map(({ value, text }) => ({ value, text: t(text) }));
      return <Picker {...frame} value={config.iconColor} options={options} onSelect={(iconColor) => update({ iconColor })} />;
    }
    // After the return above, TypeScript knows that kind is no longer 'choice', but that narrowing
    // holds for the variable and not for open. Putting kind back in gives a row of the narrower
    // type. The slider works in positions, which positionsOf and changesOf translate from and to
    // config.
    const row = { ...open, kind };
    return (
      <PresentationSlider
        {...frame}
        value={positionsOf(row, config)}
        onSave={(positions) => update(changesOf(row, positions))}
        renderInfo={(positions) => infoText(row, positions)}
        position={kind === 'scale' && mpp ? fromMetersPerPixel(mpp) * 100 : undefined}
      />
    );
  }
  // In classic mode the rows without isClassic stay visible but cannot be opened.
  const { classic } = config;
  return (
    <View style={styles.screen}>
      <PresentationHeader label={title} onBack={onPressBack} classic={classic} onClassic={() => update({ classic: !classic })} />
      <SubHeader />
      <ScrollView contentContainerStyle={room}>
        {ROWS[category].map((row) => (
          <Option
            key={row.label}
            label={t(`presentation:${row.label}`)}
            value={valueText(row, config)}
            disabled={classic && !row.isClassic}
            onPress={() => setOpen(row)}
          />
        ))}
      </ScrollView>
      <Shield />
    </View>
  );
};

const styles = StyleSheet.create({
  screen: { ...cover, paddingTop: HANDLE_HEIGHT, backgroundColor: MODAL_BACKGROUND },
  scale: { ...centeredRow, justifyContent: 'space-between', minHeight: 40, paddingHorizontal: 15, backgroundColor: '#222' },
  text: { color: QM_WHITE, ...font.REGULAR, fontSize: 14 },
});
