/*
 * Draws one row of a file list: picture, name, badges, download bar and, where allowed, a button
 * for options. It reads the theme, the status and whether the file is new from the store, and
 * reports presses to the list with the file as argument. Each row has the same fixed height, which
 * layoutOf relies on.
 */
import { memo } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import { QM_ORANGE, QM_WHITE } from '../core/colors';
import { getFileName } from '../data/files/fileNames';
import { indexedObjects } from '../data/files/selectors';
import { objectIcon } from '../icons/choice';
import { ApiEndpoints } from '../net/endpoints';
import { buildEndpoint } from '../net/servers';
import { MiddleText } from '../platform/middleText';
import type { State } from '../store/access';
import { useSelect } from '../store/hooks';
import { EncryptedImage } from '../ui/EncryptedImage';
import { IconButton } from '../ui/IconButton';
import { SvgUri } from '../ui/SvgUri';
import { Touch } from '../ui/Touch';
import { centeredRow, font, keepsColors } from '../ui/styles';
import { Badges, DownloadBar, statusOf, unsentText } from './badges';
import type { Row } from './folder';

/** Of every row, so that lists know the place of each without measuring. */
export const HEIGHT = 64;
/**
 * Row 10 starts at 64 * 10 = 640. This holds only while the row style uses the same HEIGHT and no
 * list puts gaps between its rows.
 */
export const layoutOf = (_: unknown, index: number) => ({ length: HEIGHT, offset: HEIGHT * index, index });

/** Somebody has put it there, or something below it, and I have not looked at it yet. */
const isNew = (state: State, { owner, nodeId }: Row) =>
  !!state.newFiles[owner]?.some((place) => place === nodeId || indexedObjects(state).nodeId.get(place)?.tree_path.includes(nodeId));

/**
 * Any one of these four takes the menu away, both from the button and from a long press.
 */
const hasOptions = ({ hideOptions, protected: isProtected, pending, is_recycle_bin }: Row) =>
  !hideOptions && !isProtected && !pending && !is_recycle_bin;

const Picture = ({ file }: { file: Row }) => {
  const { jid, name, thumbnail } = file;
  // Without a thumbnail the icon is chosen from the file itself and nothing is fetched.
  if (!thumbnail) return <SvgUri width={32} height={32} svgXmlData={objectIcon(file)} />;
  const url = buildEndpoint(ApiEndpoints.OBJECT_PREFIX + thumbnail);
  // The tag depends on the jid alone and stays the same when a file gets a new thumbnail. The key
  // changes then, so the image is mounted afresh instead of keeping the old one.
  return <EncryptedImage key={thumbnail} tag={`t_${jid}`} name={name} url={url} style={styles.thumbnail} resizeMode="cover" />;
};

type Properties = {
  file: Row;
  /** What cannot be chosen is dimmed. */
  selectable?: boolean;
  /** On the colour of what an incident shares. */
  inResources?: boolean;
  /**
   * Gets the file, so that a list can pass one lasting function to all its rows and memo can skip
   * those whose props are unchanged.
   */
  onPress: (file: Row) => void;
  onOptions?: (file: Row) => void;
};

/** A stored object, or a folder. */
export const FileListItem = memo(({ file, selectable = true, inResources, onPress, onOptions }: Properties) => {
  const { t } = useTranslation();
  const theme = useSelect((state) => state.theme);
  // For a folder this also holds when something new lies anywhere below it. The selector gives a
  // plain boolean, so further news in the same folder does not draw the row again.
  const highlight = useSelect((state) => isNew(state, file));
  const status = useSelect((state) => statusOf(state, file));
  // Undefined if the list offers no options or the file allows none; then the button is left out
  // and a long press does nothing.
  const openOptions = onOptions && hasOptions(file) ? () => onOptions(file) : undefined;

  const name = getFileName(file);
  const unsent = unsentText(file);
  // Spoken in this order: name, new content, unsent, status. Parts that are missing or false are
  // filtered out before joining, so no stray commas are left.
  const label = [name, highlight && t('mobile:newContent'), unsent && t(unsent), status?.label];
  // White letters cannot be read on orange.
  const color = highlight ? '#000' : theme.textColor.PRIMARY;
  return (
    <View
      style={[
        styles.row,
        inResources && styles.inResources,
        highlight && styles.highlight,
        highlight && keepsColors,
        !selectable && styles.dimmed,
      ]}
    >
      <Touch
        aria-label={label.filter(Boolean).join(', ')}
        disabled={!selectable}
        onPress={() => onPress(file)}
        onLongPress={openOptions}
        style={styles.press}
      >
        <View style={styles.picture}>
          <Picture file={file} />
        </View>
        <View style={styles.texts}>
          <MiddleText maxFontSizeMultiplier={1.2} style={[styles.name, { color }]}>
            {name}
          </MiddleText>
          <Badges file={file} isNew={highlight} color={highlight ? '#000' : theme.textColor.SECONDARY} />
        </View>
        <DownloadBar file={file} />
      </Touch>
      {openOptions && (
        <IconButton
          iconLibrary="Ionicons"
          iconName="ellipsis-horizontal"
          iconSize={28}
          iconColor={highlight ? '#000' : theme.iconColor}
          btnStyle={styles.options}
          onPress={openOptions}
          accessibilityLabel={`${t('common:labels:options')}, ${name}`}
        />
      )}
    </View>
  );
});
// The component is an arrow function inside memo and would have no name in developer tools or
// warnings.
FileListItem.displayName = 'FileListItem';

/**
 * Order matters where these are combined: highlight comes after row and inResources, so its border
 * colour wins.
 */
const styles = StyleSheet.create({
  row: { ...centeredRow, height: HEIGHT, borderBottomWidth: StyleSheet.hairlineWidth, borderColor: 'rgba(100,100,100,1)' },
  inResources: { borderColor: QM_WHITE },
  highlight: { backgroundColor: QM_ORANGE, borderColor: QM_WHITE },
  dimmed: { opacity: 0.3 },
  press: { ...centeredRow, flex: 1, height: '100%', gap: 12, paddingHorizontal: 10 },
  picture: { alignItems: 'center', width: 40 },
  thumbnail: { width: 35, height: 35 },
  texts: { flex: 1 },
  name: { ...font.BOLD, fontSize: 18, lineHeight: 24 },
  options: { width: 58, height: '100%' },
});
