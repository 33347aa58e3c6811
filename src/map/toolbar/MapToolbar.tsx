/*
 * Draws the tools at the foot of a map or image and connects them to handlers that take the
 * toolbar as their first argument. MapToolbar shows either one open panel or the windows plus the
 * Footer, and the Footer holds the line style panel or the bar that fits the tool and selection.
 * State comes from two places: the toolbar's own, through useToolbarState, and the store, through
 * useSelect. Presses go back through bound handlers, which change one or the other. Over the
 * footer lies a cover that is renewed whenever the buttons change their meaning.
 */
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { shallowEqual } from 'react-redux';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { kindOf } from '../../data/drawings/kinds';
import { CommonIcons } from '../../icons/common';
import { LinearGradient } from '../../platform/gradient';
import { useSelect } from '../../store/hooks';
import { IconButton } from '../../ui/IconButton';
import { Shield } from '../../ui/Layer';
import { cover, fullWidth, HANDLE_HEIGHT, STATUS_BAR_HEIGHT, TAB_BAR_HEIGHT } from '../../ui/styles';
import { TALK_SIZE, useBelowTalk, useTalkSide } from '../../ui/talkButton';
import { useIsAcross } from '../../ui/useIsAcross';
import { LineStyle } from '../bars/LineStyle';
import { NotesModal } from '../bars/NotesModal';
import { RenderTools } from '../bars/RenderTools';
import { SelectionInfo } from '../bars/SelectionInfo';
import { SelectionModal, type SelectionModalProps } from '../bars/SelectionModal';
import {
  convertToTransform,
  handleChangeTool,
  handleTogglePanSelect,
  onSelectIcon,
  toggleAnnotations,
  toggleIconPalette,
} from './drawingTools';
import { closeNotes, deleteSelection, handleHide, lockSelection, onSelectionEdit, saveNotes, undoChange } from './editing';
import { handleFileOpen } from './files';
import { handlePanToSearchMarker } from './finding';
import { handleToggleLabel, hidesLabel } from './labels';
import { listAnnotations, listExternalLocations, listFeatureLayersFeatures, listFiles, listResources } from './lists';
import { BARS, handleCloseInfo, hasOptions, openOptionsMenu, PANELS, SELECTION, WINDOWS } from './modules';
import { handleGetDirections, handleNavMenu, handleProfileOpen, handleTrackResource, trackedResource } from './people';
import { canEdit, selectionRights } from './permissions';
import { selectionOf } from './selection';
import {
  handleLineStyleUpdate,
  handleTextSize,
  toggleColorPalette,
  toggleLineStylePalette,
  updateGridOrigin,
  updateGridSize,
} from './style';
import { toolOf, TOOL_TYPE, useToolbarState, type Toolbar } from './toolbar';

type Properties = { toolbar: Toolbar };

/**
 * One shared array, so that the selector in IdleBar returns the same reference while no palette is
 * there. A new [] on each run would look like a change.
 */
const NO_ICONS: { file_name: string }[] = [];

/**
 * The selection is compared item by item, so a newly built list with the same items does not cause
 * a render.
 */
const useSelection = (toolbar: Toolbar) => useSelect((now) => selectionOf(toolbar, now), shallowEqual);
/**
 * Works out the selection again inside the selector, so that the rights and the selection they
 * belong to come from the same state.
 */
const useRights = (toolbar: Toolbar) => useSelect((now) => selectionRights(now, toolbar.host(), selectionOf(toolbar, now)), shallowEqual);

/** Each of these does something to the toolbar, whatever else it is given. */
const bind = <Table extends Record<string, (toolbar: Toolbar, ...given: any[]) => unknown>>(toolbar: Toolbar, table: Table) =>
  Object.fromEntries(Object.entries(table).map(([name, handler]) => [name, (...given: unknown[]) => handler(toolbar, ...given)])) as {
    /**
     * Strips the leading toolbar from each handler's parameters and its result from the type:
     * (toolbar, jid) => unknown becomes (jid) => void. An entry that is no such handler becomes
     * never.
     */
    [name in keyof Table]: Table[name] extends (toolbar: Toolbar, ...given: infer Given) => unknown ? (...given: Given) => void : never;
  };

