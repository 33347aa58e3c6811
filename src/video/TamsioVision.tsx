/*
 * Shows one live stream: the lobby first, then the picture with its controls. TamsioVision makes
 * one call, which owns the role, the stream and the devices; the parts below draw its snapshots
 * and pass presses to its methods, so a changed role or mute shows up once the call puts out a new
 * state. The call has to be opened by the effect before it can reach the room. What InCall keeps
 * itself are the open panels and the stream last seen playing.
 */
import { useEffect, useState, useSyncExternalStore } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import { CallEnd, ToggleCamera, ToggleMic, TogglePresent, ToggleSound } from '../icons/calls';
import { CommonIcons } from '../icons/common';
import { StreamView } from '../platform/webrtc';
import { IconButton } from '../ui/IconButton';
import { Shield } from '../ui/Layer';
import { Spinner } from '../ui/Spinner';
import { centeredRow, cover } from '../ui/styles';
import { createCall, isSharing, StreamRole, type Call, type CallState } from './call';
import { Debug, DebugButton } from './Debug';
import { Lobby } from './Lobby';
import { Broadcaster, Members, type CallView } from './Members';
import { NoBroadcaster, ScreenSharing } from './Notices';
import { Notification, NOTICE_HEIGHT } from './Notification';
import { OptionsButton } from './OptionsButton';
import { useTalkRoom } from './useTalkRoom';

/** How high the two rows of controls are. */
const CONTROLS = 100;

/** Takes part in the live stream of one set while it is shown. */
export const TamsioVision = ({ channel }: { channel: string }) => {
  // The function runs on the first render only, so one call lasts as long as this component.
  // Another channel gets a call of its own only when the component is mounted anew.
  const [call] = useState(() => createCall(channel));
  const state = useSyncExternalStore(call.subscribe, call.getState);
  // open returns its own clean-up, and the arrow hands it to React: on unmount the call leaves the
  // room, stops its stream and drops the wish for a camera that is still opening.
  useEffect(() => call.open(), [call]);
  // Watcher and broadcaster share InCall, so changing between them keeps its open panels; going
  // back to the lobby unmounts it and forgets them.
  const Screen = state.role === StreamRole.LOBBY ? Lobby : InCall;
  return (
    <>
      <Screen setId={channel} call={call} state={state} />
      {/* The lobby and the call have their buttons in different places. */}
      <Shield key={state.role} />
    </>
  );
};

const InCall = (view: CallView) => {
  const { call, state } = view;
  const [showMembers, setShowMembers] = useState(false);
  const [debug, setDebug] = useState(false);
  // The stream whose picture has started. Comparing it with the current one needs no reset: when
  // stream A gives way to B, this is still A, and the spinner shows until B starts.
  const [seen, setSeen] = useState<MediaStream>();
  const { role, stream, broadcaster, opening } = state;
  const isSharingScreen = isSharing(state);
  const isCovered = showMembers || debug;
  // The rows under the middle already take up 100, so only the rest needs padding: a talk button
  // whose top is at 130 leaves 30, one at 90 leaves none.
  const room = useTalkRoom(CONTROLS);
  return (
    <>
      <View style={styles.picture}>
        {broadcaster && !isSharingScreen && seen !== stream && <Spinner color="#fff" style={cover} />}
        {stream && !isSharingScreen && <StreamView stream={stream} style={cover} onStart={() => setSeen(stream)} />}
        <View style={styles.middle}>
          {isSharingScreen && !isCovered && <ScreenSharing />}
          {!broadcaster && role === StreamRole.WATCHER && !isCovered && <NoBroadcaster call={call} opening={opening} />}
          {showMembers && (
            <View style={[styles.members, room]}>
              <Members {...view} />
            </View>
          )}
          <Debug visible={debug} role={role} room={room} getStats={call.getStats} />
        </View>
        <BottomRow
          call={call}
          state={state}
          showMembers={showMembers}
          debug={debug}
          onMembers={() => setShowMembers(!showMembers)}
          onDebug={() => setDebug(!debug)}
        />
        <Notification notice={state.notification} onClose={call.clearNotification} />
      </View>
      <Controls call={call} state={state} />
    </>
  );
};

