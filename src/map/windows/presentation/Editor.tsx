/*
 * Draws the two editors for a single setting, a slider for numbers and a list of radio buttons for
 * choices, in a common frame at the bottom edge. Neither has a save button: a move or a tap is
 * reported to the caller at once, and closing is left to the caller as well. The slider deals only
 * in positions from 0 to 100; what they mean in pixels, percent or metres per pixel is for the
 * caller to work out, both for the text and for the stored value.
 */
import { useState, type ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { MODAL_BACKGROUND, QM_GREEN, QM_LIGHT_GREEN, QM_WHITE } from '../../../core/colors';
import { isRightToLeft } from '../../../platform/direction';
import { CloseButton } from '../../../ui/CloseButton';
import { Shield } from '../../../ui/Layer';
import { NumberBox } from '../../../ui/NumberBox';
import { RangeSlider, roundThumb } from '../../../ui/RangeSlider';
import { centeredRow, font, fullWidth } from '../../../ui/styles';
import { useBelowTalk } from '../../../ui/talkButton';
import { Touch } from '../../../ui/Touch';
import { CheckMark } from '../Check';

type FrameProps = { title: string; onClose: () => void; children: ReactNode };

/** Lies at the bottom, so that the map shows what each change does. */
const Frame = ({ title, onClose, children }: FrameProps) => {
  // Undefined until the first layout has been measured, so useBelowTalk has to be called with
  // undefined first.
  const [height, setHeight] = useState<number>();
  useBelowTalk(height);
  return (
    <>
      <View style={styles.editor} onLayout={({ nativeEvent }) => setHeight(nativeEvent.layout.height)}>
        <View style={styles.header}>
          <Text role="heading" style={styles.title}>
            {title}
          </Text>
          <CloseButton color={QM_GREEN} size={20} onPress={onClose} />
        </View>
        {children}
      </View>
      <Shield />
    </>
  );
};

/**
 * Defined outside the slider, so that its identity stays the same from render to render.
 */
const TrackMarkComponent = () => <View style={styles.mark} />;

/**
 * The number of entries in value decides how many places can be set: one for a single setting, two
 * for the ends of a range, such as [0, 14].
 */
type SliderProps = {
  title: string;
  /** Where the thumbs begin, from 0 to 100. */
  value: readonly number[];
  /**
   * Gets the whole list, including the positions that did not move.
   */
  onSave: (positions: number[]) => void;
  /**
   * Called on each render with the current positions, so the text follows the thumbs.
   */
  renderInfo: (positions: readonly number[]) => string;
  /** Where the map's own scale lies. */
  position?: number;
  onClose: () => void;
};

/** Each movement counts at once. Where texts run from right to left the places are typed. */
export const PresentationSlider = ({ title, value, onSave, renderInfo, position, onClose }: SliderProps) => {
  // The prop gives only the start. From then on the positions live here, so that rounding in the
  // stored value cannot shift a thumb: changesOf turns an opacity position of 41 into 105, and
  // positionsOf would turn that into 41.18.
  const [positions, setPositions] = useState(value);
  // Expects the full list in its original order, because changesOf matches positions to fields by
  // their index.
  const move = (next: number[]) => {
    setPositions(next);
    onSave(next);
  };
  return (
    <Frame title={title} onClose={onClose}>
      <Text accessibilityLiveRegion="polite" style={styles.info}>
        {renderInfo(positions)}
      </Text>
      {isRightToLeft() ? (
        <View style={styles.numbers}>
          {positions.map((position, index) => (
            <NumberBox
              key={index}
              // It is never empty, so only screen readers come to know it. The title above says the same to all others.
              placeholder={`${title} ${index + 1}`}
              bound={100}
              value={position}
              style={styles.number}
              onChange={(next) => move(positions.map((other, place) => (place === index ? next : other)))}
            />
          ))}
        </View>
      ) : (
        <RangeSlider
          accessibilityLabel={title}
          value={positions}
          minimumValue={0}
          maximumValue={100}
          step={1}
          onChange={(_, all) => move(all)}
          marks={position ? [position] : []}
          renderMark={TrackMarkComponent}
          trackStyle={styles.track}
          thumbStyle={roundThumb(28, QM_WHITE)}
          minimumTrackTintColor={QM_LIGHT_GREEN}
          maximumTrackTintColor="#666"
        />
      )}
    </Frame>
  );
};

type PickerProps = {
  title: string;
  /**
   * When it is missing or matches no option, no radio button is checked.
   */
  value?: string;
  options: readonly { value: string; text: string }[];
  onSelect: (value: string) => void;
  onClose: () => void;
};

/** It stays open, so that one can try. */
export const Picker = ({ title, value, options, onSelect, onClose }: PickerProps) => (
  <Frame title={title} onClose={onClose}>
    <View role="radiogroup" aria-label={title}>
      {options.map((option) => (
        <Touch
          key={option.value}
          role="radio"
          aria-checked={option.value === value}
          onPress={() => onSelect(option.value)}
          style={styles.option}
        >
          <Text style={styles.text}>{option.text}</Text>
          <CheckMark role="radio" checked={option.value === value} size={24} />
        </Touch>
      ))}
    </View>
  </Frame>
);

/**
 * The mark and the track share the height of 8, so that the mark fills the track from edge to
 * edge. Change them together.
 */
const styles = StyleSheet.create({
  editor: { ...fullWidth, bottom: 0, paddingHorizontal: 15, paddingBottom: 12, backgroundColor: MODAL_BACKGROUND },
  header: { ...centeredRow, justifyContent: 'space-between', minHeight: 50 },
  title: { flex: 1, color: QM_LIGHT_GREEN, ...font.BOLD, fontSize: 18 },
  info: { minHeight: 44, color: QM_WHITE, ...font.REGULAR, fontSize: 16, lineHeight: 22 },
  track: { height: 8, borderRadius: 4 },
  numbers: { flexDirection: 'row', gap: 15 },
  number: { flex: 1, minWidth: 0 },
  mark: { width: 15, height: 8, backgroundColor: '#04cfff' },
  option: { ...centeredRow, justifyContent: 'space-between', minHeight: 48 },
  text: { color: QM_WHITE, ...font.REGULAR, fontSize: 16 },
});
