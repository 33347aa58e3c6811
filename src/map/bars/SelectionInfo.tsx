/*
 * Draws the dark panel that describes what is selected on the map. The stored copy of the first
 * selected feature is preferred to the one passed in, and from it come the title, the header icon,
 * the line about the last change and the rows of facts. The tool and the size of the selection
 * then choose the body: search results, the ways to reach a person, or a scrolling list. Several
 * selected things get a count as title and no icon, and have a body only during the address
 * search.
 */
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, ScrollView, StyleSheet, Text, View } from 'react-native';
import { QM_LIGHT_GREEN, QM_WHITE, SEARCH_MARKER } from '../../core/colors';
import { bareJid } from '../../core/jid';
import { FeatureType } from '../../data/drawings/kinds';
import { LayerConfig, type LayerKind } from '../../data/drawings/layers';
import type { SelectedFeature } from '../../data/drawings/pageContract';
import { storedFeature } from '../../data/drawings/storedFeature';
import { TOOL_TYPE, toolOf } from '../../data/drawings/tools';
import { getFeatureTypeIcon, objectIcon } from '../../icons/choice';
import { MapToolIcons } from '../../icons/mapTools';
import { marker } from '../../icons/marker';
import { getServerTime } from '../../net/xmpp/time';
import { inOneLine } from '../../platform/longText';
import { useSelect } from '../../store/hooks';
import { CloseButton } from '../../ui/CloseButton';
import { copyToClipboard } from '../../ui/copyToClipboard';
import { EncryptedImage } from '../../ui/EncryptedImage';
import { centeredRow, font, textBaseSize } from '../../ui/styles';
import { SvgUri } from '../../ui/SvgUri';
import { useTalkSide } from '../../ui/talkButton';
import { urlify } from '../../ui/urlify';
import { SearchResults, type SearchResultsProps } from './SearchResults';
import { informationOf, modifiedLine, titleOf, type InformationItem, type Shown } from './selectionText';
import { UserContact } from './UserContact';

export type SelectionInfoProps = SearchResultsProps & {
  tool: string;
  selection: readonly SelectedFeature[];
  show?: boolean;
  onClose: () => void;
};

/**
 * Stands in when the selection is empty, so that the code below can read id and properties without
 * checks.
 */
const NOTHING: Shown = { id: '', geometry: { type: 'Point', coordinates: [] }, properties: {} };

/** What is selected: its name, who changed it last, and what is known of it. */
export const SelectionInfo = ({ tool, selection, show, onClose, ...search }: SelectionInfoProps) => {
  const { t } = useTranslation();
  const [selected] = selection;
  // The store comes first: a feature passed in with the label 'Old' but stored as 'Hydrant' is
  // titled 'Hydrant'. What the store does not know is shown as it was passed in.
  const shown: Shown = useSelect(({ whiteboards }) => storedFeature(whiteboards, selected?.id)) ?? selected ?? NOTHING;
  const { id, properties } = shown;
  const isResource = properties.type === FeatureType.RESOURCE;
  // Yields undefined for whatever is not a resource, even if something is kept under the same id.
  const resource = useSelect(({ resources }) => (isResource ? resources[id] : undefined));
  const paddingEnd = useTalkSide();
  // Must stay below the hooks: React needs the same hooks in the same order at each render, also
  // when show changes.
  if (!show) return null;

  // False for an empty selection too. That one still gets its title from titleOf, while the count
  // is used from two upwards.
  const isOne = selection.length === 1;
  const title = selection.length > 1 ? t('common:labels:selectedItems', { count: selection.length }) : titleOf(tool, shown, resource);
  return (
    <View style={[styles.panel, { paddingEnd }]}>
      <View style={styles.header}>
        {selection.length < 2 && <HeaderIcon tool={tool} shown={shown} layer={selected?.layer?.type} />}
        <Text role={title ? 'heading' : undefined} numberOfLines={1} style={styles.title}>
          {inOneLine(title)}
        </Text>
        <CloseButton color="white" size={15} onPress={onClose} />
      </View>
      {isOne && <Modified key={id} properties={properties} />}
      {tool === TOOL_TYPE.SEARCH_ADDRESS ? (
        <SearchResults {...search} />
      ) : isOne && isResource && id && tool !== TOOL_TYPE.NAVIGATION ? (
        <UserContact jid={bareJid(id)} />
      ) : (
        isOne && (
          <ScrollView style={styles.items}>
            {informationOf(tool, shown, resource).map((item) => (
              <Item key={item.id} item={item} onCopy={copyToClipboard} />
            ))}
          </ScrollView>
        )
      )}
    </View>
  );
};

const MINUTE = 60_000;

