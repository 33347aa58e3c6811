/*
 * Draws the strip that chooses between video and photo, the trigger, and the button for the other
 * lens. createStrip is called once per mounted bar and keeps the animated shift, the last settled
 * place and the current owner in its closure. A swipe or a press moves the strip first; only when
 * that movement has finished does the owner's onChange run, and the new mode then comes back as a
 * property. While recording, or when only photos can be taken, the strip is hidden and swipes are
 * refused.
 */
import { memo, useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Animated, Easing, PanResponder, StyleSheet, Text, View } from 'react-native';
import { GOLD } from '../core/colors';
import { IMAGE, VIDEO } from '../data/camera/enums';
import { CommonIcons } from '../icons/common';
import { nativeDriver } from '../platform/animation';
import { isRightToLeft } from '../platform/direction';
import { IconButton } from '../ui/IconButton';
import { centeredRow, font, textBaseSize } from '../ui/styles';
import { Touch } from '../ui/Touch';

type Mode = typeof IMAGE | typeof VIDEO;

/**
 * Width of one choice. Two of them make a strip of 240 with its centre between them, so each
 * choice's own middle lies 60 from the centre, and a shift of 60 the other way brings it there.
 */
const WIDTH = 120;
/** Where the strip stands when that choice is in the middle. */
const OFFSETS: Record<Mode, number> = { [VIDEO]: WIDTH / 2, [IMAGE]: -WIDTH / 2 };
/**
 * The order belongs to the signs in OFFSETS: video stands on the left and needs a shift to the
 * right. The reversed style keeps it on the left in right-to-left layouts.
 */
const MODES = [
  { label: 'camera:mode:video', value: VIDEO },
  { label: 'camera:mode:photo', value: IMAGE },
] as const;

const TRIGGERS = {
  photo: { icon: CommonIcons.capturePhotoIcon, label: 'common:labels:capture' },
  record: { icon: CommonIcons.recordIcon, label: 'common:actions:record' },
  stop: { icon: CommonIcons.recordStopIcon, label: 'common:actions:stop' },
} as const;

const MOVE_MS = 250;
/** A finger that moves less wants to press something. */
const SWIPES_FROM = 5;
/**
 * How far a finger has to travel to change the mode. At 59 to the right it is video, at -59 photo,
 * and at 58 either way nothing is chosen.
 */
const DECIDES_FROM = 59;

const pendingMode = (distance: number): Mode | undefined =>
  distance >= DECIDES_FROM ? VIDEO : distance <= -DECIDES_FROM ? IMAGE : undefined;

/** The strip of modes: a swipe or a press brings one to its middle, and the owner hears of it once it is there. */
const createStrip = (mode: Mode) => {
  const shift = new Animated.Value(OFFSETS[mode]);
  // Where the strip last came to rest, and where a swipe that was too short returns to.
  let place = OFFSETS[mode];
  let owner = { isShown: true, onChange: (_: Mode) => {} };

  // onEnd runs only if the movement was not interrupted, so a strip caught on its way reports no
  // change.
  const move = (toValue: number, onEnd?: () => void) => {
    const movement = { toValue, duration: MOVE_MS, easing: Easing.out(Easing.cubic), useNativeDriver: nativeDriver };
    Animated.timing(shift, movement).start(({ finished }) => finished && onEnd?.());
  };
  // place changes together with the report to the owner, so until the strip arrives snapBack still
  // leads to the old choice.
  const choose = (next: Mode) =>
    move(OFFSETS[next], () => {
      place = OFFSETS[next];
      owner.onChange(next);
    });
  const snapBack = () => move(place);
  // Reads owner at the time of the touch, since the handlers are made once but isShown changes.
  const takes = (_: unknown, { dx }: { dx: number }) => owner.isShown && Math.abs(dx) > SWIPES_FROM;

  const { panHandlers } = PanResponder.create({
    onMoveShouldSetPanResponder: takes,
    onMoveShouldSetPanResponderCapture: takes,
    // Short of the deciding distance the strip drifts with the finger's speed. Beyond it no new
    // drift is started, and the release settles the matter.
    onPanResponderMove: (_, { dx, vx }) => {
      if (!pendingMode(dx)) Animated.decay(shift, { velocity: vx, deceleration: 0.99, useNativeDriver: nativeDriver }).start();
    },
    // From photo, a swipe of 70 to the right gives video and moves the strip from -60 to 60; one
    // of 30 brings it back to -60.
    onPanResponderRelease: (_, { dx }) => {
      const next = pendingMode(dx);
      if (next) choose(next);
      else snapBack();
    },
    onPanResponderTerminate: snapBack,
  });
  // Replaces the owner without building the strip anew, which would lose its shift and a swipe in
  // progress.
  const belongTo = (next: typeof owner) => void (owner = next);
  return { shift, choose, panHandlers, belongTo };
};

