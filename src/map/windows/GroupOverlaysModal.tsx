/*
 * Lists the sets whose content can lie over the active set's map, each with three marks, under a
 * filter. `otherSets` derives them from the store: those of the incident around the active set, or
 * else the user's groups outside incidents. A press passes through `noting` to the caller's
 * handler at once, so the choice is held by the caller. Closing asks the caller first to save and
 * then to close.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import { QM_LIGHT_GREEN } from '../../core/colors';
import { getDisplayName, isIncident, isIncidentJid, isUser } from '../../core/jid';
import type { Theme } from '../../core/themes';
import { isFound } from '../../core/utils';
import type { WhiteboardView } from '../../data/drawings/slices';
import { groupsByIncidentJid, myGroups, setByJid } from '../../data/sets/selectors';
import groupSort from '../../data/sets/sort';
import type { SetRecord } from '../../data/sets/types';
import { FileIcons } from '../../icons/files';
import { originalBearingIcon } from '../../icons/locationMarkers';
import { MapToolIcons } from '../../icons/mapTools';
import type { State } from '../../store/access';
import { createSelector } from '../../store/createSelector';
import { useSelect } from '../../store/hooks';
import { FlatListWithFilter } from '../../ui/FlatListWithFilter';
import { SvgUri } from '../../ui/SvgUri';
import { useRowsClearOfTalk } from '../../ui/talkButton';
import { CHECK_WIDTH } from './Check';
import { GroupOverlayOption, type OverlayPresses } from './GroupOverlayOption';
import { WindowFrame } from './WindowFrame';

const activeSet = (state: State) => setByJid(state, state.activeGroups[0]);

/** The incident that the active set is or belongs to. */
const incidentOf = (state: State) => {
  // An active incident is its own answer, and another set leads to the record that its `incident`
  // names. Without such a record the result is undefined, which sends `otherSets` to its second
  // branch.
  const active = activeSet(state);
  return isIncident(active) ? active : state.incidents[active?.incident ?? ''];
};

/** The sets whose content may lie on the map of the active one, in the order of the list. */
const otherSets = createSelector(
  [activeSet, incidentOf, groupsByIncidentJid, myGroups, (state) => state.users[state.me]],
  (active, incident, byIncident, mine, me): SetRecord[] => {
    const isOther = ({ jid }: SetRecord) => jid !== active?.jid;
    // A missing affiliation counts as 'none', so such a group of the incident is left out.
    const isMember = ({ myAffiliation = 'none' }: SetRecord) => myAffiliation !== 'none';
    const sets = incident
      ? [incident, ...Object.values(byIncident[incident.jid] ?? {}).filter(isMember)]
      : Object.values(mine).filter((set) => !set.incident && !isIncidentJid(set.jid));
    // The user's own set stands first, outside the sorting, unless it is the active one. The
    // active set is removed only here, so either branch above may still contain it.
    return [...(me && isOther(me) ? [me] : []), ...groupSort(sets.filter(isOther))];
  },
);

type Properties = OverlayPresses & {
  visible: boolean;
  theme: Theme;
  otherGroupOverlays: NonNullable<WhiteboardView['otherGroupOverlays']>;
  saveWhiteboardView?: () => void;
  onRequestClose: () => void;
  width?: number;
  height?: number;
};

/**
 * The order must match that of the marks in GroupOverlayOption: locations, annotations, files.
 */
const COLUMNS = [originalBearingIcon, MapToolIcons.annotationsIcon, FileIcons.filesIcon];

/** What the map shows of other sets. Every way out takes the choice over. */
export const GroupOverlaysModal = (properties: Properties) => {
  const { visible, theme, otherGroupOverlays, saveWhiteboardView, onRequestClose, width = 28, height = 28 } = properties;
  const { t } = useTranslation();
  // Affects only the colour of the confirm button. It stays on after the first press, even when
  // that press is taken back.
  const [pressed, setPressed] = useState(false);
  const sets = useSelect(otherSets);
  // The list leaves the active set out, yet its `incident` is needed to tell which row has its
  // marks forced on.
  const active = useSelect(activeSet);
  // The end padding goes to the headings as well as to the rows; otherwise the icons would not
  // stand over their marks.
  const { paddingEnd, paddingBottom } = useRowsClearOfTalk();

  const noting =
    (press: OverlayPresses['handleFilesPress']): typeof press =>
    (jid, selected) => {
      setPressed(true);
      press(jid, selected);
    };
  // Saving comes first because the owner may take this window away when asked to close. It happens
  // whether or not a mark was pressed.
  const close = () => {
    saveWhiteboardView?.();
    onRequestClose();
  };
  // The filter searches this name too, so the user's own set is found by its translated label.
  const nameOf = (set: SetRecord) => (isUser(set) ? t('common:labels:myWorkspace') : getDisplayName(set));
  // A mark is set when the set's JID is present as a key, whatever its value. Taking a mark back
  // therefore means removing the key.
  const { locations, annotations, files } = otherGroupOverlays;
  return (
    <WindowFrame visible={visible} title={t('wb:qmGroupLayers')} confirmColor={pressed ? QM_LIGHT_GREEN : '#fff'} onClose={close}>
      <FlatListWithFilter
        data={sets}
        filterFn={(set, search) => isFound(search, nameOf(set))}
        FilterFooter={
          <View style={[styles.columns, { paddingEnd }]}>
            {COLUMNS.map((icon, key) => (
              <View key={key} style={styles.column}>
                <SvgUri width={width} height={height} svgXmlData={icon()} />
              </View>
            ))}
          </View>
        }
        keyExtractor={({ jid }) => jid}
        renderItem={({ item: group }) => (
          <GroupOverlayOption
            group={group}
            theme={theme}
            locationsSelected={group.jid in locations}
            annotationsSelected={group.jid in annotations}
            filesSelected={group.jid in files}
            forceEnabled={group.jid === active?.incident}
            handleLocationsPress={noting(properties.handleLocationsPress)}
            handleAnnotationsPress={noting(properties.handleAnnotationsPress)}
            handleFilesPress={noting(properties.handleFilesPress)}
          />
        )}
        contentContainerStyle={{ paddingEnd, paddingBottom }}
      />
    </WindowFrame>
  );
};

/**
 * The headings have no name beside them, so they are pushed to the end of the line. Three columns
 * of 48 take 144, the same as the three marks of a row.
 */
const styles = StyleSheet.create({
  columns: { flexDirection: 'row', justifyContent: 'flex-end', paddingVertical: 8 },
  column: { width: CHECK_WIDTH, alignItems: 'center' },
});
