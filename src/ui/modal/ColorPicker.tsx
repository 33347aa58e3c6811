/*
 * Edits one or two colours as drafts and hands them to `onColor` only on confirmation; cancelling
 * just closes. Both drafts live in `paints`, and `mode` says which of them the number boxes, the
 * swatches and the opacity control change, all through `edit`. The colour and its opacity are kept
 * apart, so changing one leaves the other as it was. The same controls stand beside the palette in
 * a low, wide window and above it otherwise.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native';
import tinycolor from 'tinycolor2';
import { COLOR_PALETTE, QM_LIGHT_GREEN } from '../../core/colors';
import { MapToolIcons } from '../../icons/mapTools';
import { isRightToLeft } from '../../platform/direction';
import { LinearGradient } from '../../platform/gradient';
import { ConfirmCancelButtons } from '../ConfirmCancelButtons';
import { NumberBox } from '../NumberBox';
import { CLEAR_TRACK, RangeSlider, roundThumb } from '../RangeSlider';
import { SvgUri } from '../SvgUri';
import { Touch } from '../Touch';
import { cover, touchTarget } from '../styles';
import type { FrameProps } from './frame';

/**
 * `alpha` runs from 0 to 1. `hex` has to be of the form #rrggbb, because `Opacity` appends two
 * more digits to it.
 */
type Paint = { hex: string; alpha: number };
type Mode = 'stroke' | 'fill';

const EDGE = '#ccc';
const THUMB = roundThumb(28, 'grey');

const MODES = {
  stroke: { icon: MapToolIcons.strokeColorIcon, label: 'wb:setPenColor' },
  fill: { icon: MapToolIcons.fillColorIcon, label: 'wb:setFillColor' },
} as const;
const PARTS = [
  { part: 'r', label: 'mobile:red' },
  { part: 'g', label: 'mobile:green' },
  { part: 'b', label: 'mobile:blue' },
] as const;

/**
 * Splits a colour text into its two parts: "#ff000080" becomes the hex "#ff0000" and an alpha of
 * about 0.5. A missing or empty text gives the standard, and so does one that tinycolor cannot
 * parse, which then counts as opaque.
 */
const read = (text: string | undefined, standard: string): Paint => {
  const colour = tinycolor(text || standard);
  return colour.isValid() ? { hex: colour.toHexString(), alpha: colour.getAlpha() } : { hex: standard, alpha: 1 };
};
/**
 * Joins the two parts again as #rrggbbaa: "#ff0000" with an alpha of 0.5 gives "#ff000080".
 */
const textOf = ({ hex, alpha }: Paint) => tinycolor(hex).setAlpha(alpha).toHex8String();

/** Edits the colour of lines, and where it is asked for that of areas and their opacities. */
export const ColorPicker = ({ metadata, theme, onClose }: FrameProps) => {
  const { showFill, showAlpha, onColor } = metadata;
  const { t } = useTranslation();
  const { width, height } = useWindowDimensions();
  // A window of 800 by 400 is low; one of 400 by 800 is not, nor is one of 1200 by 600.
  const isLow = height < width && height < 500;
  const [mode, setMode] = useState<Mode>('stroke');
  // Both drafts are filled even when only lines are asked for; `showFill` decides later whether
  // the second can be edited and is returned. The request is taken over on the first render only.
  const [paints, setPaints] = useState({ stroke: read(metadata.color, '#0000ff'), fill: read(metadata.fillColor, '#000000') });
  const edited = paints[mode];
  // Merges a partial change into the paint of the current mode, starting from the latest state,
  // and leaves the other paint untouched.
  const edit = (change: Partial<Paint>) => setPaints((current) => ({ ...current, [mode]: { ...current[mode], ...change } }));

  const confirm = () => {
    // Without `showAlpha` the opacity is dropped, even if the colour came in with one.
    const result = (paint: Paint) => (showAlpha ? textOf(paint) : paint.hex);
    // When no fill is asked for, the key `fillColor` is absent from the result, not present with
    // an undefined value.
    onColor?.({ color: result(paints.stroke), ...(showFill && { fillColor: result(paints.fill) }) });
    onClose();
  };
  const modes: Mode[] = showFill ? ['stroke', 'fill'] : ['stroke'];

  const controls = (
    <>
      <View style={styles.row} role="radiogroup">
        {modes.map((name) => (
          <ModeBox
            key={name}
            name={name}
            paint={paints[name]}
            edited={name === mode}
            height={isLow ? 80 : 150}
            hasIcon={showFill}
            onPress={setMode}
          />
        ))}
      </View>
      <View style={styles.row}>
        {PARTS.map(({ part, label }) => (
          <NumberBox
            key={part}
            label={t(label)}
            value={tinycolor(edited.hex).toRgb()[part]}
            onChange={(value) => edit({ hex: tinycolor({ ...tinycolor(edited.hex).toRgb(), [part]: value }).toHexString() })}
            style={styles.share}
          />
        ))}
      </View>
      {showAlpha && <Opacity paint={edited} onChange={(alpha) => edit({ alpha })} />}
    </>
  );
  // As many columns as fingers can tell apart
  const swatchCell = [touchTarget, { width: isLow ? '16.6%' : '12.5%' } as const];
  // A swatch changes the hex alone. The extra cell at the end does the reverse: it sets the alpha
  // to 0 and keeps the hex, so raising the opacity afterwards brings the same colour back.
  const palette = (
    <View style={styles.palette}>
      {COLOR_PALETTE.map(({ hex }) => (
        <Touch key={hex} aria-label={hex} style={swatchCell} onPress={() => edit({ hex })}>
          <View style={[styles.swatch, { backgroundColor: hex }]} />
        </Touch>
      ))}
      {showAlpha && (
        <Touch aria-label={`${t('common:labels:opacity')} 0`} style={swatchCell} onPress={() => edit({ alpha: 0 })}>
          <SvgUri width={35} height={35} svgXmlData={MapToolIcons.transparentSwatchIcon()} />
        </Touch>
      )}
    </View>
  );
  const buttons = <ConfirmCancelButtons theme={theme} handleRequestClose={onClose} handleAction={confirm} />;

  // In the low layout the buttons scroll along with the controls; in the other one they stay
  // outside the scrolling part, below it.
  return isLow ? (
    <View style={styles.low}>
      <ScrollView contentContainerStyle={styles.column} style={styles.share}>
        {controls}
        {buttons}
      </ScrollView>
      <ScrollView style={styles.third}>{palette}</ScrollView>
    </View>
  ) : (
    <>
      <ScrollView contentContainerStyle={styles.column} style={styles.scroll}>
        {controls}
        {palette}
      </ScrollView>
      {buttons}
    </>
  );
};

