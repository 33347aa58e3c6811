/*
 * Supplies sample data for the store and for the modal dialogs. fillStore dispatches a large
 * department with its users, resources, roles and status colours, and requests holds one
 * description for each kind of dialog. Most callbacks in these descriptions go through accept,
 * which appends to answers, so the order of that list is the order in which things were pressed.
 * Nothing here empties the list again.
 */
import type { ModalMetadata } from '../../src/data/view/modalMetadata';
import { setRoleDefinitions } from '../../src/data/rights/roles';
import { setDefaultDept } from '../../src/data/sets/workspace';
import { setStatusColors } from '../../src/data/account/actions';
import { dispatch } from '../../src/store/access';
import { FileIcons } from '../../src/icons/files';
import { MapToolIcons } from '../../src/icons/mapTools';
import { isNotEmpty } from '../../src/ui/validators';

const dept = 'fire@dept.quelm.test';
const NAMES = ['Bea', 'adam', 'Carl', 'Dora', 'Emil', 'Frida', 'Gert', 'Hanna', 'Ivo', 'Jana'];
const PRESENCES = ['online', 'offline', 'unavailable'];

/** Three thousand people of a department: online, offline and unavailable in turn. */
export const fillStore = () => {
  // The index makes each address unique and also decides below which name, status and notes a user
  // gets.
  const jids = Array.from({ length: 3000 }, (_, n) => `user${n}@quelm.test`);
  const users = jids.map((jid, n) => {
    // Every fourth user has a status and every sixth has notes, so all combinations occur. User 12
    // has both and is called "Carl 12", as 12 % 10 is 2; user 4 has only the status, user 6 only
    // the notes, and user 1 neither.
    const status = n % 4 ? undefined : { value: 'On duty' };
    return [jid, { jid, username: `user${n}`, alias: `${NAMES[n % NAMES.length]} ${n}`, status, notes: n % 6 ? '' : 'Engine 12' }];
  });
  dispatch({ type: 'UPDATE_USERS', users: Object.fromEntries(users) } as never);
  // The member addresses have to be the keys used for the users above, or the department would
  // list people the store does not know.
  dispatch({ type: 'UPDATE_AFFILIATIONS', sets: { [dept]: jids.map((member) => ({ member, affiliation: 'member' })) } } as never);
  // Only the first 200 users get a resource here. Their presences take turns, which gives 67
  // online, 67 offline and 66 unavailable; the other 2800 have no resource from this function at
  // all.
  const resources = jids
    .slice(0, 200)
    .map((jid, n) => ({ id: `${jid}/hh`, resource: { full_jid: `${jid}/hh`, presence: PRESENCES[n % 3] } }));
  dispatch({ type: 'BATCH_UPDATE_RESOURCES', resources } as never);
  dispatch({ type: 'UPDATE_DEPTS', depts: { [dept]: { jid: dept, alias: 'Fire department' } } } as never);
  dispatch(setDefaultDept(dept));
  // The value has to match the status given to the users above letter for letter for the colour to
  // belong to it.
  dispatch(setStatusColors([{ value: 'On duty', color: '#45ff00' }]));
  const roles = ['Administrator', 'Dispatcher', 'Member', 'Observer'];
  // Four roles are defined, of which the signed-in user is given two below, spelled the same way.
  dispatch(setRoleDefinitions({ department_roles: roles.map((name) => ({ name, pretty_name: name })) }));
  dispatch({ type: 'SET_MY_ROLES', roles: { department: { [dept]: ['Member', 'Dispatcher'] } } } as never);
};

/** What the requests below have been answered. */
export const answers: unknown[] = [];
/**
 * Returns what push returns, the new length of the list. Callers that must return nothing have to
 * drop it with void.
 */
const accept = (answer: unknown) => answers.push(answer);

/**
 * The keys are the values offered for both ends of a line in the lines request below. An ending
 * offered there but absent here would make line call undefined and throw.
 */
const endings: Record<string, typeof MapToolIcons.lineEndingArrow> = {
  none: MapToolIcons.lineEndingNoneRounded,
  arrow: MapToolIcons.lineEndingArrow,
  dot: MapToolIcons.lineEndingDot,
};
/**
 * Draws the icon of one choice. For the thickness category the choice itself is the thickness, and
 * the thickness argument is ignored. For an end, the choice picks the drawing function and the
 * current thickness is passed on: "arrow" for the key end at thickness 8 calls
 * lineEndingArrow(colour, 8, 50, 180), while the start gets 0 as its last argument.
 */
const line = (_: unknown, thickness: number, key: string, value: string | number, colour: string) =>
  key === 'thickness' ? MapToolIcons.line(colour, Number(value)) : endings[value](colour, thickness, 50, key === 'end' ? 180 : 0);
/**
 * Wraps bare values as options: choices(4, 8) gives [{ value: 4 }, { value: 8 }].
 */
