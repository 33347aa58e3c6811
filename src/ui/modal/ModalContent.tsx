/*
 * Chooses the frame that fits the request by its `type` or, for members, its `source`, and decides
 * what each answer does. Answers leave through the event `setValue` and through callbacks of the
 * request, some of which can keep the modal open by returning a falsy value. The picked members,
 * the search text and the changed flag are held here and not in the option frame, so they outlast
 * a change of request while this component stays mounted.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { updateNewGroupUsers } from '../../data/sets/workspace';
import type { ModalMetadata, ModalOption } from '../../data/view/modalMetadata';
import { Events } from '../../platform/events';
import { dispatch } from '../../store/access';
import { useSelect } from '../../store/hooks';
import type { TextBoxHandle } from '../LegacyTextBox';
import { Question } from '../Question';
import { Buttons } from '../Buttons';
import { onDemand, type StandIn } from '../onDemand';
import { Progress } from '../Progress';
import type { ListState } from './OptionFrame';
import { TextFrame } from './TextFrame';

/**
 * Shown while the pickers are fetched. Its button calls the `onClose` that the picker itself would
 * get, so the user can leave before it arrives.
 */
const PickerOnItsWay: StandIn = ({ properties, ...progress }) => {
  const { t } = useTranslation();
  return (
    <Progress {...progress}>
      <Buttons.Text title={t('common:actions:cancel')} onPress={properties.onClose} />
    </Progress>
  );
};
/** The first thing that the app asks anybody for is a text, so only that is there from the start. */
const load = () => import('./pickers');
/**
 * All these parts come from the same module, so the first one that is wanted brings the others
 * along.
 */
const OptionFrame = onDemand(async () => (await load()).OptionFrame, PickerOnItsWay);
const DataFrame = onDemand(async () => (await load()).DataFrame, PickerOnItsWay);
const ColorPicker = onDemand(async () => (await load()).ColorPicker, PickerOnItsWay);
const CategoryPicker = onDemand(async () => (await load()).CategoryPicker, PickerOnItsWay);
const SliderPicker = onDemand(async () => (await load()).SliderPicker, PickerOnItsWay);

const answer = (value: unknown) => Events.emit('setValue', value);

/**
 * Must not be mutated, since every mount begins with this same object.
 */
const START: ListState = { picked: {}, changed: false };

type Properties = { metadata: ModalMetadata; onClose: () => void };

/** What the request in the store asks for. */
export const ModalContent = ({ metadata, onClose }: Properties) => {
  const theme = useSelect((state) => state.theme);
  const [list, setList] = useState(START);
  const frame = { metadata, theme, onClose };

  // Serves the option list, the data list and the question. An answer calls `onClose` alone, so
  // `handleRequestClose` runs only when the user leaves by the button.
  const closeByButton = () => {
    onClose();
    metadata.handleRequestClose?.();
  };
  const submitText = (box: TextBoxHandle) => {
    // `onSubmit` is not asked while the box has an error. If it turns the text down, the modal
    // stays open with the text in it.
    if (box.error || (metadata.onSubmit && !metadata.onSubmit(box.value))) return;
    answer(box.value);
    onClose();
  };
  const confirm = () => {
    if (!metadata.onSubmit || metadata.onSubmit()) onClose();
  };

  const select = (option: ModalOption) => {
    // An option's own handler can return a falsy value to keep the list open, and then no answer
    // is sent. The changed flag is set before the handler runs and whatever it returns, so the
    // close button then shows that it saves.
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
    // A second press takes the member out again. The order of the keys is the order of picking: a,
    // b, a, a ends as b, a.
    const { [jid]: isPicked, ...others } = list.picked;
    const picked = isPicked ? others : { ...others, [jid]: true as const };
    setList({ ...list, picked });
    dispatch(updateNewGroupUsers(picked));
  };
  const confirmMembers = () => {
    answer(Object.keys(list.picked));
    onClose();
  };

  // The order of these tests counts: a text request is recognised before the source is looked at,
  // and `multiselect` has no case of its own, so it is reached only through the source.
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
