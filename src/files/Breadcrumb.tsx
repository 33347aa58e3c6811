/*
 * Draws the bar over a list of files: an arrow to the parent, a home button, and the folders
 * between the root and the open one. It works out the path from the tree_path of the open node and
 * the index of known objects, and keeps no state of its own. Each press only reports a node id
 * through onOpen; the owner decides what opens. At the root there is no node, so just the home
 * button and the root's name remain.
 */
import { useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { QM_BLACK, QM_LIGHT_GREEN, QM_ORANGE } from '../core/colors';
import { getFileName } from '../data/files/fileNames';
import { indexedObjects } from '../data/files/selectors';
import type { NodeId } from '../data/files/types';
import { CommonIcons } from '../icons/common';
import { isRightToLeft } from '../platform/direction';
import { inOneLine } from '../platform/longText';
import type { State } from '../store/access';
import { useSelect } from '../store/hooks';
import { FontIcon } from '../ui/FontIcon';
import { IconButton } from '../ui/IconButton';
import { Touch } from '../ui/Touch';
import { centeredRow, font, keepsColors, touchTarget } from '../ui/styles';
import type { OpenFolder, Row } from './folder';

const Chevron = () => <FontIcon name={isRightToLeft() ? 'chevron-left' : 'chevron-right'} size={10} color={QM_LIGHT_GREEN} />;

/** The tab opens in the folder that was left last, from which no row leads to what is new in the others. */
const hasNewsElsewhere = (state: State, { owner, nodeId, tree_path: above }: Row) =>
  !!state.newFiles[owner]?.some((place) => {
    // The last place in a path is the top of its container. With 7 open below 3, a new object
    // whose path is 9, 8, 3 marks the home button, while 9, 7, 3 does not, as it lies below the
    // open folder. An object that is not in the index does not count.
    const path = indexedObjects(state).nodeId.get(place)?.tree_path;
    return path?.at(-1) === above.at(-1) && !path?.includes(nodeId);
  });

/**
 * Asks for just the fields it needs, so the file picker can pass an object it has put together
 * itself.
 */
type Properties = {
  folder: Pick<OpenFolder, 'node' | 'root' | 'rootNodeId' | 'rootName'>;
  onOpen: (nodeId: NodeId) => void;
};

/** Where the open folder lies, and the way up from there. */
export const Breadcrumb = ({ folder: { node, root, rootNodeId, rootName }, onOpen }: Properties) => {
  const { t } = useTranslation();
  // Used to scroll to the end whenever the content changes size, so that the open folder is in
  // sight and the ones above it are reached by scrolling back.
  const line = useRef<ScrollView>(null);
  const isMarked = useSelect((state) => !!node && hasNewsElsewhere(state, node));
  const places = useSelect((state) => indexedObjects(state).nodeId);
  // Drops the first place and looks up the rest, which run upwards to the root: 12, 7, 3 leaves 7
  // and 3, shown as 3, 7 after the reversal below. Places without a record are skipped, except a
  // root that was handed in. The array is new at each render, so reversing it in place leaves the
  // stored path alone.
  const above = (node?.tree_path ?? []).slice(1).flatMap((place) => places.get(place) ?? (root && place === rootNodeId ? root : []));

  return (
    <View style={styles.bar}>
      {node && (
        <IconButton
          svgFunction={CommonIcons.upArrowRightIcon(QM_LIGHT_GREEN)}
          svgWidth={18}
          svgHeight={18}
          onPress={() => onOpen(node.parentNodeId)}
          accessibilityLabel={t('common:actions:back')}
        />
      )}
      <IconButton
        iconName="home"
        iconSize={18}
        iconColor={isMarked ? '#000' : QM_LIGHT_GREEN}
        btnStyle={isMarked && styles.marked}
        onPress={() => onOpen(rootNodeId)}
        accessibilityLabel={[root ? getFileName(root) : rootName, isMarked && t('mobile:newContent')].filter(Boolean).join(', ')}
      />
      {node ? (
        <>
          <Chevron />
          <ScrollView
            ref={line}
            horizontal
            showsHorizontalScrollIndicator={false}
            keyboardShouldPersistTaps="handled"
            onContentSizeChange={() => line.current?.scrollToEnd({ animated: false })}
            contentContainerStyle={styles.line}
          >
            {above.reverse().map((folder) => (
              <Touch key={folder.nodeId} onPress={() => onOpen(folder.nodeId)} style={[touchTarget, styles.folder]}>
                <Text style={styles.name}>{inOneLine(getFileName(folder))}</Text>
                <Chevron />
              </Touch>
            ))}
            <Text role="heading" style={[styles.name, styles.current]}>
              {inOneLine(getFileName(node))}
            </Text>
          </ScrollView>
        </>
      ) : (
        <Text role="heading" numberOfLines={1} style={[styles.name, styles.current]}>
          {rootName}
        </Text>
      )}
    </View>
  );
};

const styles = StyleSheet.create({
  bar: { ...centeredRow, height: 48, backgroundColor: QM_BLACK },
  marked: { ...keepsColors, backgroundColor: QM_ORANGE },
  line: { alignItems: 'center', paddingEnd: 10 },
  folder: { flexDirection: 'row', gap: 8 },
  name: { color: QM_LIGHT_GREEN, ...font.REGULAR, fontSize: 16, paddingStart: 8 },
  current: { flexShrink: 1, ...font.BOLD },
});