const choices = (...values: (string | number)[]) => values.map((value) => ({ value }));

/**
 * One description per dialog, looked up by name. In text, the preselected range from 0 to 6 covers
 * "Report" and leaves ".pdf" alone, so typing replaces the name but keeps the extension. The long
 * list has 3000 entries whose value is one less than the number in their text. In lines, one child
 * is false instead of a category, so the dialog has to skip such entries.
 */
export const requests: Record<string, ModalMetadata> = {
  text: {
    type: 'input',
    label: 'Rename',
    value: 'Report.pdf',
    selection: { start: 0, end: 6 },
    validators: [isNotEmpty],
    clearText: true,
    onSubmit: accept,
  },
  server: {
    type: 'hostname',
    label: 'Server address',
    placeholder: 'quelm.example.org',
    keyboard: 'url',
    onSubmit: accept,
    // Leaves a fixed word rather than an address, which tells a press on the scan button from a
    // submitted text.
    onQrPress: () => accept('scan'),
  },
  letter: { type: 'input', label: 'Message', value: 'One more line\n'.repeat(100), multiline: true, clearText: true },
  menu: {
    type: 'select',
    label: 'Warehouse_fire_at_the_old_harbour_2027_01_01.pdf',
    options: [
      { text: 'Open', icon: FileIcons.pdf(), noIcon: true, onSelect: () => accept('open') },
      { text: 'Rename', noIcon: true, onSelect: () => accept('rename') },
      { text: 'Delete', noIcon: true, disabled: true },
    ],
  },
  choice: { type: 'select', label: 'Units', value: 'km', options: ['km', 'mi'].map((value) => ({ text: value, value, radio: true })) },
  switches: {
    type: 'select',
    label: 'Labels on the map',
    batchOnSelect: true,
    // Closing has an answer of its own, so a list of answers shows whether the dialog was closed
    // after the single choices.
    handleRequestClose: () => accept('saved'),
    options: ['Names', 'Speeds', 'Times'].map((text, n) => ({
      text,
      value: text,
      selected: !n,
      multiLayerSelect: true,
      // The void drops the length that push returns, so this handler returns undefined. Only the
      // first option starts out selected, as !n is true for 0 alone.
      onSelect: () => void accept(text),
    })),
  },
  long: {
    type: 'select',
    label: 'Department',
    hasSearch: true,
    options: Array.from({ length: 3000 }, (_, n) => ({ text: `Department ${n + 1}`, value: n, icon: MapToolIcons.searchIcon() })),
  },
  sections: {
    type: 'sectionedSelect',
    label: 'Location feeds',
    hasSearch: true,
    options: [
      {
        title: 'Vehicles',
        data: [
          { text: 'Engines', value: 1 },
          { text: 'Ladders', value: 2, selected: true },
        ],
      },
      {
        title: 'Sensors',
        data: [
          { text: 'Weather', value: 3 },
          { text: 'Water levels', value: 4 },
        ],
      },
    ],
  },
  member: { type: 'select', label: 'Manager', source: 'affiliations', selector: dept, recipient: 'user0@quelm.test' },
  members: { type: 'multiselect', label: 'Members', source: 'affiliations', selector: dept },
  data: {
    type: 'data',
    label: 'Properties',
    data: [
      { label: 'Name', value: 'Report.pdf' },
      { label: 'Size', value: '1.2 MB' },
      { label: 'Owner', value: 'Ann Smith' },
    ],
  },
  question: { type: 'confirm', label: 'Delete "Report.pdf"?', onSubmit: () => accept('deleted') },
  colour: { type: 'color', color: '#d50000', onColor: accept },
  colours: { type: 'color', color: '#ff000080', fillColor: '#ffff00', showFill: true, showAlpha: true, onColor: accept },
  gain: { type: 'slider', label: 'Microphone gain', value: 4, minimumValue: 0, maximumValue: 16, step: 0.5, onSubmit: accept },
  size: { type: 'slider', label: 'Icon size', value: 1, minimumValue: 0.5, maximumValue: 2, style: 'tracking', onSubmit: accept },
  lines: {
    type: 'multiCategorySelect',
    label: 'Line style',
    modifier: 'thickness',
    dynamicIcons: true,
    showPreview: true,
    previewSettings: { images: ['start', 'thickness', 'end'] },
    getIcon: line,
    children: [
      { label: 'Start', key: 'start', value: 'none', children: choices('none', 'arrow', 'dot') },
      { label: 'Thickness', key: 'thickness', value: 8, children: choices(4, 8, 16) },
      false,
      { label: 'End', key: 'end', value: 'none', children: choices('none', 'arrow', 'dot') },
    ],
    // Records the pair, because "arrow" or "none" alone would not tell whether the start or the
    // end was meant.
    onSelect: (key, value) => accept([key, value]),
    onComplete: () => accept('complete'),
  },
};
