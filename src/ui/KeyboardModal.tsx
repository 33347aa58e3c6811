import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Keyboard, StyleSheet } from 'react-native';
import { MODAL_BACKGROUND } from '../core/colors';
import { hideModal } from '../data/view/slices';
import { Events } from '../platform/events';
import { dispatch, type State } from '../store/access';
import { useSelect } from '../store/hooks';
import { Passive } from '../store/passive';
import { Layer } from './Layer';
import { ModalContent } from './modal/ModalContent';

const listenersOf = ({ modalMetadata }: State) => (modalMetadata && modalMetadata.listeners) || [];

/** The opener's listeners go with their request, even when it was never drawn; those that the next request names again stay. */
Passive.add({
  ACTIONS: new Set(['SET_KEYBOARD_MODAL_METADATA', 'CLEAR_STATE']),
  process: (_, previous, next) => {
    const kept = listenersOf(next);
    listenersOf(previous)
      .filter((id) => !kept.includes(id))
      .forEach(Events.removeListener);
  },
});

/** Asks the user what the request in the store says. Any part of the app puts one there with `showModal`. */
export const KeyboardModal = () => {
  const { t } = useTranslation();
  const metadata = useSelect((state) => state.modalMetadata);
  // Each closing begins a new round: the next request shows nothing that was picked for the last one, even when a handler opens it at once.
  const [round, setRound] = useState(0);

  const close = () => {
    Keyboard.dismiss();
    dispatch(hideModal());
    setRound(round + 1);
  };
  if (!metadata) return null;
  const isText = metadata.type === 'input' || metadata.type === 'hostname';
  return (
    <Layer
      onBack={close}
      style={[styles.backdrop, isText && styles.atKeyboard]}
      accessibilityLabel={metadata.label ?? t('common:labels:color')}
    >
      <ModalContent key={round} metadata={metadata} onClose={close} />
    </Layer>
  );
};

const styles = StyleSheet.create({
  backdrop: { justifyContent: 'center', padding: 10, backgroundColor: MODAL_BACKGROUND, zIndex: 1000 },
  atKeyboard: { justifyContent: 'flex-end' },
});
