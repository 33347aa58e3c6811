/*
 * Shows the app's interface pieces on one page, with sample data in the store, so that they can be
 * pressed and read without the app's own screens. Loading the module binds and fills the store and
 * puts kit on the global object; after that Kit renders one part after another. Parts such as
 * RangePart and WindowPart keep their state to themselves, while the buttons of ModalPart go
 * through the store, which AppModal watches from the end of the tree.
 */
import { useRef, useState, type ReactNode } from 'react';
import { Provider } from 'react-redux';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { QM_LIGHT_GREEN } from '../../src/core/colors';
import { AppStore } from '../../src/root/store';
import { bindStore } from '../../src/store/access';
import { useSelect } from '../../src/store/hooks';
import { themes } from '../../src/core/themes';
import { showModal } from '../../src/data/view/slices';
import { changeLanguage } from '../../src/i18n';
import { CommonIcons } from '../../src/icons/common';
import { directionProps } from '../../src/platform/direction';
import { Events } from '../../src/platform/events';
import { Confirmation } from '../../src/settings/Confirmation';
import { MyPermissionsModal } from '../../src/settings/MyPermissionsModal';
import { ScreenPermissions } from '../../src/settings/ScreenPermissions';
import { Buttons } from '../../src/ui/Buttons';
import { ConfirmCancelButtons } from '../../src/ui/ConfirmCancelButtons';
import { Dialogs } from '../../src/ui/Dialogs';
import { FlatListWithFilter } from '../../src/ui/FlatListWithFilter';
import { useAppFonts } from '../../src/ui/fonts';
import { IconButton } from '../../src/ui/IconButton';
import { InputListItem } from '../../src/ui/InputListItem';
import { Inputs } from '../../src/ui/Inputs';
import { KeyboardModal } from '../../src/ui/KeyboardModal';
import { LegacyTextBox } from '../../src/ui/LegacyTextBox';
import { BelowModals, ModalHost, ModalWindow } from '../../src/ui/ModalWindow';
import { Notices } from '../../src/ui/Notices';
import { PageHeader } from '../../src/ui/PageHeader';
import { PromptButtons } from '../../src/ui/PromptButtons';
import { PushButton, type PushButtonHandle } from '../../src/ui/PushButton';
import { RangeSlider, roundThumb } from '../../src/ui/RangeSlider';
import { ScreenHeader } from '../../src/ui/ScreenHeader';
import { SelectModal } from '../../src/ui/SelectModal';
import { SettingToggle } from '../../src/ui/SettingToggle';
import { font } from '../../src/ui/styles';
import { SvgUri } from '../../src/ui/SvgUri';
import { isCoordinate, isEmailValid, isNotEmpty } from '../../src/ui/validators';
import { fillMap, Footer, mapBars } from './kitMap';
import { answers, fillStore, requests } from './kitSample';

// This and the two calls below run while the module loads, before anything is rendered, so the
// parts find the store bound and filled when they are first drawn.
bindStore(AppStore);

fillStore();
fillMap();
/**
 * One object, both exported and set on globalThis, so that code evaluated in the page can reach it
 * without an import.
 */
const kit = { Events, answers, changeLanguage };
/**
 * The type is taken from this module's own export, so whatever is added to kit is known to other
 * files without a second list.
 */
declare global {
  var kit: typeof import('./kit').kit;
}
globalThis.kit = kit;
export { kit };

const theme = themes.dark;
const nothing = () => {};

const Part = ({ name, children }: { name: string; children: ReactNode }) => (
  <View style={styles.part}>
    <Text style={styles.name}>{name}</Text>
    {children}
  </View>
);

/**
 * Only the first PushButton carries the ref, so the row of faces and mockLoad act on that one.
 * spinner is called apart from the other faces because it is given an argument.
 */
