/*
 * Draws the row of buttons that belongs to the composer: attach, quick text, voice and send. It
 * keeps no state of its own; what a press does is up to the handlers it is given. The canSend flag
 * sets both the colour of the send button and whether it can be pressed, so the two cannot
 * disagree.
 */
import { memo } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { QM_GRAYSCALE_4, QM_GREEN_TRANSPARENT, QM_LIGHT_GREEN } from '../core/colors';
import { CommonIcons } from '../icons/common';
import { IconButton } from '../ui/IconButton';
import { centeredRow, font, touchTarget } from '../ui/styles';
import { Touch } from '../ui/Touch';
import { mirrored } from '../ui/turned';

/**
 * A missing onAttach or onVoice takes its button out of the row instead of disabling it. Chat
 * withholds both when nothing can be published.
 */
type Properties = { canSend: boolean; onAttach?: () => void; onVoice?: () => void; onQuickText: () => void; onSubmit: () => void };

/** The buttons below the text. */
export const ComposerControls = memo(({ canSend, onAttach, onVoice, onQuickText, onSubmit }: Properties) => {
  const { t } = useTranslation();
  // The first group grows and so pushes voice and send to the far side, also when the paper clip
  // is absent. The separator comes and goes with the clip.
  return (
    <View style={styles.row}>
      <View style={styles.start}>
        {onAttach && (
          <>
            <IconButton
              svgFunction={CommonIcons.paperClip()}
              svgWidth={22}
              svgHeight={22}
              btnStyle={styles.button}
              onPress={onAttach}
              accessibilityLabel={t('common:actions:attach')}
            />
            <View style={styles.separator} />
          </>
        )}
        <Touch
          aria-label={`${t('chat:quickText')}, ${t('common:labels:quickText')}`}
          onPress={onQuickText}
          style={[touchTarget, styles.button]}
        >
          <Text style={styles.quickText}>{t('chat:quickText')}</Text>
        </Touch>
      </View>
      {onVoice && (
        <IconButton
          svgFunction={CommonIcons.microphone('#fff')}
          svgWidth={18}
          svgHeight={26}
          btnStyle={styles.button}
          onPress={onVoice}
          accessibilityLabel={t('mobile:captureAudio')}
        />
      )}
      <IconButton
        svgFunction={CommonIcons.paperAirplane(canSend ? QM_LIGHT_GREEN : QM_GREEN_TRANSPARENT)}
        svgWidth={28}
        svgHeight={28}
        btnStyle={[styles.button, mirrored()]}
        disabled={!canSend}
        onPress={onSubmit}
        accessibilityLabel={t('common:actions:send')}
      />
    </View>
  );
});
// The component is an arrow function passed straight to memo and has no name of its own, so
// React's tools would have none to show.
ComposerControls.displayName = 'ComposerControls';

/**
 * The icons are 18 to 28 wide; the fixed button size gives them equal areas to press and an even
 * spacing.
 */
const styles = StyleSheet.create({
  row: { ...centeredRow, justifyContent: 'space-between' },
  start: { ...centeredRow, flexGrow: 1 },
  button: { width: 60, height: 48 },
  separator: { width: 1, height: 24, backgroundColor: QM_GRAYSCALE_4 },
  quickText: { color: QM_LIGHT_GREEN, ...font.BOLD, fontSize: 18 },
});
