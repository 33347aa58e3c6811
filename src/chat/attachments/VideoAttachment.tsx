/*
 * Plays a film within the message, with its controls laid over it. The playing state comes from
 * usePlayback; added here are the size of the area, whether the film can be shown yet and when the
 * controls are visible. A press on play mounts the player, onLoad brings duration and size, and
 * begin marks the film as ready and starts it. Before that a tap on the area opens the file,
 * afterwards it shows or hides the controls.
 */
import { useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet, View } from 'react-native';
import { QM_GRAYSCALE_3 } from '../../core/colors';
import { FileIcons } from '../../icons/files';
import { MediaPlayer } from '../../ui/media/MediaPlayer';
import { RangeSlider } from '../../ui/RangeSlider';
import { absMiddle, cover, fullWidth, topLeft, topRight } from '../../ui/styles';
import { Touch } from '../../ui/Touch';
import type { AttachmentProperties } from './Attachment';
import { Info } from './Info';
import { mediaWidth, usePlayback } from './media';
import { MediaButton, PlayButton } from './MediaButtons';
import { videoSize, videoSizeBeforeLoad } from './sizes';

const HIDE_MS = 3000;

/** The buttons over a film that plays come with a touch, and go by themselves. */
const useControls = (isPlaying: boolean) => {
  const [wanted, setWanted] = useState(false);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  // A timer left running would set state after the component has gone.
  useEffect(() => () => clearTimeout(timer.current), []);
  const keep = () => {
    // One timer at most is running. With a touch at 0 seconds and another call at 2, the controls
    // go at 5 seconds and not at 3.
    clearTimeout(timer.current);
    timer.current = setTimeout(() => setWanted(false), HIDE_MS);
  };
  // A film at rest shows its controls whatever was wanted, so they come back by themselves when it
  // pauses or ends.
  return {
    shown: wanted || !isPlaying,
    keep,
    flip: () => {
      clearTimeout(timer.current);
      if (!isPlaying) return;
      setWanted(!wanted);
      // Here wanted still has the value of this render, despite the call above. False means that
      // the controls are just being shown, and only then is there something to hide later.
      if (!wanted) keep();
    },
  };
};

/** Plays a film in the conversation. */
export const VideoAttachment = ({ id, jid, file, sent, hidden, onPress, onLongPress }: AttachmentProperties) => {
  const { t } = useTranslation();
  const playback = usePlayback(id, file);
  const { load, hasFailed, isPlaying, duration, position, sound, onSound, stop, autoplay, seek, setDuration, properties } = playback;
  // The shape of the film is not known before it loads, so a square keeps its place. As a function
  // this is worked out only for the first render.
  const [size, setSize] = useState(() => {
    const side = videoSizeBeforeLoad(mediaWidth());
    return { width: side, height: side };
  });
  // The number of the load that can be shown, not a mere yes. If load 1 was ready and then failed,
  // the next press makes load 2, and the 1 kept here no longer matches until the new player
  // reports.
  const [ready, setReady] = useState<number>();
  const isReady = ready === load && !hasFailed;
  const { shown, keep, flip } = useControls(isPlaying);
  const open = () => {
    stop();
    onPress();
  };
  // Reached from onReadyForDisplay, or straight from onLoad when there is no picture to wait for.
  const begin = () => {
    setReady(load);
    autoplay();
  };

  return (
    <View>
      <View style={[styles.area, size]}>
        {load > 0 && (
          <MediaPlayer
            {...properties}
            key={load}
            jid={jid}
            onLoad={(report) => {
              // This also clears an earlier failure in usePlayback, so a player that loads after
              // an error counts as working again.
              setDuration(Math.max(0, report.duration));
              setSize(videoSize(report.naturalSize, mediaWidth()));
              // A sound that was stored as a film.
              if (!report.naturalSize.width) begin();
            }}
            onReadyForDisplay={begin}
          />
        )}
        <Pressable aria-hidden tabIndex={-1} onPress={isReady ? flip : open} onLongPress={onLongPress} style={cover} />
        {(!load || hasFailed || (isReady && shown)) && (
          <View style={[cover, absMiddle]} pointerEvents="box-none">
            <PlayButton playback={playback} name={file?.name} />
          </View>
        )}
        {isReady && shown && (
          <>
            <View style={topLeft}>
              <MediaButton kind="popup" onPress={open} />
            </View>
            <View style={topRight}>
              <MediaButton kind={sound ? 'sound' : 'mute'} onPress={onSound} />
            </View>
            <View style={styles.slider}>
              <RangeSlider
                value={position}
                maximumValue={duration}
                onChange={(seconds) => {
                  seek(seconds);
                  // Each move of the slider puts off the hiding, or the controls would vanish
                  // under the finger. At rest they stay anyway and need no timer.
                  if (isPlaying) keep();
                }}
                accessibilityLabel={t('common:labels:progress')}
              />
            </View>
          </>
        )}
      </View>
      <Touch onPress={open} onLongPress={onLongPress} aria-label={file?.name}>
        <Info name={file?.name} icon={FileIcons.video()} sent={sent} width={size.width} hidden={hidden} />
      </Touch>
    </View>
  );
};

const styles = StyleSheet.create({
  area: { overflow: 'hidden', borderWidth: 1, borderColor: QM_GRAYSCALE_3, backgroundColor: '#000' },
  slider: { ...fullWidth, bottom: 0, justifyContent: 'center', height: 44, paddingHorizontal: 12 },
});
