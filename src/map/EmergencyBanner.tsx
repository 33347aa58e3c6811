/*
 * Shows a banner while the store holds an emergency event for this set, and opens a menu when it
 * is touched. The menu can move the map to the caller, follow the caller or dismiss the alert.
 * Dismissing clears the event in the store, which makes the target vanish here and so takes the
 * banner away.
 */
import { StyleSheet } from 'react-native';
import { bareJid, nameOrJid } from '../core/jid';
import { EmergencyAlertActions } from '../data/alerts/emergencyAlert';
import { setByJid } from '../data/sets/selectors';
import { action, andClose } from '../data/view/menu';
import { showModal } from '../data/view/slices';
import { i18n } from '../i18n';
import { CommonIcons } from '../icons/common';
import { MiddleText } from '../platform/middleText';
import { dispatch } from '../store/access';
import { useSelect } from '../store/hooks';
import { SvgUri } from '../ui/SvgUri';
import { Touch } from '../ui/Touch';
import { centeredRow, font } from '../ui/styles';
import { goToResource, handleTrackResource, trackedResource, trackResource } from './toolbar/people';
import type { Toolbar } from './toolbar/toolbar';

/** Somebody of this set has called for help: leads there, and stays until somebody puts it away. */
export const EmergencyBanner = ({ set, toolbar, top }: { set: string; toolbar: Toolbar; top: number }) => {
  const target = useSelect(({ emergencyAlert }) => emergencyAlert.events[set]?.target);
  // The set is looked up by the bare address, while the choices below keep using the full target.
  // This hook must stay above the early return, since React needs the same hooks on every render;
  // hence the check for a target inside it.
  const name = useSelect((now) => target && nameOrJid(setByJid(now, bareJid(target)), target));
  if (!target) return null;

  const choices: [string, () => void][] = [
    ['wb:center', () => goToResource(toolbar, target)],
    [
      'wb:follow',
      () => {
        goToResource(toolbar, target);
        // For somebody who is tracked already, this choice only moves the map there again.
        if (trackedResource(toolbar) !== target) handleTrackResource(toolbar, target);
      },
    ],
    [
      'common:labels:dismiss',
      () => {
        dispatch(EmergencyAlertActions.alertClear(set));
        // An empty string takes the place of a target here, no matter who is being tracked at that
        // moment.
        trackResource(toolbar, '');
      },
    ],
  ];
  // Each choice is wrapped so that it closes the menu as well. The functions keep the target of
  // this render, so a menu that is already open stays with the person it was opened for.
  const options = choices.map(([text, choose]) => action(i18n.t(text), '', andClose(choose)));
  return (
    <Touch style={[styles.banner, { top }]} onPress={() => dispatch(showModal({ type: 'select', label: name, options }))}>
      <SvgUri width={30} height={30} svgXmlData={CommonIcons.alert()} />
      <MiddleText style={styles.name}>{name}</MiddleText>
    </Touch>
  );
};

/**
 * The sides are given as start and end, so the room for the buttons changes sides in right-to-left
 * languages.
 */
const styles = StyleSheet.create({
  banner: {
    ...centeredRow,
    // Beside the buttons that lead to places.
    position: 'absolute',
    start: 64,
    end: 10,
    gap: 10,
    minHeight: 48,
    paddingHorizontal: 12,
    borderRadius: 12,
    backgroundColor: '#ff000050',
  },
  name: {
    flexShrink: 1,
    color: 'white',
    ...font.BOLD,
    fontSize: 18,
    // Light streets shine through.
    textShadowColor: '#000',
    textShadowRadius: 3,
    textShadowOffset: { width: 0, height: 0 },
  },
});
