import { useState } from 'react';
import { Keyboard, StyleSheet } from 'react-native';
import { MODAL_BACKGROUND } from '../core/colors';
import { updateNewGroupUsers } from '../data/sets/workspace';
import type { ModalMetadata, ModalOption } from '../data/view/modalMetadata';
import { hideModal } from '../data/view/slices';
import { Events } from '../platform/events';
import { dispatch, type State } from '../store/access';
import { useSelect } from '../store/hooks';
import { Passive } from '../store/passive';
import { Layer } from './Layer';
import type { TextBoxHandle } from './LegacyTextBox';
import { Question } from './Question';
import { CategoryPicker } from './modal/CategoryPicker';
import { ColorPicker } from './modal/ColorPicker';
import { DataFrame } from './modal/DataFrame';
import { OptionFrame, type ListState } from './modal/OptionFrame';
import { SliderPicker } from './modal/SliderPicker';
import { TextFrame } from './modal/TextFrame';

const answer = (value: unknown) => Events.emit('setValue', value);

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

const START: ListState = { picked: {}, changed: false };

type HostProps = { metadata: ModalMetadata; onClose: () => void };

const Host = ({ metadata, onClose }: HostProps) => {
  const theme = useSelect((state) => state.theme);
  const [list, setList] = useState(START);
  const frame = { metadata, theme, onClose };

  const closeByButton = () => {
    onClose();
    metadata.handleRequestClose?.();
  };
  const submitText = (box: TextBoxHandle) => {
    if (box.error || (metadata.onSubmit && !metadata.onSubmit(box.value))) return;
    answer(box.value);
    onClose();
  };
  const confirm = () => {
    if (!metadata.onSubmit || metadata.onSubmit()) onClose();
  };

  const select = (option: ModalOption) => {
    if (option.onSelect) {
      if (metadata.batchOnSelect && !option.preventBatchOnSelect) setList((current) => ({ ...current, changed: true }));
      if (!option.onSelect()) return;
    }
    answer(option);
    onClose();
  };
  const pickMember = (jid: string) => {
    if (metadata.type === 'select') return select({ value: jid });
    if (metadata.type !== 'multiselect') return;
    const { [jid]: isPicked, ...others } = list.picked;
    const picked = isPicked ? others : { ...others, [jid]: true as const };
    setList({ ...list, picked });
    dispatch(updateNewGroupUsers(picked));
  };
  const confirmMembers = () => {
    answer(Object.keys(list.picked));
    onClose();
  };

  const { type, source } = metadata;
  if (type === 'input' || type === 'hostname') return <TextFrame {...frame} onSubmit={submitText} />;
  if (type === 'select' || type === 'sectionedSelect' || source === 'affiliations') {
    const handlers = { onClose: closeByButton, onSelect: select, onMember: pickMember, onMultiselect: confirmMembers };
    return <OptionFrame {...frame} {...handlers} list={list} setList={setList} />;
  }
  if (type === 'data') return <DataFrame {...frame} onClose={closeByButton} />;
  if (type === 'confirm') return <Question text={metadata.label} theme={theme} onConfirm={confirm} onCancel={closeByButton} />;
  if (type === 'color') return <ColorPicker {...frame} />;
  if (type === 'multiCategorySelect') return <CategoryPicker {...frame} />;
  if (type === 'slider') return <SliderPicker {...frame} />;
  return null;
};

/** Asks the user what the request in the store says. Any part of the app puts one there with `showModal`. */
export const KeyboardModal = () => {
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
    <Layer onBack={close} style={[styles.backdrop, isText && styles.atKeyboard]} accessibilityLabel={metadata.label}>
      <Host key={round} metadata={metadata} onClose={close} />
    </Layer>
  );
};

const styles = StyleSheet.create({
  backdrop: { justifyContent: 'center', padding: 10, backgroundColor: MODAL_BACKGROUND, zIndex: 1000 },
  atKeyboard: { justifyContent: 'flex-end' },
});