/**
 * The names are props of SelectionModal, which satisfies checks without widening the types that
 * bind needs. An entry must take the toolbar first, because bind passes it in.
 */
const SELECTION_BUTTONS = {
  onDelete: deleteSelection,
  onTransform: convertToTransform,
  onViewResources: listResources,
  onViewExternalLocations: listExternalLocations,
  onViewListFeatureLayer: listFeatureLayersFeatures,
  // Takes the toolbar just to fit bind; the profile needs no more than the jid.
  onViewProfile: (_: Toolbar, jid: string) => handleProfileOpen(jid),
  setTracking: handleTrackResource,
  onNavMenu: handleNavMenu,
  onEdit: onSelectionEdit,
  onList: listFiles,
  onOpen: handleFileOpen,
  onAnnotations: listAnnotations,
  onGridSize: updateGridSize,
  onGridOrigin: updateGridOrigin,
  onColor: toggleColorPalette,
  onLineStyle: toggleLineStylePalette,
  onTextSize: handleTextSize,
  toggleLabel: handleToggleLabel,
  onLock: lockSelection,
  onGetDirections: (_, feature) => void handleGetDirections(feature),
  onHide: handleHide,
} satisfies { [name in keyof SelectionModalProps]?: (toolbar: Toolbar, ...given: any[]) => unknown };

/** What can be done with what is selected. */
const SelectionBar = ({ toolbar }: Properties) => {
  const { currentTool, penColor, gridSize, textSize } = useToolbarState(toolbar);
  const selection = useSelection(toolbar);
  const rights = useRights(toolbar);
  const tracked = useSelect((now) => trackedResource(toolbar, now));
  // A label can be toggled for a single item only, so with two or more selected this is false.
  const isHidden = useSelect((now) => selection.length === 1 && hidesLabel(toolbar, selection[0], now));
  // Bound once, so the handlers keep their identity between renders and stay with the toolbar of
  // the first one. SELECTION is spread last, so its entry wins where both tables have the same
  // name.
  const [buttons] = useState(() => bind(toolbar, { ...SELECTION_BUTTONS, ...SELECTION }));
  // Needs at least one selected item, which is why Bars picks this bar only for a selection that
  // is not empty. The first item sets the shown style for all: a color "ff0000" becomes "#ff0000",
  // and a property that is missing or 0 gives way to the toolbar's value.
  const { properties } = selection[0];
  return (
    <SelectionModal
      {...rights}
      {...buttons}
      selection={selection}
      color={properties.color ? `#${properties.color}` : penColor}
      gridSize={properties['grid-size'] || gridSize}
      textSize={properties.textSize || textSize}
      trackedResource={tracked}
      isTransforming={currentTool === TOOL_TYPE.TRANSFORM}
      labelToggled={isHidden}
    />
  );
};

const TOOL_BUTTONS = {
  togglePanSelect: handleTogglePanSelect,
  onToolChange: handleChangeTool,
  onAnnotationPress: toggleAnnotations,
  toggleColorPalette,
  toggleIconPalette,
  // Changes the toolbar's own pen color and leaves the store alone.
  onSelectPenColor: (toolbar: Toolbar, penColor: string) => toolbar.set({ penColor }),
  onSelectIcon,
};

/** Nothing is selected, and the hand holds no tool. */
const IdleBar = ({ toolbar }: Properties) => {
  const { type } = toolbar.host();
  const { currentTool, penColor, showAnnotations, showIconPalette } = useToolbarState(toolbar);
  // Kept apart from the toolbar's state because the right to draw depends on the store and can
  // change while the bar is open.
  const mayDraw = useSelect((now) => canEdit(now, toolbar.host()));
  const icons: typeof NO_ICONS = useSelect(({ iconPalettes }) => iconPalettes.default ?? NO_ICONS);
  // Bound on the first render only, as in SelectionBar.
  const [buttons] = useState(() => bind(toolbar, TOOL_BUTTONS));
  return (
    <RenderTools
      type={type}
      currentTool={currentTool}
      penColor={penColor}
      showAnnotations={showAnnotations}
      showIconPalette={showIconPalette}
      icons={icons}
      {...buttons}
      canEdit={mayDraw}
      selection={[]}
      toggleOptionsMenu={hasOptions(toolbar) ? () => openOptionsMenu(toolbar) : undefined}
    />
  );
};

