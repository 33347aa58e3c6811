/*
 * Polls the figures of a stream once a second while the panel is shown, and lays them out for a
 * watcher or a broadcaster. `Debug` owns the request and the last answer; the broadcaster's view
 * changes the request by picking a link, and the next tick asks with it. Reports of either side go
 * through `readFigures`, which gives titled groups of label and value. The button that switches
 * the panel holds no state and is told whether it is on.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { ScrollView, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { QM_ORANGE } from '../core/colors';
import { noop } from '../core/utils';
import type { BroadcasterData, StreamStats } from '../data/video/types';
import type { StatsReport } from '../platform/webrtc';
import { font, textBaseSize, touchTarget } from '../ui/styles';
import { Touch } from '../ui/Touch';
import { StreamRole } from './call';
import { NOTICE_HEIGHT } from './Notification';
import { readFigures, type Figure } from './statistics';

const POLL_MS = 1000;

type DebugProperties = {
  visible: boolean;
  role: StreamRole;
  /** Kept free around the figures. */
  room?: ViewStyle;
  /** Asks for the figures of one link. */
  getStats: (request: string | null) => Promise<StreamStats | undefined>;
};

/** Live figures of the connection, for whoever looks for a fault. They are in English on every phone. */
export const Debug = ({ visible, role, room, getStats }: DebugProperties) => {
  // Null asks for no particular link; the id of a link asks for that one from the next tick on.
  const [request, setRequest] = useState<string | null>(null);
  const [stats, setStats] = useState<StreamStats>();

  // An effect event reads the newest `visible`, `request` and `getStats` at each tick, so a change
  // of these does not restart the timer.
  const poll = useEffectEvent(async () => {
    // The timer runs on while the panel is hidden, but then nothing is asked.
    if (visible) setStats(await getStats(request));
  });
  // One timer for the life of the component, cleared when it unmounts. The first figures come
  // after a full interval, not at once.
  useEffect(() => {
    // After a failure the last figures stay, and the next tick asks again.
    const timer = setInterval(() => poll().catch(noop), POLL_MS);
    return () => clearInterval(timer);
  }, []);

  // Stands after the hooks, which have to run in the same order on each render. The state above
  // outlives the hiding, so the last figures are there at once when the panel opens again.
  if (!visible) return null;
  // The role in the answer and the present role must agree, so that figures fetched in one role
  // are not drawn by the view of the other.
  return (
    <ScrollView tabIndex={0} style={styles.panel} contentContainerStyle={[styles.figures, room]}>
      {stats?.role === 1 && role === StreamRole.WATCHER && <WatcherStats stats={stats.data} {...stats} />}
      {stats?.role === 2 && role === StreamRole.BROADCASTER && (
        <BroadcasterStats {...stats} stats={stats.data} setStatsRequest={setRequest} />
      )}
    </ScrollView>
  );
};

type Link = { signalId: string; remoteSignalId?: string | null };

/**
 * 'No Peer' is shown only when there is neither a peer id nor a report; with a report but no id
 * the value stays empty.
 */
const WatcherStats = ({ stats, signalId, remoteSignalId }: Link & { stats?: StatsReport }) => (
  <>
    <Title title="Signal Server" />
    <Stat label="ID" value={signalId} />
    <Stat label="Peer ID" value={remoteSignalId ?? (stats ? undefined : 'No Peer')} />
    {stats && <Report report={stats} direction="inbound" />}
  </>
);

type BroadcasterProperties = Link & { stats: BroadcasterData; setStatsRequest: (id: string | null) => void };

const BroadcasterStats = ({ stats, signalId, remoteSignalId, setStatsRequest }: BroadcasterProperties) => {
  const [peer, setPeer] = useState<string | null>(null);
  // Changes the request above and the view here together: null leads back to the list, an id to
  // the figures of that link.
  const choose = (id: string | null) => {
    setStatsRequest(id);
    setPeer(id);
  };
  // The last answer may still belong to another link. After a change from 'a' to 'b' it carries
  // 'a', so no report is shown until an answer for 'b' has come.
  const report = remoteSignalId === peer ? stats.peerConnection : undefined;
  return (
    <>
      {peer && <Button title="Back" onPress={() => choose(null)} />}
      <Title title="Signal Server" />
      <Stat label="ID" value={signalId} />
      {peer ? (
        <Stat label="Peer ID" value={peer} />
      ) : (
        <>
          <Title title="Peer Connections" />
          {stats.peerConnections.map((id) => (
            <Button key={id} title={id} onPress={choose} />
          ))}
        </>
      )}
      {peer && report && <Report report={report} direction="outbound" />}
    </>
  );
};

/**
 * The keys join title and label, so two figures under one title need different labels.
 */
const Report = ({ report, direction }: { report: StatsReport; direction: 'inbound' | 'outbound' }) =>
  readFigures(report, direction).map(({ title, figures }) => [
    <Title key={title} title={title} />,
    ...figures.map((figure) => <Stat key={title + figure.label} {...figure} />),
  ]);

const Title = ({ title }: { title: string }) => (
  <Text role="heading" style={styles.title}>
    {title}
  </Text>
);

/**
 * Narrow figures start from half the width and so stand two in a row; a wide one takes the whole
 * row.
 */
const Stat = ({ label, value, isWide }: Figure) => (
  <View style={isWide ? styles.wide : styles.stat}>
    <Text style={styles.label}>{label}</Text>
    <Text style={styles.value}>{value}</Text>
  </View>
);

/**
 * Hands its title to `onPress`, so a button titled with the id of a link can take `choose` as it
 * is.
 */
const Button = ({ title, onPress }: { title: string; onPress: (title: string) => void }) => (
  <Touch onPress={() => onPress(title)} style={styles.button}>
    <Text style={styles.value}>{title}</Text>
  </Touch>
);

type ButtonProperties = { enabled: boolean; accessibilityLabel: string; onPress: () => void };

export const DebugButton = ({ enabled, accessibilityLabel, onPress }: ButtonProperties) => {
  const color = enabled ? QM_ORANGE : '#808080';
  return (
    <Touch aria-label={accessibilityLabel} aria-pressed={enabled} onPress={onPress} style={touchTarget}>
      <View style={[styles.ring, { borderColor: color }]}>
        <Text style={[styles.letter, { color }]}>i</Text>
      </View>
    </Touch>
  );
};

const text = { color: '#fff', fontSize: textBaseSize };

const styles = StyleSheet.create({
  panel: { flex: 1, backgroundColor: 'rgba(85,85,85,0.9)' },
  figures: { flexDirection: 'row', flexWrap: 'wrap', padding: 10, paddingTop: NOTICE_HEIGHT },
  title: { width: '100%', paddingVertical: 8, color: QM_ORANGE, ...font.BOLD, fontSize: 20 },
  stat: { flexGrow: 1, flexBasis: '50%', paddingVertical: 4, paddingEnd: 8 },
  wide: { width: '100%', paddingVertical: 4 },
  label: { ...text, ...font.BOLD },
  value: { ...text, ...font.REGULAR },
  button: {
    justifyContent: 'center',
    width: '100%',
    minHeight: 44,
    paddingHorizontal: 10,
    borderWidth: 1,
    borderColor: '#fff',
    borderRadius: 8,
  },
  ring: { alignItems: 'center', justifyContent: 'center', width: 30, height: 30, borderWidth: 2, borderRadius: 15 },
  letter: { ...font.BOLD, fontSize: textBaseSize },
});
