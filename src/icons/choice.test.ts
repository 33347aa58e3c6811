/*
 * Checks which icon or badge is chosen for objects, roles and drawings. Icons are compared as
 * finished strings, so a different colour fails as well as a different picture.
 */
import { bindStore } from '../store/access';
import { getFeatureTypeIcon, objectIcon, objectIconFunction, objectTypeIcon, userTypeIcon, type IconRecord } from './choice';
import { CommonIcons } from './common';
import { FileIcons } from './files';

const GOLD = '#f5d91c';
const BOOKMARK = 'application/x-vnd.ostrevan.bm';
const SITREP = 'application/x-vnd.ostrevan.sr';

// Several rows carry more than one mark, to fix which one wins: an inbox that is also a recycle
// bin shows the inbox. The type "constructor" is a name that every plain object inherits, and it
// must still end at the ordinary file.
test.each<[IconRecord | undefined, string]>([
  [{ type: 'folder', is_inbox: true, is_recycle_bin: true }, FileIcons.inbox()],
  [{ type: 'folder', is_incident_shared_files: true }, FileIcons.sharedFolder()],
  [{ type: 'group', myAffiliation: 'member', incident: 'i', shared: true }, CommonIcons.groupIncidentShareIcon()],
  [{ type: 'group', myAffiliation: 'manager', shared: true }, CommonIcons.groupShareManagementIcon(GOLD)],
  [{ type: 'group', myAffiliation: 'foreign-group-manager' }, CommonIcons.goldImtCrownIcon()],
  [{ type: 'incident', myAffiliation: 'incident-manager' }, CommonIcons.incidentIcon()],
  [{ type: 'incident', myAffiliation: 'manager' }, CommonIcons.incidentCommanderIcon(GOLD)],
  [{ type: BOOKMARK }, FileIcons.webpage()],
  [{ type: BOOKMARK, sub_type: 'camera' }, FileIcons.webcam()],
  [{ type: 'audio/ogg' }, FileIcons.video()],
  [{ type: 'audio/mpeg' }, FileIcons.audio()],
  [{ type: 'avi' }, FileIcons.file()],
  [{ type: 'constructor' }, FileIcons.file()],
  [undefined, FileIcons.file()],
])('%j has its icon', (record, icon) => expect(objectIcon(record)).toBe(icon));

// With a role counted, the same marks give the shared incident icon; here the incident is looked
// at before the sharing.
test('a group of an incident that is also shared shows the incident where roles do not count', () =>
  expect(objectTypeIcon({ type: 'group', incident: 'i', shared: true })).toBe(CommonIcons.groupIncidentIcon()));

test("a report has its status's colour at the moment it is drawn", () => {
  let color = '#111111';
  // The state is built anew at each call from the variable, so the assignment further down reaches
  // a function that already exists.
  bindStore({ getState: () => ({ sitrepTypes: { t: { jid: 't', statuses: { open: { color } } } } }) } as any);
  // Made while the colour is still #111111, and expected to draw with #222222.
  const draw = objectIconFunction({ type: SITREP, sitreptype: 't', sitrep_status: 'open' });
  color = '#222222';
  expect(draw()).toBe(FileIcons.sitrep('#222222'));
  // A colour on the report itself is enough without a type or status, and with neither the report
  // is white.
  expect(objectIcon({ type: SITREP, status_color: '#333333' })).toBe(FileIcons.sitrep('#333333'));
  expect(objectIcon({ type: SITREP })).toBe(FileIcons.sitrep('#ffffff'));
});

// A plain "manager" gets a star in an incident and a crown in a group, whereas roles that name
// their kind ignore the first column. A role without a badge gives an empty string.
test.each([
  ['incident', 'manager', CommonIcons.goldStarIcon()],
  ['group', 'manager', CommonIcons.goldCrownIcon()],
  ['group', 'manager-assistant', CommonIcons.silverCrownIcon()],
  ['group', 'foreign-incident-manager', CommonIcons.goldImtStarIcon()],
  ['group', 'declined', CommonIcons.inviteIcon('#999')],
  ['group', 'visitor', ''],
])('in %s a %s has its badge', (kind, affiliation, badge) => expect(userTypeIcon(kind, affiliation)).toBe(badge));

test('an unknown kind of drawing is a pencil', () => expect(getFeatureTypeIcon('scribble')).toBe(CommonIcons.pencil()));
