/*
 * Shows the profile fields that a shift may change, as rows that open an editor. A press either
 * sets the one open window kind, which makes the matching entry of the window table visible, or
 * shows a shared modal for colour and units. Colour and units are sent from here with changeMe,
 * while the windows in the table do their own saving. Rows take their values from the store, so
 * they follow it and not the editor.
 */
import { useState, type ComponentProps, type ComponentType } from 'react';
import { useTranslation } from 'react-i18next';
import { showModal } from '../data/view/slices';
import { dispatch } from '../store/access';
import { useSelect } from '../store/hooks';
import { InputListItem } from '../ui/InputListItem';
import { ColorComponent, StatusComponent } from '../ui/LabelValueRow';
import { ModalKind } from '../ui/modalKinds';
import { ActiveDepartment } from './ActiveDepartment';
import { changeMe } from './changeMe';
import { EditAliasModal, EditNotesModal } from './editModals';
import { MyPermissionsModal } from './MyPermissionsModal';
import { Page } from './Page';
import { SetStatusModal } from './SetStatusModal';

/**
 * Each entry pairs a kind with the window that it makes visible. They all take the same two props,
 * which lets one loop render them; a new window needs an entry here and a row that opens its kind.
 */
const WINDOWS: [ModalKind, ComponentType<{ visible: boolean; onRequestClose: () => void }>][] = [
  [ModalKind.Alias, EditAliasModal],
  [ModalKind.Department, ActiveDepartment],
  [ModalKind.Status, SetStatusModal],
  [ModalKind.Notes, EditNotesModal],
  [ModalKind.Permissions, MyPermissionsModal],
];

/**
 * The constant type keeps the exact keys and texts, so a stored unit can index it directly.
 */
const UNITS = { US: 'common:labels:US', metric: 'common:labels:metric' } as const;

/** What changes from shift to shift. */
export const ActiveProfile = ({ onPressBack }: { onPressBack: () => void }) => {
  const { t } = useTranslation();
  const me = useSelect((state) => state.users[state.me]);
  // An empty alias falls through to the name, and a department that is not in the store gives
  // undefined, which the row shows as unknown.
  const department = useSelect(({ depts, defaultDept }) => depts[defaultDept]?.alias || depts[defaultDept]?.name);
  // One value for all windows means that at most one is visible at a time.
  const [open, setOpen] = useState(ModalKind.None);
  const units = me?.prefUnits && UNITS[me.prefUnits];

  const pickColor = () => {
    // The profile keeps the colour without its hash sign: a picked #00FF00 is sent as 00FF00, and
    // the hash is put back when the picker opens. An empty or missing colour sends nothing.
    const onColor = ({ color }: { color?: string }) => void (color && dispatch(changeMe({ color: color.replace(/^#/, '') })));
    dispatch(showModal({ type: 'color', color: me?.color ? `#${me.color}` : '#0000FF', onColor }));
  };
  const pickUnits = () => {
    const options = (['US', 'metric'] as const).map((value) => ({
      value,
      text: t(UNITS[value]),
      radio: true,
      onSelect: () => dispatch(changeMe({ prefUnits: value })),
    }));
    dispatch(showModal({ type: 'select', label: t('common:labels:preferredUnits'), value: me?.prefUnits, options }));
  };
  // A kind is told from a function by its type, so the kinds must stay numbers. A row without a
  // press, such as the username, gets no handler. An empty value reads as unknown, except where a
  // look is given: colour, status and permissions receive undefined instead. The look is spread
  // last and so wins over the props before it.
  const row = (label: string, value: unknown, press?: ModalKind | (() => void), look?: Partial<ComponentProps<typeof InputListItem>>) => (
    <InputListItem
      label={t(`common:labels:${label}`)}
      value={value || (look ? undefined : t('common:labels:unknown'))}
      updateStateOnChange
      onPress={typeof press === 'number' ? () => setOpen(press) : press}
      {...look}
    />
  );
  return (
    <Page label={t('settings:menu:activeProfile')} onPressBack={onPressBack}>
      {row('department', department, ModalKind.Department)}
      {row('username', me?.username)}
      {row('alias', me?.alias, ModalKind.Alias)}
      {row('color', me?.color, pickColor, { ValueComponent: ColorComponent })}
      {row('status', me?.status, ModalKind.Status, { ValueComponent: StatusComponent })}
      {row('notes', me?.notes, ModalKind.Notes)}
      {row('clearanceLevel', me?.clearance_level)}
      {row('preferredUnits', units && t(units), pickUnits)}
      {row('permissions', undefined, ModalKind.Permissions, { description: t('settings:menu:permissionsDesc') })}
      {WINDOWS.map(([kind, Window]) => (
        <Window key={kind} visible={open === kind} onRequestClose={() => setOpen(ModalKind.None)} />
      ))}
    </Page>
  );
};