const ButtonPart = () => {
  // Null until the button is mounted, hence the optional calls.
  const button = useRef<PushButtonHandle>(null);
  return (
    <>
      <Part name="Buttons">
        <View style={styles.row}>
          <Buttons.Default title="Filled" onPress={nothing} />
          <Buttons.Default
            title="With icon"
            icon={<SvgUri width={25} height={25} svgXmlData={CommonIcons.confirmIcon()} />}
            onPress={nothing}
          />
          <Buttons.Text title="Text" onPress={nothing} />
          <Buttons.Icon icon={CommonIcons.filterIcon()} accessibilityLabel="Icon" onPress={nothing} />
        </View>
      </Part>
      <Part name="PushButton">
        <PushButton ref={button} theme={theme} text="Log in" onPress={() => button.current?.spinner(0)} />
        <PushButton theme={theme} label="Status:" text="On duty" icon="user" leftAlign onPress={nothing} />
        <PushButton theme={theme} text="With icon" svgFunction={CommonIcons.confirmIcon} recessed onPress={nothing} />
        <PushButton
          theme={theme}
          text="A long text that has to find its place on the face of a button, whatever the language"
          onPress={nothing}
        />
        <PushButton theme={theme} text="Disabled" disabled onPress={nothing} />
        <View style={styles.row}>
          {(['default', 'spinner', 'success', 'failure'] as const).map((face) => (
            <Buttons.Text
              key={face}
              title={face}
              onPress={() => (face === 'spinner' ? button.current?.spinner(0) : button.current?.[face]())}
            />
          ))}
          <Buttons.Text title="load" onPress={() => button.current?.mockLoad(1000)} />
        </View>
      </Part>
      <Part name="ConfirmCancelButtons">
        <ConfirmCancelButtons theme={theme} handleAction={nothing} handleRequestClose={nothing} />
        <ConfirmCancelButtons theme={theme} confirm handleRequestClose={nothing} />
      </Part>
      <Part name="IconButton">
        <View style={styles.row}>
          <IconButton iconName="search" iconColor="#fff" iconSize={24} accessibilityLabel="FontAwesome" />
          <IconButton iconLibrary="Ionicons" iconName="ellipsis-horizontal" iconColor="#fff" iconSize={24} accessibilityLabel="Ionicons" />
          <IconButton svgFunction={CommonIcons.cancelIcon()} svgWidth={24} svgHeight={24} accessibilityLabel="SVG" />
        </View>
      </Part>
    </>
  );
};

/**
 * Search and Filter share one state, so what is typed in either shows in both. The boxes of the
 * second part are given at most a defaultValue, and no state is held for them here.
 */
const InputPart = () => {
  const [text, setText] = useState('Engine 12');
  const [search, setSearch] = useState('');
  return (
    <>
      <Part name="Inputs">
        <Inputs.Default label="Default" value={text} onChange={setText} />
        <Inputs.Search value={search} onChange={setSearch} placeholder="Search" />
        <Inputs.Filter value={search} onChange={setSearch} placeholder="Filter" onFilterPress={nothing} />
      </Part>
      <Part name="LegacyTextBox">
        <LegacyTextBox label="E-mail" defaultValue="ann@" validators={[isNotEmpty, isEmailValid]} clearable />
        <LegacyTextBox label="Place" placeholder="52.37, 4.89" validators={[isCoordinate]} submitIcon="check" onSubmit={nothing} />
        <LegacyTextBox label="Notes" multiline defaultValue={'Two lines\nof text'} />
        <LegacyTextBox label="Loading" defaultValue="Wait" loading />
      </Part>
    </>
  );
};

/**
 * Both toggles get the same setter, but only Tones reads the state; the one marked as loading has
 * its isEnabled fixed at false.
 */
const RowPart = () => {
  const [on, setOn] = useState(true);
  return (
    <Part name="Rows">
      <InputListItem label="Alias" value="Ann" inputType="input" onPress={nothing} />
      <InputListItem
        label="Units"
        value="km"
        description="Used for every distance on the map"
        inputType="select"
        options={[
          { text: 'Kilometres', value: 'km', radio: true },
          { text: 'Miles', value: 'mi', radio: true },
        ]}
        onPress={nothing}
      />
      <SettingToggle label="Tones" description="Play a tone when push-to-talk starts" isEnabled={on} toggleSwitch={setOn} />
      <SettingToggle label="Loading" isEnabled={false} loading toggleSwitch={setOn} />
    </Part>
  );
};

/**
 * The slider reports both values, they go into the state, and from there they come back as its
 * value and in the title. The first argument of onChange is not needed. The mark at 50 lies
 * between the two starting values, 20 and 60.
 */
const RangePart = () => {
  const [range, setRange] = useState<readonly number[]>([20, 60]);
  return (
    <Part name={`From ${range[0]} to ${range[1]}`}>
      <RangeSlider
        value={range}
        maximumValue={100}
        step={1}
        onChange={(_, values) => setRange(values)}
        accessibilityLabel="Range"
        thumbStyle={roundThumb(28, QM_LIGHT_GREEN)}
        trackStyle={styles.track}
        marks={[50]}
        renderMark={() => <View style={styles.mark} />}
      />
    </Part>
  );
};

/**
 * Draws no modal itself: a press only dispatches the request, and the modal comes from AppModal,
 * which watches the store.
 */
const ModalPart = () => (
  <Part name="The app-wide modal">
    <View style={styles.row}>
      {Object.entries(requests).map(([name, request]) => (
        <Buttons.Default key={name} title={name} onPress={() => AppStore.dispatch(showModal(request))} />
      ))}
    </View>
  </Part>
);

/**
 * The names also serve as a type, so comparing open with a misspelt one does not compile. A name
 * added here gets its button by itself, but its window has to be written into WindowPart as well.
 */
const WINDOWS = ['clear', 'acknowledge', 'prompt', 'confirmation', 'roles', 'permissions', 'list', 'stacked'] as const;

/**
 * One name is held at a time, so no two of these windows are open together, and undefined means
 * none. The upper window of the stacked pair has a state of its own, since the lower one must stay
 * open beneath it.
 */
