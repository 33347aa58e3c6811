/*
 * Draws the strip with the workspace, the user's status or the current speaker, and the signs for
 * talk, alarm and connection. The selectors at the top work these out from the whole state, and
 * Strip both draws them and joins them into one spoken label. StatusBar puts the drag handlers
 * around it. Press and drag both depend on shownWorkspace: without a workspace the strip still
 * shows, but does nothing.
 */
import { useLayoutEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { LayoutAnimation, Pressable, StyleSheet, Text, View, type GestureResponderHandlers } from 'react-native';
import { ERROR, PTT_BROADCASTING, QM_GREEN, QM_GRAYSCALE_5, QM_ORANGE } from '../core/colors';
import { getDisplayName } from '../core/jid';
import { hasConnection } from '../data/account/slices';
import { myPrimaryResource } from '../data/positions/selectors';
import { isPttSimulated } from '../data/pushToTalk/selectors';
import { SESSION_STATE } from '../data/pushToTalk/slice';
import { myGroups } from '../data/sets/selectors';
import { isAt, ROUTES } from '../data/view/route';
import { objectIcon } from '../icons/choice';
import { CommonIcons } from '../icons/common';
import { resourceMarkerIcon } from '../icons/locationMarkers';
import { MiddleText } from '../platform/middleText';
import type { State } from '../store/access';
import { useSelect } from '../store/hooks';
import { Spinner } from '../ui/Spinner';
import { SvgUri } from '../ui/SvgUri';
import { centeredRow, font, GIVES_WAY, keepsColors, STATUS_BAR_HEIGHT, textBaseSize } from '../ui/styles';

/**
 * While the status is one of these, 'success' included, the strip tells of connecting without
 * asking hasConnection.
 */
const BUSY = new Set(['connecting', 'success', 'reconnecting']);
/** These pages show by themselves how a log-in goes; one that has failed leaves its status behind. */
const isLogInPage = (route: string) => [ROUTES.login, ROUTES.servers, ROUTES.loginSettings].some((page) => isAt(route, page));

/**
 * A session state without an entry here is drawn in the error colour.
 */
const PTT_COLOURS: Record<number, string> = {
  [SESSION_STATE.CONNECTED]: QM_GREEN,
  [SESSION_STATE.CONNECTING]: QM_ORANGE,
  [SESSION_STATE.RECONNECTING]: QM_ORANGE,
};

const isSignedOut = ({ authentication }: State) => authentication.status === 'logged out';

/**
 * Looks the first active id up among the groups, then among the users, as a workspace may be
 * either. An entry without a type does not count, nor does any after signing out, even if the
 * state still holds it.
 */
const shownWorkspace = (state: State) => {
  const { users, activeGroups } = state;
  const workspace = myGroups(state)[activeGroups[0]] ?? users[activeGroups[0]];
  return workspace?.type && !isSignedOut(state) ? workspace : undefined;
};

/**
 * Busy is asked first, so 'reconnecting' on a map page gives 'connecting' whatever hasConnection
 * says. On a log-in page the busy status is passed over, and hasConnection decides.
 */
const connectionState = (state: State) => {
  if (BUSY.has(state.authentication.status) && !isLogInPage(state.route)) return 'connecting';
  return hasConnection(state) ? 'connected' : 'disconnected';
};

/**
 * The user may still be in the state after signing out, so this is asked first.
 */
const myStatus = (state: State) => (isSignedOut(state) ? undefined : state.users[state.me]?.status);

/** In a set that is gone, or mine no more, nobody could put a call for help away. */
const hasCall = (state: State) => Object.keys(state.emergencyAlert.events).some((set) => set === state.me || set in myGroups(state));

/** Who talks on the channel; the service knows people by the name before their domain. */
const broadcasterName = ({ pushToTalk, users, settings }: State) => {
  const id = pushToTalk.channel?.broadcaster;
  const user = id && users[`${id}@${settings.domain}`];
  return user ? getDisplayName(user) : id;
};

const Icon = ({ icon, size = 22 }: { icon: string; size?: number }) => <SvgUri width={size} height={size} svgXmlData={icon} />;

/**
 * The fallback uses || because a status can bring an empty string as its colour, which ?? would
 * keep. Text grows to 1.2 times at most, as the strip has a fixed height.
 */
const Label = ({ text, color }: { text?: string; color?: string }) => (
  <MiddleText maxFontSizeMultiplier={1.2} style={[styles.text, { color: color || '#eeeeee' }]}>
    {text}
  </MiddleText>
);

const Strip = ({ onToggle }: { onToggle: () => void }) => {
  const { t } = useTranslation();
  const workspace = useSelect(shownWorkspace);
  const connection = useSelect(connectionState);
  const status = useSelect(myStatus);
  const broadcaster = useSelect(broadcasterName);
  // Undefined stands for no configuration, so no talk sign at all; any session value, even 0, gets
  // one.
  const ptt = useSelect(({ pushToTalk }) => (pushToTalk.configuration ? pushToTalk.session : undefined));
  const isSimulated = useSelect(isPttSimulated);
  const hasEmergency = useSelect(hasCall);
  const isTactical = useSelect(({ trackingModeTactical }) => trackingModeTactical);
  const device = useSelect(myPrimaryResource);
  const hasRefused = useSelect(({ refused }) => refused.length > 0);

  // Without a dependency list this runs after each render of the strip, and as a layout effect
  // early enough for that render's own changes. Signs that come and go then fade in 175 ms.
  useLayoutEffect(() => LayoutAnimation.configureNext(LayoutAnimation.create(175, 'easeInEaseOut', 'opacity')));

  // Compared with undefined rather than tested for truth, so that a session value of 0 would still
  // count.
  const talk = ptt !== undefined && t(isSimulated ? 'common:nouns:pttSimulated' : 'common:nouns:ptt');
  // A workspace without a name is called by the general label; without a workspace there is no
  // name at all.
  const name = workspace && (workspace.name || t('common:labels:myWorkspace'));
  // The label on the button is read instead of what is inside it, so each sign drawn below that
  // matters needs its words here. Entries that are false, undefined or empty are filtered out:
  // with only a name and no connection, two parts remain. A speaker takes the place of the status,
  // as in the drawing.
  const spoken = [
    name,
    broadcaster ?? status?.value,
    talk,
    isTactical && t('common:labels:tactical'),
    hasEmergency && t('emergencyAlert:title'),
    hasRefused && t('chat:state:failed'),
    t(`stream:state:${connection}`),
  ];
  return (
    <Pressable
      role="button"
      aria-label={spoken.filter(Boolean).join(', ')}
      disabled={!workspace}
      onPress={onToggle}
      style={({ pressed }) => [styles.touch, pressed && styles.pressed]}
    >
      <View style={styles.strip}>
        <View style={[styles.block, styles.name]}>
          {workspace?.type === 'incident' && <Icon icon={objectIcon(workspace)} />}
          <Label text={name} />
        </View>
        <View style={styles.block}>
          {broadcaster && <Icon icon={CommonIcons.microphone()} />}
          {broadcaster ? <Label text={broadcaster} color={PTT_BROADCASTING} /> : <Label text={status?.value} color={status?.color} />}
        </View>
        <View style={styles.indicators}>
          {talk && <Label text={talk} color={PTT_COLOURS[ptt] ?? ERROR} />}
          {isTactical && <Icon icon={CommonIcons.tacticalModeIcon()} />}
          {hasEmergency && <Icon icon={CommonIcons.alert()} size={24} />}
          {device && <Icon icon={resourceMarkerIcon(device, true, true)} size={24} />}
          {connection === 'connecting' ? (
            <Spinner size="small" color="#fff" />
          ) : (
            <View style={[styles.dot, keepsColors, { backgroundColor: connection === 'connected' ? QM_GREEN : ERROR }]} />
          )}
          {workspace && (
            <View>
              <Icon icon={CommonIcons.settings(hasRefused ? QM_ORANGE : undefined)} />
              {hasRefused && (
                <Text maxFontSizeMultiplier={1} style={styles.mark}>
                  !
                </Text>
              )}
            </View>
          )}
        </View>
      </View>
    </Pressable>
  );
};

type Properties = { panHandlers?: GestureResponderHandlers; onToggle: () => void };

/** The strip above every screen. A press or a drag pulls the control centre down, and up again. */
export const StatusBar = ({ panHandlers, onToggle }: Properties) => {
  // Selects a boolean, so a new workspace object alone does not draw this wrapper again. When it
  // is false, spreading it adds no handlers.
  const hasWorkspace = useSelect((state) => !!shownWorkspace(state));
  return (
    <View style={styles.drag} {...(hasWorkspace && panHandlers)}>
      <Strip onToggle={onToggle} />
    </View>
  );
};

const hairline = StyleSheet.hairlineWidth;

/**
 * The touch area is 44 high, but its margin makes it take only STATUS_BAR_HEIGHT in the layout.
 * With a strip of 30 the margin would be -14, and the lower 14 would lie over what follows; the
 * zIndex of drag keeps that part on top.
 */
const styles = StyleSheet.create({
  drag: { zIndex: 1 },
  // The way to the emergency button takes the finger a little below its edge, too.
  touch: { height: 44, marginBottom: STATUS_BAR_HEIGHT - 44 },
  strip: {
    ...centeredRow,
    justifyContent: 'space-between',
    gap: 8,
    height: STATUS_BAR_HEIGHT,
    paddingHorizontal: 8,
    borderColor: QM_GRAYSCALE_5,
    borderBottomWidth: hairline,
    borderTopWidth: 4 * hairline,
    backgroundColor: '#000',
  },
  pressed: { opacity: 0.5 },
  // Only what doesn't fit is cut.
  block: { ...centeredRow, flexGrow: 1, flexShrink: 1, minWidth: 50, gap: 4 },
  // The status is what everybody looks for here, so the name gives way first.
  name: { flexShrink: GIVES_WAY },
  text: { flexShrink: 1, ...font.BOLD, fontSize: textBaseSize },
  indicators: { ...centeredRow, gap: 4 },
  // What was not taken waits behind this way to the control centre; the strip has no room for one more sign.
  mark: {
    position: 'absolute',
    end: -5,
    bottom: -3,
    width: 15,
    height: 15,
    borderRadius: 8,
    overflow: 'hidden',
    color: '#000',
    backgroundColor: QM_ORANGE,
    ...font.BOLD,
    fontSize: 13,
    lineHeight: 15,
    textAlign: 'center',
  },
  dot: { width: 24, height: 24, borderRadius: 12 },
});
