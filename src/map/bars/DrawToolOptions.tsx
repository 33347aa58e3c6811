/*
 * Draws a bar whose buttons follow from the active tool: kindOf looks the tool up, and the options
 * of the kind it finds decide which settings get a button. The present colour, grid size and text
 * size come in as props and are shown on those buttons. Nothing is kept here; a press goes
 * straight to a callback of the owner, whose new props then redraw the bar.
 */
import { memo } from 'react';
import { useTranslation } from 'react-i18next';
import { QM_WHITE } from '../../core/colors';
import { kindOf, type Kind } from '../../data/drawings/kinds';
import { getFeatureTypeIcon } from '../../icons/choice';
import { CommonIcons } from '../../icons/common';
import { MapToolIcons } from '../../icons/mapTools';
import { Bar, BarButton, ToolMark } from './Bar';
import { ColorSwatch } from './ColorSwatch';
import { GridSize } from './GridSize';

type DrawToolOptionsProps = {
  tool: string;
  color: string;
  gridSize: number;
  textSize: number;
  onColor: () => void;
  onGridSize: () => void;
  /**
   * hasEndings is true if the kind of the tool has a lineEnd field.
   */
  onLineStyle: (hasEndings: boolean) => void;
  onTextSize: () => void;
  onUndo: () => void;
  onAccept: () => void;
};
/** What can be set while a tool draws. */
export const DrawToolOptions = memo((properties: DrawToolOptionsProps) => {
  const { tool, color, gridSize, textSize } = properties;
  const { t } = useTranslation();
  const kind = kindOf(tool);
  // Without a kind for the tool this gives undefined, so no setting is shown, and the undo and
  // done buttons, which need a kind made by taps, stay away too.
  const has = (option: Kind['options'][number]) => kind?.options.includes(option);
  return (
    <Bar>
      <ToolMark icon={kind && getFeatureTypeIcon(tool)} name={kind && t(kind.name)} />
      {has('gridSize') && (
        <BarButton label={t('wb:gridSize')} caption={t('wb:gridSize')} onPress={properties.onGridSize}>
          <GridSize size={gridSize} />
        </BarButton>
      )}
      {has('color') && (
        <BarButton label={t('wb:setPenColor')} caption={t('common:labels:color')} onPress={properties.onColor}>
          <ColorSwatch color={color} />
        </BarButton>
      )}
      {has('textSize') && (
        <BarButton
          label={t('wb:textSize')}
          caption={t('wb:textSize')}
          icon={MapToolIcons.textSizeToolIcon(QM_WHITE, textSize)}
          width={36}
          onPress={properties.onTextSize}
        />
      )}
      {has('lineStyle') && (
        <BarButton
          label={t('wb:lineStyle')}
          caption={t('wb:lineStyle')}
          icon={MapToolIcons.lineWidthToolIcon()}
          width={38}
          height={24}
          onPress={() => properties.onLineStyle(!!kind?.fields.includes('lineEnd'))}
        />
      )}
      {kind?.made === 'taps' && (
        <>
          <BarButton
            label={t('wb:undo')}
            caption={t('wb:undo')}
            icon={CommonIcons.undo()}
            width={34}
            height={34}
            onPress={properties.onUndo}
          />
          <BarButton
            label={t('common:actions:done')}
            caption={t('common:actions:done')}
            icon={CommonIcons.check()}
            width={34}
            height={34}
            onPress={properties.onAccept}
          />
        </>
      )}
    </Bar>
  );
});
// An arrow function passed straight to memo gets no name of its own, so the one for React's
// developer tools is set by hand.
DrawToolOptions.displayName = 'DrawToolOptions';