const LinePanel = ({ toolbar }: Properties) => {
  const { t } = useTranslation();
  const { lineStart, lineEnd, lineWidth } = useToolbarState(toolbar);
  // The line endings depend on what is selected, so the panel hides them by the rights of the
  // selection.
  const { canSetLineEndings } = useRights(toolbar);
  return (
    <LineStyle
      visible
      title={t('wb:lineStyle')}
      start={lineStart}
      end={lineEnd}
      thickness={lineWidth}
      hideEnding={!canSetLineEndings}
      onUpdate={(style) => handleLineStyleUpdate(toolbar, style)}
      onClose={() => toolbar.set({ lineStylePalette: false })}
    />
  );
};

/**
 * Three stops of black, from 85% opaque to fully opaque. Being a constant, the list is the same
 * object on each render.
 */
const SHADE = ['rgba(0,0,0,0.85)', 'rgba(0,0,0,0.9)', 'rgba(0,0,0,1)'] as const;

const Bars = ({ toolbar }: Properties) => {
  const { currentTool, showNotesMenu, search } = useToolbarState(toolbar);
  const selection = useSelection(toolbar);
  const isSelect = currentTool === TOOL_TYPE.SELECT;
  // Any tool but select and pan. SelectionInfo shows for these even with nothing selected; for
  // select it needs a selection and closed notes, and for pan it stays hidden.
  const isInHand = !isSelect && currentTool !== TOOL_TYPE.PAN;
  // A tool with a bar of its own comes first, whatever is selected. Otherwise the selection
  // decides between the other two.
  const Bar = BARS[toolOf(toolbar)] ?? (selection.length > 0 ? SelectionBar : IdleBar);
  return (
    <>
      <LinearGradient colors={SHADE} style={cover} />
      <NotesModal
        selection={selection}
        show={showNotesMenu}
        onSave={(texts) => saveNotes(toolbar, texts)}
        onClose={() => closeNotes(toolbar)}
      />
      <SelectionInfo
        tool={currentTool}
        selection={selection}
        show={isInHand || (isSelect && selection.length > 0 && !showNotesMenu)}
        onClose={() => handleCloseInfo(toolbar)}
        searching={search?.running}
        searchResults={search?.results}
        searchError={search?.error}
        onPanToSearchMarker={(...place) => handlePanToSearchMarker(toolbar, ...place)}
      />
      <Bar toolbar={toolbar} />
    </>
  );
};

/** Beside the thumb that has just done what was not meant. */
const Undo = ({ toolbar }: Properties) => {
  const { t } = useTranslation();
  const { steps, currentTool } = useToolbarState(toolbar);
  const isBesideTalk = useTalkSide() > 0;
  // The bar of a line takes its points back.
  if (steps.length === 0 || kindOf(currentTool)?.made === 'taps') return null;
  // The Shield is keyed by the number of steps, so an undo that goes from 3 steps to 2 mounts a
  // new one over the button.
  return (
    <View style={isBesideTalk ? styles.besideTalk : styles.undo}>
      <IconButton
        accessibilityLabel={t('wb:undo')}
        svgFunction={CommonIcons.undo()}
        svgWidth={28}
        svgHeight={28}
        btnStyle={styles.undoButton}
        onPress={() => undoChange(toolbar)}
      />
      <Shield key={steps.length} />
    </View>
  );
};

/** Everything that puts other buttons under the finger, or gives the same one another meaning. */
const useOffer = (toolbar: Toolbar) => {
  const { currentTool, showAnnotations, showIconPalette, showNotesMenu, lineStylePalette } = useToolbarState(toolbar);
  // Returned as text so that it is compared by content. The list itself is built anew on each run
  // and would count as a change every time.
  const held = useSelect((now) => {
    const { labelSettings } = now.whiteboardViews[toolbar.host().view] ?? {};
    // Locking changes which buttons make sense without changing the selection, so each id goes in
    // together with its lock.
    const locks = selectionOf(toolbar, now).map(({ id, properties }) => [id, properties.lock]);
    return JSON.stringify([locks, labelSettings, trackedResource(toolbar, now), now.whiteboards.isStamping]);
  });
  // One string, which Footer uses as a key: if any part differs, SecondTap is mounted afresh.
  return [currentTool, showAnnotations, showIconPalette, showNotesMenu, lineStylePalette, held].join();
};

