/*
 * Draws one row of the server list: its texts form a radio button that picks the server, and the
 * dots open a menu. The row keeps no state of its own and hands the whole item to the owner's
 * handlers, which do the work. The menu is not drawn here but travels through the store as a
 * modal, with its callbacks inside.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { ERROR, GOLD, QM_GREEN, QM_LIGHT_GREEN, SELECTED_BG, SELECTED_FG } from '../core/colors';
import { showModal } from '../data/view/slices';
import { notesIcon, properties, starIcon, trashIcon } from '../icons/firstPage';
import type { ServerEntry } from '../net/servers';
import { dispatch } from '../store/access';
import { useSelect } from '../store/hooks';
import { Touch } from '../ui/Touch';
import { HorizontalRule } from '../ui/HorizontalRule';
import { IconButton } from '../ui/IconButton';
import { centeredRow, font, textBaseSize } from '../ui/styles';

/**
 * The store keeps the entries in a map by id. Here the id is part of the entry, so that a handler
 * knows which one to change.
 */
export type SavedServer = ServerEntry & { id: string };

/**
 * The handlers all take the item, so the owner can give the same set to each row without binding
 * it first.
 */
type Properties = {
  item: SavedServer;
  selected: boolean;
} & Record<'onPress' | 'onEditName' | 'onEditAddress' | 'onConnectionTest' | 'onRemove', (item: SavedServer) => void>;

/** One server of the list, and the menu of what can be done with it. */
export const ServerItem = ({ item, selected, ...actions }: Properties) => {
  const { t } = useTranslation();
  const theme = useSelect((state) => state.theme);
  const { name, address } = item;

  const openMenu = () => {
    // `closes` is what `onSelect` returns once the action has run. It is false for the two edits,
    // whose handlers in the list page show a modal of their own, and true for the test and the
    // removal, which show none.
    const option = (text: string, icon: string, action: (item: SavedServer) => void, closes: boolean) => {
      const onSelect = () => {
        action(item);
        return closes;
      };
      return { text, icon, noIcon: true, onSelect };
    };
    // The labels do not match the fields by name: "serverName" edits the address, and "nickname"
    // edits the name.
    const options = [
      option(t('common:actions:editNoun', { noun: t('mobile:serverName') }), notesIcon(), actions.onEditAddress, false),
      option(t('common:actions:editNoun', { noun: t('mobile:nickname') }), starIcon(QM_GREEN), actions.onEditName, false),
      option(t('mobile:testConnection'), properties(GOLD), actions.onConnectionTest, true),
      option(t('common:actions:delete'), trashIcon(ERROR), actions.onRemove, true),
    ];
    // An empty name counts as missing too, hence `||`: a server without a name is headed by its
    // address, and one without either by the general word.
    dispatch(showModal({ type: 'select', label: name || address || t('mobile:server'), options }));
  };

  return (
    <View style={[styles.row, selected && styles.selected]}>
      <Touch role="radio" aria-checked={selected} aria-label={name} onPress={() => actions.onPress(item)} style={styles.texts}>
        <Text numberOfLines={1} style={styles.name}>
          {name}
        </Text>
        <Text style={[styles.text, { color: selected ? SELECTED_FG : theme.textColor.PRIMARY }]}>{address}</Text>
      </Touch>
      <IconButton
        iconLibrary="Ionicons"
        iconName="ellipsis-horizontal"
        iconSize={28}
        iconColor={theme.iconColor}
        btnStyle={styles.more}
        onPress={openMenu}
        accessibilityLabel={t('common:labels:options')}
      />
      <HorizontalRule />
    </View>
  );
};

/**
 * Stands outside the sheet so that `name` can build on it. There the bold font is spread last and
 * wins over what it shares with the regular one.
 */
const text = { ...font.REGULAR, fontSize: textBaseSize };

const styles = StyleSheet.create({
  row: { ...centeredRow, minHeight: 68 },
  selected: { backgroundColor: SELECTED_BG },
  texts: { flex: 1, justifyContent: 'center', gap: 4, alignSelf: 'stretch', paddingStart: 15, paddingVertical: 10 },
  text,
  name: { ...text, color: QM_LIGHT_GREEN, ...font.BOLD },
  more: { paddingHorizontal: 15 },
});
