import { Keyboard, StyleSheet } from 'react-native';
import { MODAL_BACKGROUND } from '../app/colors';
import { dispatch } from '../app/store/access';
import { useSelect } from '../app/store/hooks';
import { hideModal } from '../app/ui';
import { Layer } from './Layer';

/** Asks the user what the request in the store says; any part of the app puts one there. */
export const KeyboardModal = () => {
  const metadata = useSelect((state) => state.modalMetadata);
  const close = () => {
    Keyboard.dismiss();
    dispatch(hideModal());
  };
  return metadata ? <Layer onBack={close} style={styles.backdrop} accessibilityLabel={metadata.label} /> : null;
};

const styles = StyleSheet.create({ backdrop: { backgroundColor: MODAL_BACKGROUND, zIndex: 1000 } });
