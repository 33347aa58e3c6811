/*
 * Lays out a sound as a strip with buttons and a slider above a bar with its name. The playing
 * state lives in usePlayback: the first press on play raises load from 0 to 1, which mounts the
 * player. Its onLoad then sets the duration, and with that isLoaded brings in the slider and the
 * other buttons. Since load is also the key, an attempt after a failure gets a new player.
 */
import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet, View } from 'react-native';
import { QM_GRAYSCALE_3 } from '../../core/colors';
import { FileIcons } from '../../icons/files';
import { MediaPlayer } from '../../ui/media/MediaPlayer';
import { RangeSlider } from '../../ui/RangeSlider';
import { centeredRow, topLeft } from '../../ui/styles';
import type { AttachmentProperties } from './Attachment';
import { Info } from './Info';
import { MediaButton, PlayButton } from './MediaButtons';
import { mediaWidth, usePlayback } from './media';

/** Plays a sound in the conversation. */
export const AudioAttachment = ({ id, jid, file, sent, hidden, onPress, onLongPress }: AttachmentProperties) => {
  const { t } = useTranslation();
  const playback = usePlayback(id, file);
  const { load, isLoaded, duration, position, sound, onSound, stop, autoplay, seek, setDuration, properties } = playback;
  // The box has a border of 2 on either side, so the bar inside gets 4 less: 296 where this is
  // 300.
  const width = mediaWidth();
  // Stopping clears the chosen message, which pauses the player, so the sound does not run on
  // behind the opened file.
  const open = () => {
    stop();
    onPress();
  };

  return (
    // It holds buttons, one of which does the same.
    <Pressable tabIndex={-1} onPress={open} onLongPress={onLongPress} style={[styles.box, { width }]}>
      <View style={styles.strip}>
        <PlayButton playback={playback} name={file?.name} />
        {load > 0 && (
          <View style={isLoaded ? topLeft : styles.player}>
            <MediaPlayer
              {...properties}
              key={load}
              jid={jid}
              onLoad={(report) => {
                // A duration of -1 becomes 0. That still counts as loaded, because usePlayback
                // compares with undefined, and it hands the slider 1 as its maximum.
                setDuration(Math.max(0, report.duration));
                autoplay();
              }}
            />
          </View>
        )}
        {isLoaded && (
          <>
            <View style={styles.slider}>
              <RangeSlider value={position} maximumValue={duration} onChange={seek} accessibilityLabel={t('common:labels:progress')} />
            </View>
            <MediaButton kind="popup" onPress={open} />
            <MediaButton kind={sound ? 'sound' : 'mute'} onPress={onSound} />
          </>
        )}
      </View>
      <Info name={file?.name} icon={FileIcons.audio()} sent={sent} width={width - 4} hidden={hidden} />
    </Pressable>
  );
};

const styles = StyleSheet.create({
  box: { borderWidth: 2, borderColor: QM_GRAYSCALE_3, backgroundColor: '#000' },
  strip: { ...centeredRow, minHeight: 66 },
  player: { flex: 1, minHeight: 66 },
  slider: { flex: 1, paddingHorizontal: 8 },
});