/**
 * A component of its own, so that the tick of its clock redraws one line and not the whole panel.
 * The parent keys it by feature id: another selection mounts it anew, with a fresh time and a new
 * timer.
 */
const Modified = ({ properties }: Pick<Shown, 'properties'>) => {
  const author = useSelect(({ users }) => users[bareJid(properties.modifiedBy ?? '')]);
  // The function is passed uncalled, so React asks for the time once, at mounting, and not at each
  // render.
  const [now, setNow] = useState(getServerTime);
  // One timer for as long as the line is mounted, cleared when it goes. The age shown can lag
  // behind by up to a minute.
  useEffect(() => {
    const timer = setInterval(() => setNow(getServerTime()), MINUTE);
    return () => clearInterval(timer);
  }, []);
  const line = modifiedLine(properties, now, author);
  return line && <Text style={styles.modified}>{line}</Text>;
};

const SIZE = 19;

/**
 * Shows an image for an icon feature that has an address for it, and a drawn SVG for the rest. The
 * store is read before the early return below, as hooks must be.
 */
const HeaderIcon = ({ tool, shown: { id, properties }, layer }: { tool: string; shown: Shown; layer?: LayerKind }) => {
  const object = useSelect(({ objects }) => objects.get(id));
  const { type, icon, uri, iconName } = properties;
  // The tool is asked before the type, so the address search shows its marker whatever is
  // selected. A file whose object is not in the store gives undefined. What no case catches is
  // decided by its layer first and then by its type.
  const drawing = () => {
    if (tool === TOOL_TYPE.SEARCH_ADDRESS) return marker(SEARCH_MARKER);
    if (tool === TOOL_TYPE.NAVIGATION) return MapToolIcons.locationMarkerIcon();
    if (type === FeatureType.FILE) return object && objectIcon(object);
    if (type === FeatureType.RESOURCE) return objectIcon(properties);
    if (type === FeatureType.EXT_LOCATION) return MapToolIcons.externalLocationsIcon();
    return LayerConfig.ATTRIBUTES_LAYERS.has(layer) ? MapToolIcons.featureIcon() : getFeatureTypeIcon(type);
  };
  const purpose = toolOf(tool);
  if (purpose === TOOL_TYPE.COORD || purpose === TOOL_TYPE.ICON) return null;
  // The icon is preferred to the uri. Other types end up with false here and so take the SVG path,
  // the only one that calls drawing.
  const url = type === FeatureType.ICON && (icon || uri);
  if (!url) return <SvgUri width={SIZE} height={SIZE} svgXmlData={drawing()} />;
  const name = iconName ?? url;
  // The key holds name and url, so a change of either mounts a new image instead of handing new
  // props to the old one.
  return <EncryptedImage key={`${name} ${url}`} tag="mapIcon" name={name} url={url} style={styles.image} resizeMode="contain" />;
};

/** Long texts stand below their label. */
const LONG = new Set(['address', 'notes']);

/**
 * A long press copies the whole text with each <br> made a line break: 'one<br>two' is copied as
 * two lines. Ids in LONG miss the row style, which puts their content below the label.
 */
export const Item = ({ item: { id, label, content }, onCopy }: { item: InformationItem; onCopy: (text: string) => void }) => (
  <Pressable style={[styles.item, !LONG.has(id) && styles.line]} onLongPress={() => onCopy(content.replaceAll('<br>', '\n'))}>
    <Text style={styles.label}>{label}</Text>
    <Text style={styles.content}>{urlify(content)}</Text>
  </Pressable>
);

/**
 * The panel and its items may shrink but the list does not grow, so a short list is only as tall
 * as its rows and a long one scrolls inside the panel.
 */
const styles = StyleSheet.create({
  panel: { flexShrink: 1, backgroundColor: 'rgba(0,0,0,0.6)' },
  header: { ...centeredRow, gap: 10, paddingStart: 14 },
  title: { flex: 1, color: QM_WHITE, ...font.BOLD, fontSize: 18 },
  image: { width: 26, height: 26 },
  modified: { paddingHorizontal: 14, paddingBottom: 6, color: QM_WHITE, ...font.REGULAR, fontSize: 14 },
  items: { flexGrow: 0, flexShrink: 1 },
  item: { minHeight: 44, justifyContent: 'center', paddingHorizontal: 14, paddingVertical: 4 },
  line: { ...centeredRow, justifyContent: 'space-between', gap: 16 },
  label: { color: QM_LIGHT_GREEN, ...font.BOLD, fontSize: 14 },
  content: { flexShrink: 1, color: QM_WHITE, ...font.REGULAR, fontSize: textBaseSize },
});
