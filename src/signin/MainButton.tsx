import type { Ref } from 'react';
import { StyleSheet } from 'react-native';
import { BUTTON, QM_GREEN } from '../core/colors';
import { useSelect } from '../store/hooks';
import type { FontAwesomeName } from '../ui/FontIcon';
import { PushButton, type PushButtonHandle } from '../ui/PushButton';

type Properties = { ref?: Ref<PushButtonHandle>; icon: FontAwesomeName; text: string; onPress: () => void };

/** The one button of a log-in page that signs in. Its page ignores presses while it works: a disabled one would hide its spinner. */
export const MainButton = (properties: Properties) => (
  <PushButton
    {...properties}
    theme={useSelect((state) => state.theme)}
    iconSize={20}
    iconColor={QM_GREEN}
    textSize={20}
    recessed
    buttonStyle={styles.button}
    borderStyle={styles.noBorder}
  />
);

/** Long enough that a quick answer comes without a flicker. */
export const SPINNER_DELAY_MS = 50;

const styles = StyleSheet.create({
  button: { borderRadius: 14, backgroundColor: BUTTON },
  noBorder: { borderWidth: 0 },
});
