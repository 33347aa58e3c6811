/*
 * Draws the main bar of the map and, above it, the annotation picker, the colours and the icons,
 * each as its flag says. It holds no state of its own: the owner passes the current tool, the
 * selection and the flags, and a press goes back to it through a callback. canEdit and the
 * selection decide which of the editing buttons appear.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import { QM_LIGHT_GREEN } from '../../core/colors';
import { TOOL_TYPE } from '../../data/drawings/tools';
import { CommonIcons } from '../../icons/common';
import { FileIcons } from '../../icons/files';
import { TabIcons } from '../../icons/tabs';
import { useSelect } from '../../store/hooks';
import { AnnotationPicker, type ToolbarKind } from './AnnotationPicker';
import { Bar, BarButton } from './Bar';
import { ColorPicker } from './ColorPicker';
import { ColorSwatch } from './ColorSwatch';
import { IconPallete, type PaletteIcon } from './IconPallete';

export type RenderToolsProps = {
  type: ToolbarKind;
  canEdit?: boolean;
  currentTool: string;
  /**
   * Just its length counts here: with something selected the button for the drawing tools gives
   * way to the one for deleting.
   */
  selection: readonly unknown[];
  penColor: string;
  showAnnotations?: boolean;
  showColorPallete?: boolean;
  showIconPalette?: boolean;
  icons: readonly PaletteIcon[];
  togglePanSelect: () => void;
  onToolChange: (tool: string) => void;
  /**
   * Called by both the delete button and the drawing tools button; the receiver has to tell them
   * apart by the selection.
   */
  onAnnotationPress: () => void;
  toggleColorPalette: () => void;
  toggleIconPalette: () => void;
  /** Without it there is no menu. */
  toggleOptionsMenu?: () => void;
  onSelectPenColor: (color: string) => void;
  onSelectIcon: (icon: PaletteIcon) => void;
};

/** The bar of somebody who looks at the map, with the palettes that open above it. */
export const RenderTools = (properties: RenderToolsProps) => {
  const { type, canEdit, currentTool, selection, penColor, showAnnotations, showColorPallete, showIconPalette, icons } = properties;
  const { t } = useTranslation();
  // For buttons that are not active; it follows the theme.
  const plain = useSelect(({ theme }) => theme.iconColor);
  const isPan = currentTool === TOOL_TYPE.PAN;
  // The pan or select button is lit while neither of these is open; an open colour palette leaves
  // it lit. With PAN current and the icons open, it is drawn in the plain colour and isOn is
  // false.
  const isBusy = showAnnotations || showIconPalette;

  // A tool other than PAN or SELECT gets no button for the mode. Without canEdit that button still
  // shows the mode but has no onPress, and the buttons for drawing or deleting, colour and icons
  // are left out.
  return (
    <>
      {!showAnnotations && <View style={styles.spacer} />}
      {showAnnotations && <AnnotationPicker type={type} onToolChange={properties.onToolChange} />}
      <ColorPicker show={showColorPallete} onSelect={properties.onSelectPenColor} />
      <IconPallete icons={icons} show={showIconPalette} onSelect={properties.onSelectIcon} />
      <Bar>
        {(isPan || currentTool === TOOL_TYPE.SELECT) && (
          <BarButton
            label={t(isPan ? 'wb:panTool' : 'wb:selectTool')}
            caption={t(isPan ? 'common:actions:move' : 'common:actions:select')}
            glyph={isPan ? 'arrows' : 'mouse-pointer'}
            color={isBusy ? plain : QM_LIGHT_GREEN}
            width={25}
            isOn={!isBusy}
            onPress={canEdit ? properties.togglePanSelect : undefined}
          />
        )}
        {canEdit && (
          <>
            {selection.length ? (
              <BarButton
                label={t('wb:deleteSelection')}
                caption={t('common:actions:delete')}
                icon={FileIcons.trashIcon('red')}
                onPress={properties.onAnnotationPress}
              />
            ) : (
              <BarButton
                label={t('wb:drawingTools')}
                caption={t('wb:tools')}
                icon={CommonIcons.pencil(showAnnotations ? QM_LIGHT_GREEN : plain)}
                width={25}
                height={25}
                isOpen={!!showAnnotations}
                onPress={properties.onAnnotationPress}
              />
            )}
            <BarButton label={t('wb:setPenColor')} caption={t('common:labels:color')} onPress={properties.toggleColorPalette}>
              <ColorSwatch color={penColor} />
            </BarButton>
            <BarButton
              label={t('wb:iconPalette')}
              caption={t('common:labels:icons')}
              glyph="star"
              color={showIconPalette ? QM_LIGHT_GREEN : plain}
              width={25}
              isOpen={!!showIconPalette}
              onPress={properties.toggleIconPalette}
            />
          </>
        )}
        {properties.toggleOptionsMenu && (
          <BarButton
            label={t('common:labels:options')}
            caption={t('common:labels:options')}
            icon={TabIcons.menuBarsIcon('white')}
            width={25}
            height={25}
            onPress={properties.toggleOptionsMenu}
          />
        )}
      </Bar>
    </>
  );
};

/**
 * Takes the free height while no annotation picker is there, so that the palettes and the bar stay
 * at the lower end.
 */
const styles = StyleSheet.create({ spacer: { flexGrow: 1 } });