const WindowPart = () => {
  const [open, setOpen] = useState<(typeof WINDOWS)[number]>();
  const [above, setAbove] = useState(false);
  // Submitting and cancelling both end here, as no answer is kept.
  const close = () => setOpen(undefined);
  return (
    <Part name="Windows">
      <View style={styles.row}>
        {WINDOWS.map((name) => (
          <Buttons.Default key={name} title={name} onPress={() => setOpen(name)} />
        ))}
      </View>
      <SelectModal visible={open === 'clear'} prompt="Clear all notifications?" theme={theme} onSubmit={close} onRequestClose={close} />
      <SelectModal visible={open === 'acknowledge'} confirm prompt="Two users could not be added." theme={theme} onRequestClose={close} />
      <PromptButtons
        visible={open === 'prompt'}
        message="Submit this report?"
        buttons={['Submit', 'Save as draft', 'Discard']}
        onPress={close}
      />
      <Confirmation
        visible={open === 'confirmation'}
        message="The app has to start anew. Go on?"
        handleCancel={close}
        handleConfirm={close}
      />
      <MyPermissionsModal visible={open === 'roles'} onRequestClose={close} />
      <ModalWindow visible={open === 'permissions'}>
        <ScreenPermissions onPressBack={close} />
      </ModalWindow>
      <ModalWindow visible={open === 'list'} onRequestClose={close}>
        <PageHeader title="Members" theme={theme} onBack={close} />
        <LongList />
      </ModalWindow>
      <ModalWindow visible={open === 'stacked'} onRequestClose={close}>
        <ScreenHeader label="Lower window" onPressBack={close} onClose={close} />
        <Buttons.Default title="Open another" onPress={() => setAbove(true)} />
        <SelectModal
          visible={above}
          prompt="Upper window"
          theme={theme}
          onSubmit={() => setAbove(false)}
          onRequestClose={() => setAbove(false)}
        />
      </ModalWindow>
    </Part>
  );
};

/**
 * open holds a key of mapBars, and the bar is made only while one is chosen, since without a key
 * there is no function to call. Clearing it hides the window and drops its content together.
 */
const MapPart = () => {
  const [open, setOpen] = useState<string>();
  return (
    <Part name="Bars of the map">
      <View style={styles.row}>
        {Object.keys(mapBars).map((name) => (
          <Buttons.Default key={name} title={name} onPress={() => setOpen(name)} />
        ))}
      </View>
      <ModalWindow visible={!!open} onRequestClose={() => setOpen(undefined)}>
        <Footer>{open && mapBars[open]()}</Footer>
      </ModalWindow>
    </Part>
  );
};

/**
 * Built once when the module loads, so the list gets the same array at each render. The numbers
 * run from 1 to 5000, which keeps the names unique, as their use as keys needs.
 */
const people = Array.from({ length: 5000 }, (_, n) => ({ name: `Member ${n + 1}` }));

/**
 * The search ignores case and matches anywhere in the name: 'member 12' finds Member 12, 120 to
 * 129 and 1200 to 1299, which is 111 in all.
 */
const LongList = () => (
  <FlatListWithFilter
    data={people}
    filterFn={({ name }, search) => name.toLowerCase().includes(search.toLowerCase())}
    tableFooterMessage={({ length }) => `${length} members`}
    keyExtractor={({ name }) => name}
    renderItem={({ item }) => <InputListItem label={item.name} description="Fire department" />}
  />
);

/**
 * The modal is mounted only while the store holds modalMetadata, so it starts afresh after that
 * has been cleared. As a component of its own it runs inside the Provider, which Kit itself does
 * not.
 */
const AppModal = () => (useSelect((state) => !!state.modalMetadata) ? <KeyboardModal /> : null);

/**
 * Only the page sits in BelowModals. The modal host, the app-wide modal, the dialogs and the
 * notices are its siblings and come after it, so they lie above it where they overlap.
 */
const Kit = () => {
  useAppFonts();
  return (
    <Provider store={AppStore}>
      <View style={styles.fill} {...directionProps()}>
        <BelowModals>
          <ScrollView contentContainerStyle={styles.page}>
            <PageHeader title="The pieces of a screen" theme={theme} />
            <ButtonPart />
            <InputPart />
            <RowPart />
            <RangePart />
            <WindowPart />
            <ModalPart />
            <MapPart />
          </ScrollView>
        </BelowModals>
        <ModalHost />
        <AppModal />
        <Dialogs />
        <Notices />
      </View>
    </Provider>
  );
};
export default Kit;

/**
 * The components above use this, but only when they render, and by then the module has run to its
 * end. A mark is as high as the track, 8, so it fills the track's whole height.
 */
const styles = StyleSheet.create({
  fill: { flex: 1 },
  track: { height: 8 },
  mark: { width: 15, height: 8, backgroundColor: '#04cfff' },
  page: { paddingBottom: 40 },
  part: { gap: 10, padding: 10 },
  name: { color: QM_LIGHT_GREEN, ...font.BOLD, fontSize: 18 },
  row: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 10 },
});
