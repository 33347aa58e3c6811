/*
 * Unfolds an indented outline of the app into the flat list of screens that the sweep visits. The
 * outermost lines are people, looked up in PEOPLE for how they begin. The lines below are steps,
 * each either a key of EVENTS, which makes something happen on the server, or the name of
 * something to press. The list is built once, when the module is loaded, in the order of the
 * outline.
 */
import type { TestServer } from '../../scripts/testing/server';

export type Person = {
  /** Whose link opens the app. */
  user?: string;
  /** Signs in with it, and then finds one of these. */
  finds?: string[];
  /** The list of groups, from which each way begins. */
  hasHome?: boolean;
  /** Nothing is permitted to the app. */
  isDenied?: boolean;
};

/** The warning of an unused group may lie over it. */
const MAIN_SCREEN = ['Groups and Incidents', 'Close'];

/**
 * The keys have to match the outermost lines of the tree letter for letter, since the sweep looks
 * people up by them. Those with hasHome go back to their groups between screens and keep their
 * page; the others begin on a new page for each screen.
 */
export const PEOPLE: Record<string, Person> = {
  alice: { user: 'alice', finds: MAIN_SCREEN, hasHome: true },
  'a member': { user: 'grace', finds: MAIN_SCREEN, hasHome: true },
  'somebody new': { user: 'carol', finds: ['First Name'] },
  'somebody careful': { user: 'alice', finds: ['Continue'], isDenied: true },
  'a guest with a link': { user: 'alice' },
  'a guest': {},
};

const ALPHA = 'g1@group.localhost';

/**
 * A step that equals one of these keys is run against the server instead of being pressed; if the
 * wording differs, the sweep looks for a button of that name. What happens here changes the server
 * for everybody, so the sweep replaces the server after a screen whose path contains such a step.
 */
export const EVENTS: Record<string, (server: TestServer) => Promise<unknown>> = {
  'Bob calls for help': (server) => server.control('emergency', { user: 'bob', set: ALPHA }),
  'Is Alice well?': (server) => server.control('vigilance', { user: 'alice', state: 'pending' }),
  'Alice does not answer': (server) => server.control('vigilance', { user: 'alice', state: 'no-response' }),
};

/**
 * Every screen, tab, window and menu: a line for each, below the one from which it opens. A line says what is pressed there, in English,
 * or what happens. The first ones are found on the list of groups, while somebody works in Alpha Team.
 */
const TREE = `
alice
  Options, Alpha Team
    Send SMS Alert
    Properties
    View Roster
    Manage Group
      Edit Roster
        Add Users
      Set Home Location
      Set Color
      Rename Group
        Clear
      Convert to Incident
      Clone to Incident
      Delete Group
      Archive Group
      Lifecycle Details
  Options, Delta Team
    Manage Group
      Lifecycle Details
        Delete
        Extend Deadline
  Options, Harbour Fire
    Manage Incident
    Properties
  Options, Bravo Team
  Invitation to Charlie Team
  Roster
    Bob
  Create
    Group
    Incident
  Options
    Join Group or Incident
    Log out
  Connected
    Stream
      Join
      Broadcast
        Members
        Debug Information
    Status
    Notes
    Tracking
    Alias
    Settings
      Active Profile
        Department
        Alias
        Color
        Status
        Notes
        Preferred Units
        Permissions
      Contact Profile
        First Name
        Mobile
          Country Code
      Tracking
        Tracking Mode
      Device
        Audio
          Preferred Device
          Microphone Gain
        Push-to-Talk
          Push-to-Talk Buttons
            Manage Bluetooth Devices
          Tones
        Permissions
        Screen Settings
        Language
          Arabic
      Notifications
        Messages
      Advanced Tools
        Change Password
        Connection
  Messages
    Select recipient, Alpha Team
    Text message Options
      Filter Groups
    Attach
      Select QM Object
    QT, Quick Text
  Map
    Presentation
      Users
      Annotations
    Drawing Tools
      Line
    Set Pen Color
    Icon Palette
    Options
      Layer Options
        Base Map
        Map Feature Layers
        Feature Layer Objects
        QM Group Layers
        External Location Feeds
        Department User Locations
      Department Legend
      Find on Map
        Find User
        Find File
        Lookup Address
        Lookup Coordinates
        RapidSOS
      Track Users
      Set Home Location
      Snapshot
      Download Map
      Offline Maps
  Files
    Inbox
    Recycle Bin
    Create
      Sitrep
        Incident report
          Confirm
      Bookmark
        Type: Bookmark
      Form
      GMS
      Folder
      Feature Layer
      Team List
    Camera
    Record
    Sort By
    Options, Plans
    Options, Quay.png
      Delete
      Geotag Options
      Share Settings
        Add
      Clearance Level
      Rename
      Copy
      Move
      Download
      Properties
    Options, Night/Day?
      Apply Team List
    Quay.png
    Shift plan.pdf
    Siren.wav
    Ferry.webm
    Caller +31 20 555 0142
    Hydrants.kml
    Night/Day?
      Edit
  Archive
    Fire Department
  Harbour Fire
    Roster
    Messages
    Files
  Flood Boats
    Files
      Incident Resources
  Bob calls for help
  Is Alice well?
  Alice does not answer
a member
  Harbour Fire
    Messages
    Roster
      Bob
somebody new
somebody careful
a guest with a link
a guest
  Confirm
    Reset Password
    Scan QR Code
    Settings
`;

/**
 * The name holds the whole way including the person, as in "alice > Messages", and serves to pick
 * screens and to label faults. The path holds only the steps after the person.
 */
export type Screen = { name: string; person: string; path: string[] };

export const SCREENS: Screen[] = [];
/**
 * Holds the way to the current line and is carried from one line to the next, so the order of the
 * lines matters.
 */
const path: string[] = [];
for (const line of TREE.trim().split('\n')) {
  const [, blanks, step] = /^( *)(.*)$/.exec(line)!;
  // Two blanks make one level. A line takes the place of whatever stood at its level and drops
  // everything deeper: after "alice > Options, Alpha Team > Send SMS Alert", the line "Properties"
  // with four blanks replaces entry 2 and gives "alice > Options, Alpha Team > Properties".
  path.splice(blanks.length / 2, Infinity, step);
  // The steps are a new array, so later changes to the shared path don't reach screens already
  // stored. For a line with just a person they are empty, and the screen is the one where that
  // person begins.
  const [person, ...steps] = path;
  SCREENS.push({ name: path.join(' > '), person, path: steps });
}