type RowProperties = { call: Call; state: CallState; showMembers: boolean; debug: boolean; onMembers: () => void; onDebug: () => void };

const BottomRow = ({ call, state, showMembers, debug, onMembers, onDebug }: RowProperties) => {
  const { t } = useTranslation();
  // With Infinity below, the bottom padding is Math.max(TALK_TOP.window - Infinity, 0), so 0. The
  // row makes room for a talk button at its side but never grows taller.
  return (
    <View style={[styles.row, useTalkRoom(Infinity)]}>
      <View style={styles.side}>
        <IconButton
          svgFunction={CommonIcons.rosterIcon(showMembers ? '#00ff67' : '#808080')}
          svgWidth={24}
          svgHeight={30}
          accessibilityLabel={t('stream:members')}
          onPress={onMembers}
        />
        <DebugButton enabled={debug} accessibilityLabel={t('stream:debugInfo')} onPress={onDebug} />
      </View>
      <Broadcaster broadcaster={state.broadcaster} />
      <View style={[styles.side, styles.end]}>
        {state.role === StreamRole.BROADCASTER && !state.isScreenShare && (
          <IconButton
            svgFunction={CommonIcons.reverseCamera()}
            svgWidth={30}
            svgHeight={30}
            accessibilityLabel={`${t('stream:device:camera')}: ${t('common:actions:change')}`}
            onPress={call.switchCamera}
          />
        )}
      </View>
    </View>
  );
};

const Controls = ({ call, state }: { call: Call; state: CallState }) => {
  const { t } = useTranslation();
  const { role, isStreamMute, isMicMute, opening } = state;
  const isPresenting = isSharing(state);
  // The same condition by which toggleCamera decides to stop, so label and press agree. While the
  // screen is shared it is false, and a press changes over to the camera.
  const isFilming = role === StreamRole.BROADCASTER && !isPresenting;
  // The label names what a press will do, not the present state: a muted microphone reads
  // 'stream:unmute'.
  const mute = (isMute: boolean) => t(isMute ? 'stream:unmute' : 'stream:mute');
  return (
    <View style={styles.controls}>
      {role === StreamRole.WATCHER ? (
        <OptionsButton
          active={!isStreamMute}
          icon={ToggleSound(!isStreamMute)}
          accessibilityLabel={mute(isStreamMute)}
          onPress={call.toggleSound}
        />
      ) : (
        <OptionsButton
          active={!isMicMute}
          icon={ToggleMic(!isMicMute)}
          accessibilityLabel={mute(isMicMute)}
          onPress={call.toggleMicrophone}
        />
      )}
      <OptionsButton
        active={isFilming}
        icon={ToggleCamera(isFilming)}
        busy={opening?.source === 'camera'}
        accessibilityLabel={t(isFilming ? 'stream:stopBroadcast' : 'stream:broadcast')}
        onPress={call.toggleCamera}
      />
      <OptionsButton
        active={isPresenting}
        icon={TogglePresent(isPresenting)}
        busy={opening?.source === 'screen'}
        accessibilityLabel={t(isPresenting ? 'stream:stopPresent' : 'stream:present')}
        onPress={call.togglePresent}
      />
      <View style={styles.divider} />
      <OptionsButton active={false} icon={CallEnd()} accessibilityLabel={t('stream:leave')} onPress={call.leave} />
    </View>
  );
};

/**
 * Both side parts have flex 1 and so equal widths, which keeps the broadcaster between them in
 * place when the camera button is absent.
 */
const styles = StyleSheet.create({
  picture: { flex: 1 },
  middle: { flex: 1, justifyContent: 'center' },
  members: { flex: 1, paddingTop: NOTICE_HEIGHT, paddingHorizontal: 14, backgroundColor: 'rgba(0,0,0,0.85)' },
  row: { ...centeredRow, backgroundColor: 'rgba(0,0,0,0.6)' },
  side: { flexDirection: 'row', flex: 1 },
  end: { justifyContent: 'flex-end' },
  controls: { ...centeredRow, justifyContent: 'space-evenly', paddingVertical: 3, backgroundColor: '#1a1a1a' },
  divider: { alignSelf: 'stretch', width: 2, marginVertical: 8, backgroundColor: '#808080' },
});
