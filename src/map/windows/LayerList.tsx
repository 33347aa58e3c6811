/*
 * Shows rows to tick under a filter and keeps the ticks in a local set until the window is left.
 * The set starts from `chosen`, `toggle` replaces it at each press, and `save` hands it to the
 * caller and asks for closing. An element that the caller puts at the end of a row receives `save`
 * as well, so it can finish the list itself.
 */
import { useState, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { QM_LIGHT_GREEN } from '../../core/colors';
import type { Theme } from '../../core/themes';
import { isFound } from '../../core/utils';
import { MiddleText } from '../../platform/middleText';
import { FlatListWithFilter } from '../../ui/FlatListWithFilter';
import { centeredRow, font } from '../../ui/styles';
import { useRowsClearOfTalk } from '../../ui/talkButton';
import { Touch } from '../../ui/Touch';
import { CheckMark } from './Check';
import { WindowFrame } from './WindowFrame';

type Named = { id: string; name?: string };

type Properties<Row> = {
  visible: boolean;
  theme: Theme;
  icon: string;
  title: string;
  rows: readonly Row[];
  /** What has been chosen before. */
  chosen: readonly string[];
  /** The mark stands before the name, and this at the end of the row. */
  renderEnd?: (row: Row, save: () => void) => ReactNode;
  handleSave: (chosen: Set<string>) => void;
  onRequestClose: () => void;
};

/** Layers to choose from. The button takes the choice over; who goes back leaves the map as it was. */
export const LayerList = <Row extends Named>(properties: Properties<Row>) => {
  const { theme, rows, renderEnd, handleSave, onRequestClose, ...frame } = properties;
  // Filled once, at mounting, so later changes to `chosen` do not touch the ticks. An id that has
  // no row stays in the set and is handed back on saving.
  const [chosen, setChosen] = useState<ReadonlySet<string>>(() => new Set(properties.chosen));

  const toggle = (id: string) => {
    // A changed copy is needed: React takes the same set for no change, and the list learns
    // through `extraData` that its rows must be drawn again.
    const next = new Set(chosen);
    // `delete` returns false when the id was not there, which is the cue to add it. From {a, b},
    // pressing b leaves {a}, and pressing c gives {a, b, c}.
    if (!next.delete(id)) next.add(id);
    setChosen(next);
  };
  const save = () => {
    // The receiver gets a set of its own and may change it without altering the state here.
    handleSave(new Set(chosen));
    onRequestClose();
  };
  return (
    <WindowFrame {...frame} confirmColor={QM_LIGHT_GREEN} onClose={save} onBack={onRequestClose}>
      <FlatListWithFilter
        data={rows}
        extraData={chosen}
        filterFn={({ name }, search) => isFound(search, name)}
        keyExtractor={({ id }) => id}
        renderItem={({ item }) => (
          <View style={styles.line}>
            <Touch
              role="checkbox"
              aria-label={item.name}
              aria-checked={chosen.has(item.id)}
              onPress={() => toggle(item.id)}
              style={[styles.row, !renderEnd && styles.markLast]}
            >
              <CheckMark checked={chosen.has(item.id)} />
              <View style={styles.name}>
                <MiddleText style={[styles.text, { color: theme.textColor.PRIMARY }]}>{item.name}</MiddleText>
              </View>
            </Touch>
            {renderEnd?.(item, save)}
          </View>
        )}
        contentContainerStyle={useRowsClearOfTalk()}
      />
    </WindowFrame>
  );
};

/**
 * Without an element at the end of the row, `markLast` reverses the direction, so the mark takes
 * that place and the name comes first.
 */
const styles = StyleSheet.create({
  line: { ...centeredRow, borderBottomWidth: StyleSheet.hairlineWidth, borderColor: '#555' },
  row: { ...centeredRow, flex: 1, gap: 15, minHeight: 56, minWidth: 0, paddingHorizontal: 15 },
  markLast: { flexDirection: 'row-reverse' },
  name: { flex: 1, flexDirection: 'row', minWidth: 0 },
  text: { ...font.REGULAR, fontSize: 18 },
});