/** A glove taps twice. What the first tap has brought does not take the second one, nor does the map where a list was. */
const SecondTap = ({ height }: { height: number }) => {
  // Keeps the height from the moment of mounting, which is that of the footer before the change.
  // If it shrinks from 200 to 80 the cover stays at 200; if it grows from 80 to 200 the cover
  // follows. So both the old and the new buttons are covered.
  const [before] = useState(height);
  return (
    <View style={[styles.second, { height: Math.max(before, height) }]} pointerEvents="box-none">
      <Shield />
    </View>
  );
};

/** The strip on top, the tabs, and the handle below them. */
const ABOVE_MAP = STATUS_BAR_HEIGHT + TAB_BAR_HEIGHT + HANDLE_HEIGHT;

const Footer = ({ toolbar }: Properties) => {
  const { height } = useWindowDimensions();
  const isBesideTalk = useIsAcross();
  // What is left between the parts above and, unless the talk button stands beside the footer,
  // that button. In a window 800 high the footer gets at most 520, or this room if it is less.
  const room = height - ABOVE_MAP - (isBesideTalk ? 0 : TALK_SIZE);
  const { lineStylePalette } = useToolbarState(toolbar);
  // Unknown until the first layout; SecondTap takes 0 until then. useBelowTalk is told the
  // measured height, so it must follow every layout.
  const [own, setOwn] = useState<number>();
  useBelowTalk(own);
  // box-none lets touches beside the buttons through to the map. SecondTap comes last, so that it
  // lies over the footer.
  return (
    <View style={styles.bottom} pointerEvents="box-none">
      <Undo toolbar={toolbar} />
      <View
        style={[styles.footer, { maxHeight: Math.min(height * 0.65, room) }]}
        onLayout={({ nativeEvent }) => setOwn(nativeEvent.layout.height)}
      >
        {lineStylePalette ? <LinePanel toolbar={toolbar} /> : <Bars toolbar={toolbar} />}
      </View>
      <SecondTap key={useOffer(toolbar)} height={own ?? 0} />
    </View>
  );
};

/** The tools at the bottom of a map or an image. */
export const MapToolbar = ({ toolbar, visible = true }: Properties & { visible?: boolean }) => {
  const { currentTool, selection } = useToolbarState(toolbar);
  const count = selection.length;
  // Transforming needs something to transform. This arises when the selection empties while that
  // tool is still in use.
  const isEmptyHanded = currentTool === TOOL_TYPE.TRANSFORM && count === 0;
  // Stands before the early returns, as hooks must, so the tool is left even while the toolbar is
  // not visible. It runs after the render, since the handler changes the state that is being read
  // here.
  useEffect(() => {
    if (isEmptyHanded) handleTogglePanSelect(toolbar);
  }, [isEmptyHanded, toolbar]);

  if (!visible) return null;
  // The first open panel in the order of PANELS wins, and it replaces the windows and the footer
  // altogether.
  const open = PANELS.find(({ isOpen }) => isOpen(toolbar));
  if (open) return <open.Panel toolbar={toolbar} />;
  return (
    <>
      {WINDOWS.map((Window, index) => (
        <Window key={index} toolbar={toolbar} />
      ))}
      <Footer toolbar={toolbar} />
    </>
  );
};

const styles = StyleSheet.create({
  bottom: { ...fullWidth, bottom: 0 },
  second: { ...fullWidth, bottom: 0 },
  undo: { alignSelf: 'flex-end', margin: 10 },
  // Across there is no room above a high panel, which leaves some at its end.
  besideTalk: { position: 'absolute', bottom: 74, end: 6, zIndex: 1 },
  undoButton: { width: 52, height: 52, borderRadius: 26, backgroundColor: 'rgba(0,0,0,0.8)' },
  footer: { paddingBottom: 10, overflow: 'hidden', backgroundColor: 'rgba(0,0,0,0.5)' },
});