type Properties = {
  mode: Mode;
  isRecording: boolean;
  /** The camera takes photos only. */
  noOptions: boolean;
  handleCapture: () => void;
  handleModeChange: (mode: Mode) => void;
  handleCameraSwap: () => void;
};

const SWAP = 30;

/** What the camera takes, its trigger, and the way to the other lens. */
export const BottomControlBar = memo(({ mode, isRecording, noOptions, handleCapture, handleModeChange, handleCameraSwap }: Properties) => {
  const { t } = useTranslation();
  const isShown = !isRecording && !noOptions;
  // Only the first render's mode places the strip; after that it moves by choose and snapBack.
  const [{ shift, choose, panHandlers, belongTo }] = useState(() => createStrip(mode));
  // Keeps the long-lived handlers supplied with the latest isShown and callback after a render.
  useEffect(() => belongTo({ isShown, onChange: handleModeChange }), [belongTo, isShown, handleModeChange]);

  // Photo mode is looked at first, so isRecording only matters for video.
  const trigger = mode === IMAGE ? TRIGGERS.photo : isRecording ? TRIGGERS.stop : TRIGGERS.record;
  return (
    <View style={[styles.bar, isRecording && styles.clear]} {...panHandlers}>
      {isShown && (
        <Animated.View role="radiogroup" style={[styles.strip, isRightToLeft() && styles.reversed, { transform: [{ translateX: shift }] }]}>
          {MODES.map(({ label, value }) => (
            <Touch key={value} role="radio" aria-checked={mode === value} onPress={() => choose(value)} style={styles.choice}>
              <Text style={[styles.label, mode === value && styles.chosen]}>{t(label)}</Text>
            </Touch>
          ))}
        </Animated.View>
      )}
      <View style={styles.buttons}>
        {!isRecording && <View style={styles.side} />}
        <IconButton
          svgFunction={trigger.icon()}
          svgWidth={60}
          svgHeight={60}
          onPress={handleCapture}
          accessibilityLabel={t(trigger.label)}
        />
        {!isRecording && (
          <IconButton
            svgFunction={CommonIcons.reverseCamera()}
            svgWidth={SWAP}
            svgHeight={SWAP}
            btnStyle={styles.side}
            onPress={handleCameraSwap}
            accessibilityLabel={`${t('common:labels:camera')}: ${t('common:actions:change')}`}
          />
        )}
      </View>
    </View>
  );
});
// memo wraps an arrow function without a name, so developer tools need one given here.
BottomControlBar.displayName = 'BottomControlBar';

/**
 * side has the same width for the empty view on the left as for the lens button on the right,
 * which keeps the trigger in the middle.
 */
const styles = StyleSheet.create({
  bar: { alignItems: 'center', gap: 12, paddingTop: 8, paddingBottom: 16, overflow: 'hidden', backgroundColor: 'rgba(0,0,0,0.5)' },
  // As high as before, so that nothing moves under the finger.
  clear: { justifyContent: 'flex-end', minHeight: 140, backgroundColor: 'transparent' },
  strip: { flexDirection: 'row' },
  reversed: { flexDirection: 'row-reverse' },
  choice: { alignItems: 'center', justifyContent: 'center', width: WIDTH, minHeight: 44 },
  label: {
    paddingHorizontal: 12,
    paddingVertical: 5,
    borderWidth: 1,
    borderRadius: 14,
    borderColor: 'transparent',
    color: '#fff',
    ...font.REGULAR,
    fontSize: textBaseSize,
  },
  chosen: { borderColor: GOLD, color: GOLD, ...font.BOLD },
  buttons: { ...centeredRow, gap: 40 },
  side: { width: 60, height: 60 },
});