type ModeBoxProps = { name: Mode; paint: Paint; edited: boolean; height: number; hasIcon?: boolean; onPress: (name: Mode) => void };

const ModeBox = ({ name, paint, edited, height, hasIcon, onPress }: ModeBoxProps) => {
  const { t } = useTranslation();
  // Decides between a black and a white icon. A paint with an alpha of 0.5 or less counts as dark
  // whatever its hex is: white at 0.3 gets a white icon, white at 0.8 a black one.
  const isBright = paint.alpha > 0.5 && tinycolor(paint.hex).isLight();
  return (
    <Touch
      role="radio"
      aria-checked={edited}
      aria-label={t(MODES[name].label)}
      onPress={() => onPress(name)}
      style={[styles.mode, { height, borderColor: edited ? QM_LIGHT_GREEN : EDGE, backgroundColor: textOf(paint) }]}
    >
      {hasIcon && <SvgUri width={32} height={32} svgXmlData={MODES[name].icon(isBright ? '#000' : '#fff')} />}
    </Touch>
  );
};

const Opacity = ({ paint, onChange }: { paint: Paint; onChange: (alpha: number) => void }) => {
  const { t } = useTranslation();
  const label = t('common:labels:opacity');
  if (isRightToLeft()) {
    // The box works in whole percent while the paint keeps a fraction: an alpha of 0.502 is shown
    // as 50, and typing 30 stores 0.3.
    const percent = Math.round(paint.alpha * 100);
    return <NumberBox label={label} placeholder="0-100" bound={100} value={percent} onChange={(value) => onChange(value / 100)} />;
  }
  // The gradient behind the slider runs from the colour with `00` appended, which is fully clear,
  // to the opaque colour, left to right like the slider's values.
  return (
    <View>
      <LinearGradient colors={[`${paint.hex}00`, paint.hex]} start={{ x: 0, y: 0 }} end={{ x: 1, y: 0 }} style={[cover, styles.gradient]} />
      <RangeSlider value={paint.alpha} onChange={onChange} accessibilityLabel={label} {...CLEAR_TRACK} thumbStyle={THUMB} />
    </View>
  );
};

const styles = StyleSheet.create({
  low: { flex: 1, flexDirection: 'row', gap: 10 },
  scroll: { flexGrow: 0, flexShrink: 1, marginBottom: 10 },
  column: { gap: 10 },
  row: { flexDirection: 'row', gap: 10 },
  share: { flex: 1 },
  third: { width: '33%', flexGrow: 0 },
  mode: { flex: 1, alignItems: 'center', justifyContent: 'center', borderWidth: 2 },
  palette: { flexDirection: 'row', flexWrap: 'wrap' },
  swatch: { width: 35, height: 35, borderWidth: 1, borderColor: '#555' },
  gradient: { borderWidth: 1, borderColor: EDGE },
});
