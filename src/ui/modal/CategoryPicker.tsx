/*
 * Draws one row of icon choices per category and keeps the chosen values in local state under the
 * categories' keys. A press goes through `choose`, which tells the opener at once and then records
 * the value, so that the highlight, the optional preview and the dynamic icons are redrawn from
 * the same record. Closing is no cancel: the close button runs `complete`, and nothing chosen
 * before is taken back here.
 */
import { useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { QM_GREEN, YELLOW } from '../../core/colors';
import type { ModalCategory } from '../../data/view/modalMetadata';
import { isRightToLeft } from '../../platform/direction';
import { SvgUri } from '../SvgUri';
import { Touch } from '../Touch';
import { font, textBaseSize } from '../styles';
import { Box, type FrameProps } from './frame';

const IMAGE = { width: 70, height: 32 };

/** One choice in each of several categories; every choice takes effect at once. */
export const CategoryPicker = ({ metadata, theme, onClose }: FrameProps) => {
  const { label, children, modifier = '', getIcon, dynamicIcons, showPreview, previewSettings, onSelect, onComplete } = metadata;
  // Empty entries are dropped here, so the code below can take each category apart without a
  // check. Without `children` the list is simply empty.
  const categories = (children ?? []).filter((category): category is ModalCategory => !!category);
  // The starting values are read on the first render only; a later change of `metadata` does not
  // reset what was chosen.
  const [chosen, setChosen] = useState<Record<string, any>>(() => Object.fromEntries(categories.map(({ key, value }) => [key, value])));

  // `modifier` is the key of a category whose current choice goes into every icon, so a choice
  // there can change the icons of the other categories too.
  const iconOf = (key: string, value: unknown, colour: string) => getIcon?.(modifier, chosen[modifier], key, value, colour);
  const choose = (key: string, value: unknown) => {
    onSelect?.(key, value);
    // Built from the current state, so two presses in different categories before a redraw are
    // both kept.
    setChosen((current) => ({ ...current, [key]: value }));
  };
  const complete = () => {
    onComplete?.();
    onClose();
  };

  return (
    <Box label={label} theme={theme} onClose={complete}>
      <ScrollView style={styles.content}>
        {showPreview && (
          // The parts are drawn to join from left to right, in every language.
          <View style={[styles.preview, isRightToLeft() && styles.mirrored]}>
            {previewSettings?.images.map((key, index) => (
              <SvgUri key={index} {...IMAGE} svgXmlData={iconOf(key, chosen[key], QM_GREEN)} />
            ))}
          </View>
        )}
        {categories.map(({ key, label: heading, children: choices }) => (
          <View key={key} style={styles.category}>
            <Text style={[styles.heading, { color: theme.textColor.PRIMARY }]}>{heading}</Text>
            <View style={styles.choices}>
              {choices.map(({ value, icon }, index) => {
                const isChosen = chosen[key] === value;
                // Only a dynamic icon takes the colour of its state. A fixed one is drawn without
                // a colour, so there the border alone shows the choice.
                const drawing = dynamicIcons ? iconOf(key, value, isChosen ? QM_GREEN : YELLOW) : icon?.();
                return (
                  <Touch
                    key={index}
                    role="radio"
                    aria-checked={isChosen}
                    aria-label={`${heading} ${value}`}
                    onPress={() => choose(key, value)}
                    style={[styles.choice, isChosen && styles.chosen]}
                  >
                    <SvgUri {...IMAGE} svgXmlData={drawing} />
                  </Touch>
                );
              })}
            </View>
          </View>
        ))}
      </ScrollView>
    </Box>
  );
};

const styles = StyleSheet.create({
  content: { flexGrow: 0, padding: 15 },
  preview: { flexDirection: 'row', justifyContent: 'center', marginBottom: 15 },
  mirrored: { flexDirection: 'row-reverse' },
  category: { gap: 8, marginBottom: 15 },
  heading: { ...font.REGULAR, fontSize: textBaseSize },
  choices: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'space-between', gap: 8 },
  choice: { padding: 6, borderWidth: 1, borderColor: '#555', borderRadius: 10 },
  chosen: { borderColor: QM_GREEN },
});
