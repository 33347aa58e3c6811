/*
 * Shows icon files as a scrolling grid of touchable cells. The number of columns comes from the
 * window width less the margin that useTalkSide gives, and a touch hands the whole icon entry to
 * onSelect. A file name serves as list key, as the end of the picture's URL and, through iconName,
 * as the spoken label.
 */
import { FlatList, StyleSheet, useWindowDimensions } from 'react-native';
import { ApiEndpoints } from '../../net/endpoints';
import { buildEndpoint } from '../../net/servers';
import { EncryptedImage } from '../../ui/EncryptedImage';
import { touchTarget } from '../../ui/styles';
import { useTalkSide } from '../../ui/talkButton';
import { Touch } from '../../ui/Touch';

/** An icon that a department puts on its maps. */
export type PaletteIcon = { file_name: string };

/**
 * An icon of 40 with a padding of 3 and a margin of 3 at each side: 40 + 6 + 6.
 */
const CELL = 52;

/** What an icon shows, as far as its file's name says so. */
export const iconName = (file: string) => file.replace(/\.\w+$/, '').replaceAll(/[_-]+/g, ' ');

export const MapIcon = ({ file, size }: { file: string; size: number }) => (
  <EncryptedImage
    key={file}
    tag="mapIcon"
    name={file}
    url={buildEndpoint(ApiEndpoints.WHITEBOARD_ICON + file)}
    resizeMode="contain"
    style={{ width: size, height: size }}
  />
);

type Properties = { icons: readonly PaletteIcon[]; show?: boolean; onSelect: (icon: PaletteIcon) => void };

/** The department's icons. There may be hundreds. */
export const IconPallete = ({ icons, show, onSelect }: Properties) => {
  const marginEnd = useTalkSide();
  // A window 360 wide with no margin gives floor(360 / 52) = 6 columns; the lower bound of 1 holds
  // where not even one cell fits.
  const columns = Math.max(Math.floor((useWindowDimensions().width - marginEnd) / CELL), 1);
  if (!show) return null;
  // FlatList can't change numColumns while mounted, so the key makes a new list when the count
  // changes, as on rotation. It also rejects a columnWrapperStyle for a single column.
  return (
    <FlatList
      key={columns}
      data={icons}
      numColumns={columns}
      keyExtractor={({ file_name }) => file_name}
      renderItem={({ item }) => (
        <Touch aria-label={iconName(item.file_name)} style={styles.cell} onPress={() => onSelect(item)}>
          <MapIcon file={item.file_name} size={40} />
        </Touch>
      )}
      columnWrapperStyle={columns > 1 && styles.row}
      style={[styles.list, { marginEnd }]}
    />
  );
};

const styles = StyleSheet.create({
  list: { flexGrow: 0, flexShrink: 1, marginVertical: 8 },
  row: { justifyContent: 'center' },
  cell: { ...touchTarget, margin: 3, padding: 3, borderRadius: 4, backgroundColor: 'rgba(255,255,255,0.25)' },
});
