import type { StyleProp, ViewStyle } from 'react-native';

export interface StreamViewProps {
  stream: MediaStream;
  /** The first picture is there. */
  onStart?: () => void;
  style?: StyleProp<ViewStyle>;
}

type StatsRecord = { type: string; kind?: string; [field: string]: unknown };
export type StatsReport = ReadonlyMap<string, StatsRecord>;

const PREFIXES: Record<string, string> = {
  'outbound-rtp': 'RTCOutboundRTPVideoStream_',
  'inbound-rtp': 'RTCInboundRTPVideoStream_',
};

/** WebRTC has changed more than once how it numbers its records; here those of the pictures can be told by their ids. */
export const nameVideoRecords = (report: Iterable<[string, StatsRecord]>): StatsReport =>
  new Map([...report].map(([id, record]) => [record.kind === 'video' ? `${PREFIXES[record.type] ?? ''}${id}` : id, record]));
