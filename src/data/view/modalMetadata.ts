/** A rule for typed text, and what to say when it fails. */
export type Validator = { condition: (text: string) => unknown; readonly reason: string };

/** One row of an option list. */
export type ModalOption = {
  text?: string;
  /** Tells the rows apart: the one whose value equals the request's is drawn as selected. */
  value?: any;
  icon?: string;
  iconWidth?: number;
  iconHeight?: number;
  isChild?: boolean;
  radio?: boolean;
  selected?: boolean;
  disabled?: boolean;
  /** No selection mark: a menu of actions. */
  noIcon?: boolean;
  fontSize?: number;
  fontWeight?: 'normal' | 'bold';
  /** A switch: it keeps its own state while the list is open. */
  multiLayerSelect?: boolean;
  /** Anything but a true result keeps the modal open. */
  onSelect?: () => unknown;
  preventBatchOnSelect?: boolean;
};
export type ModalSection = { title: string; data: ModalOption[] };

/** One row of choices, such as the thickness of a line. */
export type ModalCategory = { label: string; key: string; value: any; children: { value: any; icon?: () => string }[] };

type Nothing = false | null | undefined;

/** What anybody asks the user through the app-wide modal. A handler that returns nothing keeps it open. */
export type ModalMetadata = {
  type:
    'input' | 'hostname' | 'select' | 'sectionedSelect' | 'multiselect' | 'data' | 'confirm' | 'color' | 'multiCategorySelect' | 'slider';
  label?: string;
  /** Ids of the opener's listeners for "setValue"; they go when the request goes. */
  listeners?: string[];
  /** The close or cancel button was pressed, and the modal has closed. */
  handleRequestClose?: () => void;
  value?: any;
  /** Called with the text, the slider's value or nothing. */
  onSubmit?: (value?: any) => unknown;

  // Texts
  placeholder?: string;
  /** Why the text could not be kept the last time. */
  error?: string;
  keyboard?: 'default' | 'numeric' | 'email-address' | 'phone-pad' | 'url';
  validators?: Validator[];
  clearText?: boolean;
  multiline?: boolean;
  selection?: { start: number; end?: number };
  onQrPress?: () => void;
  /** Fills the room that the text box leaves. */
  renderAbove?: () => React.ReactNode;

  // Lists
  options?: (ModalOption | string | Nothing)[] | ModalSection[];
  hasSearch?: boolean;
  batchOnSelect?: boolean;
  renderIcon?: (option: ModalOption) => React.ReactNode;
  /** "affiliations": the members of the set `selector` in place of options. */
  source?: string;
  selector?: string;
  recipient?: string;
  data?: { label: string; value: string | number | undefined }[];

  // Colours
  color?: string;
  fillColor?: string;
  showFill?: boolean;
  showAlpha?: boolean;
  onColor?: (result: { color: string; fillColor?: string }) => void;

  // Sliders
  minimumValue?: number;
  maximumValue?: number;
  step?: number;
  style?: 'tracking';

  // Categories
  children?: (ModalCategory | Nothing)[];
  onSelect?: (key: string, value: any) => void;
  onComplete?: () => void;
  modifier?: string;
  dynamicIcons?: boolean;
  getIcon?: (modifier: string | undefined, modifierValue: any, key: string, value: any, colour: string) => string;
  showPreview?: boolean;
  previewSettings?: { images: string[] };
};
