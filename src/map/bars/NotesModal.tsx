/*
 * Edits the label and notes of a drawing when exactly one is selected. NotesModal finds the
 * drawing in the store and mounts Editor for it; Editor lays what was typed over the stored texts
 * and asks for each text in an input dialog opened through the store. It doesn't change the
 * drawing itself: the result goes to onSave, or is dropped through onClose, and both ways clear
 * what was typed.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { QM_LIGHT_GREEN, QM_WHITE } from '../../core/colors';
import { themes } from '../../core/themes';
import type { AnnotationFeature } from '../../data/drawings/feature';
import { storedFeature } from '../../data/drawings/storedFeature';
import type { ModalMetadata } from '../../data/view/modalMetadata';
import { showModal } from '../../data/view/slices';
import { inOneLine } from '../../platform/longText';
import { dispatch, state } from '../../store/access';
import { useSelect } from '../../store/hooks';
import { ConfirmCancelButtons } from '../../ui/ConfirmCancelButtons';
import { font, textBaseSize } from '../../ui/styles';
import { useTalkSide } from '../../ui/talkButton';
import { Touch } from '../../ui/Touch';
import { useIsAcross } from '../../ui/useIsAcross';

type Texts = { label: string; notes: string };
type NotesModalProps = {
  selection: readonly { id: string }[];
  show?: boolean;
  onClose: () => void;
  /** Lines of the notes are joined by "<br>". */
  onSave: (texts: Texts) => void;
};

/**
 * Any truthy lock counts, but QM_READ_ONLY must be exactly true. A missing feature counts as not
 * read-only.
 */
const isReadOnly = (feature?: AnnotationFeature) => !!feature?.properties.lock || feature?.properties.QM_READ_ONLY === true;

/** Edits what is written on the one selected drawing, and what stands behind it. */
export const NotesModal = ({ selection, show, onClose, onSave }: NotesModalProps) => {
  const id = selection.length === 1 ? selection[0].id : undefined;
  const feature = useSelect(({ whiteboards }) => storedFeature(whiteboards, id));
  // The key gives another drawing a fresh Editor, so typed text can't pass from one to the next.
  // While show is false Editor stays mounted, which is what keeps the typed text.
  return feature ? <Editor key={feature.id} feature={feature} show={show} onClose={onClose} onSave={onSave} /> : null;
};

type EditorProps = Omit<NotesModalProps, 'selection'> & { feature: AnnotationFeature };

const textsOf = ({ properties: { label, notes } }: AnnotationFeature): Texts => ({
  label: label ?? '',
  notes: (notes ?? '').replaceAll('<br>', '\n'),
});

/**
 * What is typed stays while somebody else changes the drawing. A touch of the map closes the editor, and it opens again as it was, as
 * long as the drawing is held.
 */
const Editor = ({ feature, show, onClose, onSave }: EditorProps) => {
  const { t } = useTranslation();
  const isAcross = useIsAcross();
  const paddingEnd = 10 + useTalkSide();
  // Holds just the fields that were typed. With { label: 'B' } over a stored label 'A' and notes
  // 'x' the texts are 'B' and 'x', and the notes still follow the store. An emptied field is kept
  // as '' and wins as well.
  const [typed, setTyped] = useState<Partial<Texts>>({});
  const texts = { ...textsOf(feature), ...typed };
  const readOnly = isReadOnly(feature);

  if (!show) return null;

  // request is spread last and can override the fields before it; the notes use it to ask for
  // several lines.
  const ask = (name: keyof Texts, request?: Partial<ModalMetadata>) => {
    const onSubmit = (text: string) => {
      // It may have been locked meanwhile.
      if (!isReadOnly(storedFeature(state().whiteboards, feature.id))) setTyped((current) => ({ ...current, [name]: text }));
      return true;
    };
    dispatch(showModal({ type: 'input', label: t(`common:labels:${name}`), value: texts[name], clearText: true, onSubmit, ...request }));
  };
  // Clearing first loses nothing: the texts that onSave gets were fixed by the render to which the
  // button belongs.
  const end = (how: () => void) => {
    setTyped({});
    how();
  };
  const box = (name: keyof Texts, request?: Partial<ModalMetadata>) => (
    <Touch disabled={readOnly} onPress={() => ask(name, request)} style={[styles.box, readOnly && styles.readOnly]}>
      <Text style={styles.name}>{t(`common:labels:${name}`)}</Text>
      <Text numberOfLines={1} style={styles.text}>
        {inOneLine(texts[name])}
      </Text>
    </Touch>
  );
  // Saving hands over both texts, also one that wasn't typed, and undoes the line break
  // replacement of textsOf.
  return (
    <View style={[styles.editor, isAcross && styles.wide, { paddingEnd }]}>
      <View style={isAcross ? styles.boxes : styles.column}>
        {box('label')}
        {box('notes', { multiline: true })}
      </View>
      <ConfirmCancelButtons
        theme={themes.dark}
        handleRequestClose={() => end(onClose)}
        handleAction={() => end(() => onSave({ ...texts, notes: texts.notes.replaceAll('\n', '<br>') }))}
        confirmBtnDisabled={readOnly}
        style={isAcross && styles.buttons}
      />
    </View>
  );
};

const styles = StyleSheet.create({
  editor: { gap: 10, padding: 10 },
  wide: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  column: { gap: 10 },
  boxes: { flex: 5, gap: 6 },
  buttons: { flex: 1, minWidth: 100 },
  box: { minHeight: 50, padding: 6, borderWidth: 1, borderColor: themes.dark.borderColor.LIGHT, borderRadius: 6 },
  readOnly: { opacity: 0.5 },
  name: { color: QM_LIGHT_GREEN, ...font.BOLD, fontSize: 13 },
  text: { maxHeight: 30, color: QM_WHITE, ...font.REGULAR, fontSize: textBaseSize, lineHeight: 19 },
});
