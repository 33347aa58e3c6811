import { useEffect, useLayoutEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Animated, PanResponder, Pressable, StyleSheet, useWindowDimensions, View, type ViewStyle } from 'react-native';
import { PTT_BUTTON as COLOR } from '../core/colors';
import { CHANNEL_STATE } from '../data/pushToTalk/slice';
import { TYPE } from '../data/pushToTalk/vendors';
import { ShellIcons } from '../icons/shell';
import { useSelect } from '../store/hooks';
import { hiddenWhen } from '../ui/Layer';
import { SvgUri } from '../ui/SvgUri';
import { MOVING_RETENTION, STATUS_BAR_HEIGHT, TAB_BAR_HEIGHT } from '../ui/styles';
import { TALK_SIZE as BUTTON_SIZE, useTalkPlace } from '../ui/talkButton';
import { useIsAcross } from '../ui/useIsAcross';
import { held, useHold } from './useHold';

/** Above a keyboard there may be less room below the tabs and the title, which names for whom one writes. A glove still meets this. */
const SMALLEST_SIZE = 72;
const TITLE_BOTTOM = STATUS_BAR_HEIGHT + 2 * TAB_BAR_HEIGHT;
const DRAG_HANDLE_SIZE = 20;
/** In lower windows the button reaches the middle, and covers even alerts there: they have to stand on top. */
export const ROOM_BELOW = 700;
/** Around the grip; fingers need more than the eye. The round button leaves room for a part of it. */
const GRIP_AREA = 48;
const GRIP_OVERLAP = (GRIP_AREA - DRAG_HANDLE_SIZE) / 2;

const COLOURS: Record<number, string> = {
  [CHANNEL_STATE.OPEN]: COLOR.OPEN,
  [CHANNEL_STATE.STARTING]: COLOR.BROADCASTING,
  [CHANNEL_STATE.BROADCASTING]: COLOR.BROADCASTING,
};

/** Moves with the finger from wherever it lies. */
const createDrag = () => {
  const offset = new Animated.ValueXY();
  const { panHandlers } = PanResponder.create({
    onStartShouldSetPanResponder: () => true,
    onPanResponderTerminationRequest: () => false,
    onPanResponderGrant: () => offset.extractOffset(),
    onPanResponderMove: (_, { dx, dy }) => offset.setValue({ x: dx, y: dy }),
    onPanResponderRelease: () => offset.flattenOffset(),
    onPanResponderTerminate: () => offset.flattenOffset(),
  });
  return { offset, panHandlers };
};

/** The buttons at the end of each row of a list. */
const ROW_BUTTONS = 64;

/** In the middle; across, where there is nothing but a middle, at the side. */
const startingSide = (isAcross: boolean, width: number, size: number) =>
  isAcross ? { end: ROW_BUTTONS } : { start: width / 2 - size / 2 - GRIP_AREA + GRIP_OVERLAP };

/** Talks while it is held; the grip beside it moves it out of the way. */
export const FloatButton = ({ onPressIn, onPressOut }: { onPressIn: () => void; onPressOut: () => void }) => {
  const { t } = useTranslation();
  const state = useSelect(({ pushToTalk }) => pushToTalk.channel?.state);
  const type = useSelect(({ pushToTalk }) => pushToTalk.configuration?.type);
  const [{ offset, panHandlers }] = useState(createDrag);
  const { width, height } = useWindowDimensions();
  const { height: footer, isFixed } = useTalkPlace();
  const isCovered = useSelect(({ modalMetadata }) => !!modalMetadata);
  const isAcross = useIsAcross();
  // Above the buttons of a tab.
  const bottom = isAcross ? 60 : footer;
  const size = Math.max(SMALLEST_SIZE, Math.min(BUTTON_SIZE, height - bottom - TITLE_BOTTOM));
  const place = { bottom, ...startingSide(isAcross, width, size) };
  // Moved down over a high panel, it would lie below the window once that has closed.
  useLayoutEffect(() => {
    offset.y.stopAnimation((y) => {
      const kept = Math.min(Math.max(y, bottom + size - height), 0);
      if (kept === y) return;
      offset.flattenOffset();
      offset.y.setValue(kept);
    });
  }, [offset, bottom, size, height]);
  // Where it was moved to upright it would cover something else across.
  useEffect(() => {
    offset.setOffset({ x: 0, y: 0 });
    offset.setValue({ x: 0, y: 0 });
  }, [isAcross, offset]);

  // Not by `disabled`: the channel is taken as soon as somebody talks, and the release has to be heard all the same.
  const isOpen = state === CHANNEL_STATE.OPEN;
  const hold = useHold(onPressIn, onPressOut);
  const face = type === TYPE.ZELLO ? ShellIcons.zelloButton : ShellIcons.defaultButton;

  return (
    <Animated.View
      style={[styles.row, place, !isFixed && { transform: offset.getTranslateTransform() }]}
      pointerEvents="box-none"
      {...hiddenWhen(isCovered)}
    >
      <View role="img" style={[styles.gripArea, isFixed && styles.gone]} aria-label={t('common:actions:move')} {...panHandlers}>
        <View style={styles.grip}>
          <SvgUri width={DRAG_HANDLE_SIZE} height={DRAG_HANDLE_SIZE} svgXmlData={ShellIcons.dragHandle()} />
        </View>
      </View>
      <Pressable
        role="button"
        aria-label={t('common:nouns:ptt')}
        aria-disabled={!isOpen}
        pressRetentionOffset={MOVING_RETENTION}
        {...hold}
        onPressIn={() => isOpen && hold.onPressIn()}
        style={({ pressed }) => [held, styles.button, { width: size, height: size }, pressed && styles.pressed]}
      >
        <SvgUri width={size} height={size} svgXmlData={face(COLOURS[state ?? -1] ?? COLOR.OTHER)} style={styles.face} />
      </Pressable>
    </Animated.View>
  );
};

const raised = { backgroundColor: '#FFFFFFCC', boxShadow: '-3px 2px 5px rgba(0,0,0,0.75)' } satisfies ViewStyle;

const styles = StyleSheet.create({
  row: { position: 'absolute', zIndex: 1000, flexDirection: 'row' },
  gripArea: { zIndex: 1, alignItems: 'center', justifyContent: 'center', width: GRIP_AREA, height: GRIP_AREA, marginEnd: -GRIP_OVERLAP },
  gone: { opacity: 0, pointerEvents: 'none' },
  grip: { ...raised, borderRadius: 4 },
  button: { ...raised, borderRadius: BUTTON_SIZE / 2 },
  // The button is round, its picture is not: what shows beside it can be touched.
  face: { pointerEvents: 'none' },
  pressed: { transform: [{ scale: 0.94 }] },
});
