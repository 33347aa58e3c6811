/*
 * Renders one of four things in the same place: the running time, the resolution menu, the flash
 * menu or the normal bar. Recording comes first, then an open menu, then the bar. The camera's
 * settings come in as properties and changes leave through the callbacks; the only state here is
 * which menu was opened and for which camera and mode. Choosing a value reports it and then
 * returns to the bar.
 */
import { memo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { GOLD } from '../core/colors';
import { CameraResolution, FLASH_AUTO, FLASH_OFF, FLASH_ON, VIDEO } from '../data/camera/enums';
import type { CameraSettings } from '../data/camera/settings';
import { ToggleMic } from '../icons/calls';
import { CommonIcons } from '../icons/common';
import { BackArrow } from '../ui/BackArrow';
import { IconButton } from '../ui/IconButton';
import { centeredRow, font, textBaseSize, touchTarget } from '../ui/styles';
import { SvgUri } from '../ui/SvgUri';
import { Touch } from '../ui/Touch';
import { VideoTime } from './VideoTime';

type Flash = CameraSettings['flashMode'];
type Resolution = CameraSettings['resolution'];

const { P480, P720, P1080, P2160 } = CameraResolution;
/**
 * Sets the order in the menu, whatever the order in which the camera offers them.
 */
const RESOLUTIONS = [P480, P720, P1080, P2160];
/**
 * Needs an entry for each possible flash mode, because the bar looks up the present one here and
 * reads its label without a check.
 */
const FLASHES = [
  { value: FLASH_OFF, label: 'common:actions:off' },
  { value: FLASH_ON, label: 'common:actions:on' },
  { value: FLASH_AUTO, label: 'mobile:auto' },
] as const;

/**
 * Generic, so that the value handed to onChoose has the type of the choices and needs no cast for
 * flash or resolution.
 */
type MenuProperties<Value> = {
  label: string;
  choices: { value: Value; label: string }[];
  /**
   * If absent, no choice is marked.
   */
  current?: Value;
  onChoose: (value: Value) => void;
};

const Menu = <Value extends string>({ label, choices, current, onChoose }: MenuProperties<Value>) => (
  <View role="radiogroup" aria-label={label} style={[styles.bar, styles.menu]}>
    {choices.map(({ value, label: text }) => (
      <Touch key={value} role="radio" aria-checked={value === current} onPress={() => onChoose(value)} style={[touchTarget, styles.choice]}>
        <Text style={[styles.text, value === current && styles.chosen]}>{text}</Text>
      </Touch>
    ))}
  </View>
);

type Properties = {
  mode: CameraSettings['mode'];
  cameraPosition: CameraSettings['cameraPosition'];
  flashMode: Flash;
  /** In use, and offered. */
  resolution?: Resolution;
  /**
   * Compared by reference in memo, like the callbacks: a new array at each render of the parent
   * renders the bar again. If empty, the resolution button is left out.
   */
  resolutions: Resolution[];
  /**
   * Null hides the microphone button; true and false are its two positions. It is shown in video
   * mode only.
   */
  audio: boolean | null;
  isRecording: boolean;
  recordingStartTime?: number;
  /**
   * Either this or hasTorch is enough to show the flash button.
   */
  hasFlash: boolean;
  hasTorch: boolean;
  onCancel: () => void;
  onToggleAudio: () => void;
  handleFlashSet: (mode: Flash) => void;
  handleResolutionSet: (resolution: Resolution) => void;
};

/** The way back and the camera's settings; while it records, how long it has done so. */
export const TopControlBar = memo((properties: Properties) => {
  const { mode, cameraPosition, flashMode, resolution, resolutions, audio, isRecording, recordingStartTime } = properties;
  const { hasFlash, hasTorch, onCancel, onToggleAudio, handleFlashSet, handleResolutionSet } = properties;
  const { t } = useTranslation();
  // A menu belongs to the camera and the mode in which it was opened.
  const subject = `${cameraPosition} ${mode}`;
  // Keeps the subject along with the menu, so no effect is needed to close it when the camera or
  // mode changes.
  const [opened, open] = useState<{ menu: 'flash' | 'resolution'; subject: string }>();
  // Compared at each render: a menu opened for one camera is already gone in the first render with
  // the other.
  const menu = opened?.subject === subject ? opened.menu : undefined;
  const close = () => open(undefined);

  // The early returns begin only here, below the hooks, because React needs the same hooks in each
  // render. While recording, neither the way back nor a menu can be reached.
  if (isRecording) return <VideoTime recordingStartTime={recordingStartTime} />;
  if (menu === 'resolution') {
    // If the camera offers 2160 and 720, the menu shows 720 first; an offered value that is not in
    // RESOLUTIONS is dropped.
    const choices = RESOLUTIONS.filter((value) => resolutions.includes(value)).map((value) => ({ value, label: `${value}p` }));
    const choose = (value: Resolution) => {
      handleResolutionSet(value);
      close();
    };
    return <Menu label={t('camera:labels:resolution')} choices={choices} current={resolution} onChoose={choose} />;
  }
  // Lists all three modes whenever it is open, without looking at hasFlash or hasTorch again.
  if (menu === 'flash') {
    const choices = FLASHES.map(({ value, label }) => ({ value, label: t(label) }));
    const choose = (value: Flash) => {
      handleFlashSet(value);
      close();
    };
    return <Menu label={t('camera:labels:flash')} choices={choices} current={flashMode} onChoose={choose} />;
  }

  // Off gives a white icon; on and auto are both gold, so auto also gets its text beside a lower
  // icon.
  const isOff = flashMode === FLASH_OFF;
  const flashText = t(FLASHES.find(({ value }) => value === flashMode)!.label);
  return (
    <View style={styles.bar}>
      <BackArrow onPress={onCancel} style={styles.back} />
      {resolution && resolutions.length > 0 && (
        <Touch
          aria-label={`${t('camera:labels:resolution')}: ${resolution}p`}
          onPress={() => open({ menu: 'resolution', subject })}
          style={[touchTarget, styles.choice]}
        >
          <Text style={styles.text}>{resolution}p</Text>
        </Touch>
      )}
      {mode === VIDEO && audio !== null && (
        <IconButton
          svgFunction={ToggleMic(audio)}
          svgWidth={26}
          svgHeight={26}
          onPress={onToggleAudio}
          aria-pressed={audio}
          accessibilityLabel={t('common:labels:microphone')}
        />
      )}
      {(hasFlash || hasTorch) && (
        <Touch
          aria-label={`${t('camera:labels:flash')}: ${flashText}`}
          onPress={() => open({ menu: 'flash', subject })}
          style={[touchTarget, styles.choice]}
        >
          <SvgUri width={25} height={flashMode === FLASH_AUTO ? 20 : 25} svgXmlData={CommonIcons.flashIcon(isOff ? '#fff' : GOLD)} />
          {flashMode === FLASH_AUTO && <Text style={styles.auto}>{flashText}</Text>}
        </Touch>
      )}
    </View>
  );
});
// An arrow function passed straight to memo has no name of its own, and React's tools show this
// one instead.
TopControlBar.displayName = 'TopControlBar';

/**
 * The automatic margin after the back arrow takes up the free room and pushes the settings to the
 * far end. The menu is laid over the bar's style, so it keeps the height and background but
 * spreads its choices evenly.
 */
const styles = StyleSheet.create({
  bar: { ...centeredRow, justifyContent: 'flex-end', gap: 8, minHeight: 50, paddingEnd: 8, backgroundColor: 'rgba(0,0,0,0.5)' },
  menu: { justifyContent: 'space-evenly' },
  back: { width: 60, marginEnd: 'auto' },
  choice: { paddingHorizontal: 8 },
  text: { color: '#fff', ...font.BOLD, fontSize: textBaseSize },
  chosen: { color: GOLD },
  auto: { color: GOLD, ...font.REGULAR, fontSize: 12 },
});
