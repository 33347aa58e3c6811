/*
 * Turns the state of a player into icon buttons with labels for screen readers. The buttons keep
 * no state: the parent passes it in, and a press goes back to the parent's handler.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet } from 'react-native';
import { QM_WHITE } from '../../core/colors';
import { CommonIcons } from '../../icons/common';
import { FileIcons } from '../../icons/files';
import { IconButton } from '../../ui/IconButton';
import type { Playback } from './media';

/**
 * The icons are functions, so each is made when its button renders. Sound and mute share one label
 * because they are two states of one switch.
 */
const KINDS = {
  popup: { icon: () => FileIcons.popupIcon(QM_WHITE), label: 'common:actions:open' },
  sound: { icon: () => CommonIcons.sound(), label: 'mobile:sound' },
  mute: { icon: () => CommonIcons.mute(), label: 'mobile:sound' },
};

export const MediaButton = ({ kind, onPress }: { kind: keyof typeof KINDS; onPress: () => void }) => {
  const { t } = useTranslation();
  // The kind is the state that holds now, not what a press will bring: for sound the label is
  // followed by a colon and the word for on. The popup button has no state and reads its label
  // alone.
  const { icon, label } = KINDS[kind];
  return (
    <IconButton
      svgFunction={icon()}
      svgWidth={24}
      svgHeight={24}
      btnStyle={styles.small}
      onPress={onPress}
      accessibilityLabel={kind === 'popup' ? t(label) : `${t(label)}: ${t(kind === 'sound' ? 'common:actions:on' : 'common:actions:off')}`}
    />
  );
};

/** Names what it plays: several may stand below each other. */
export const PlayButton = ({ playback: { isPlaying, toggle }, name = '' }: { playback: Playback; name?: string }) => {
  const { t } = useTranslation();
  // Unlike the sound switch, this shows what a press will do: pause while it plays, play
  // otherwise.
  return (
    <IconButton
      svgFunction={isPlaying ? CommonIcons.pauseIcon(QM_WHITE) : CommonIcons.playIcon(QM_WHITE)}
      svgWidth={36}
      svgHeight={36}
      btnStyle={styles.play}
      onPress={toggle}
      accessibilityLabel={`${t(isPlaying ? 'common:actions:pausePreview' : 'common:actions:playPreview')}, ${name}`}
    />
  );
};

const styles = StyleSheet.create({ small: { width: 44, height: 44 }, play: { width: 60, height: 60 } });
