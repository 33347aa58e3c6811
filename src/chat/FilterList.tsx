/*
 * Lets somebody tick the sets whose talk a workspace shows together. The choices are read from the
 * store once, on opening: one's own entry for private messages, then the related sets. Ticks are
 * kept locally until they are confirmed, and only then written to the workspace's filters; closing
 * without confirming drops them.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { FlatList, StyleSheet, Text } from 'react-native';
import { QM_LIGHT_GREEN } from '../core/colors';
import { getDisplayName } from '../core/jid';
import { pickBy } from '../core/utils';
import { updateGroupFilters } from '../data/sets/workspace';
import { myGroups } from '../data/sets/selectors';
import groupSort from '../data/sets/sort';
import type { SetRecord } from '../data/sets/types';
import { objectIcon } from '../icons/choice';
import { CommonIcons } from '../icons/common';
import { dispatch, state, type State } from '../store/access';
import { useSelect } from '../store/hooks';
import { ConfirmCancelButtons } from '../ui/ConfirmCancelButtons';
import { ScreenHeader } from '../ui/ScreenHeader';
import { centeredRow, font } from '../ui/styles';
import { SvgUri } from '../ui/SvgUri';
import { Touch } from '../ui/Touch';

/**
 * Sets apart the tick of the workspace's own row, which cannot be pressed.
 */
const OWN = 'rgb(86,145,0)';

/** The sets whose talk can be read together: those of one incident, or those that belong to none. */
const family = (current: State): SetRecord[] => {
  const sets = myGroups(current);
  const workspace = sets[current.activeGroups[0]];
  // An incident leads its own family, while another set names its incident, if it has one. Without
  // a workspace this is undefined, and the sets outside any incident are chosen.
  const incident = workspace?.type === 'incident' ? workspace.jid : workspace?.incident;
  // For an incident i and two sets a and b that name it, each of the three as workspace gives i, a
  // and b. A workspace outside incidents gives the other sets without one, and no incidents.
  const belongs = (set: SetRecord) =>
    incident ? set.incident === incident || set.jid === incident : !set.incident && set.type !== 'incident';
  return groupSort(pickBy(sets, belongs));
};

type ItemProperties = { workspace: string; group: SetRecord; selected: boolean; onPress: (jid: string) => void };

const FilterListItem = ({ workspace, group, selected, onPress }: ItemProperties) => {
  const theme = useSelect((current) => current.theme);
  // The row is disabled, so the workspace's own tick cannot be changed here.
  const isOwn = group.jid === workspace;
  const color = isOwn ? OWN : QM_LIGHT_GREEN;
  return (
    <Touch
      role="checkbox"
      aria-checked={selected}
      aria-label={group.name}
      disabled={isOwn}
      onPress={() => onPress(group.jid)}
      style={[styles.row, group.child && styles.child]}
    >
      <SvgUri width={22} height={22} svgXmlData={objectIcon(group)} />
      <Text maxFontSizeMultiplier={1.5} style={[styles.name, { color: theme.textColor.PRIMARY }]}>
        {getDisplayName(group)}
      </Text>
      <SvgUri width={28} height={28} svgXmlData={selected ? CommonIcons.checkboxChecked(color, color) : CommonIcons.checkbox()} />
    </Touch>
  );
};

type Properties = { groupJid: string; closeFilterOptions: () => void };

/** Chooses the sets whose talk a workspace shows together. */
export const FilterList = ({ groupJid, closeFilterOptions }: Properties) => {
  const { t } = useTranslation();
  const theme = useSelect((current) => current.theme);
  // As it was when the list was opened: nothing moves away under a finger.
  const [entries] = useState(() => [{ ...state().users[state().me], name: t('chat:privateMessages') }, ...family(state())]);
  const [selected, setSelected] = useState(() => new Set(state().groupFilters[groupJid]));

  const toggle = (jid: string) => {
    // A copy, because React would not redraw for the same Set changed in place.
    const next = new Set(selected);
    // delete tells whether the jid was there. From {a, b}, a press on b gives {a}, and a press on
    // c gives {a, b, c}.
    if (!next.delete(jid)) next.add(jid);
    setSelected(next);
  };
  const apply = () => {
    // Going through the entries gives the order of the list, not that of the presses, and drops a
    // stored jid that is no longer listed. With entries me, a, b and ticks {b, x, me} the result
    // is [me, b].
    const jids = entries.map(({ jid }) => jid).filter((jid) => selected.has(jid));
    dispatch(updateGroupFilters(groupJid, jids));
    closeFilterOptions();
  };
  // The entries stay the same array, so extraData is what makes the FlatList redraw its rows after
  // a tick.
  return (
    <>
      <ScreenHeader label={t('wb:filterGroupLayers')} />
      <FlatList
        data={entries}
        keyExtractor={({ jid }) => jid}
        extraData={selected}
        renderItem={({ item }) => <FilterListItem workspace={groupJid} group={item} selected={selected.has(item.jid)} onPress={toggle} />}
      />
      <ConfirmCancelButtons theme={theme} handleAction={apply} handleRequestClose={closeFilterOptions} />
    </>
  );
};

/**
 * A child set starts at 65 instead of 15, which shows it as indented under the others.
 */
const styles = StyleSheet.create({
  row: { ...centeredRow, gap: 12, minHeight: 60, paddingHorizontal: 15, borderBottomWidth: StyleSheet.hairlineWidth, borderColor: '#888' },
  child: { paddingStart: 65 },
  name: { flex: 1, ...font.REGULAR, fontSize: 26 },
});
