/*
 * Turns a raw WebRTC report into titled sections of labelled figures. readFigures collects the
 * records of one direction with findRecords, which follows ids from the video record, and then
 * lets each row of the matching table read its value from them. Absent records become empty
 * objects, so the rows need no checks: a missing number that is formatted ends as NaN and shows as
 * a dash, while a value passed on as it is stays undefined. A new figure takes one more row in a
 * table.
 */
import { round } from '../core/utils';
import type { StatsReport } from '../platform/webrtc';

type StatsRecord = Record<string, any>;
interface Records {
  video: StatsRecord;
  codec: StatsRecord;
  transport: StatsRecord;
  pair: StatsRecord;
  remote: StatsRecord;
}

/**
 * A missing field and 0 / 0 both come out of round as NaN, so one check covers both; 1234.567
 * gives 1234.57.
 */
export const formatNumericStat = (value: number) => {
  const result = round(value, 2);
  return Number.isNaN(result) ? '-' : result;
};

const VIDEO = { outbound: 'RTCOutboundRTPVideoStream_', inbound: 'RTCInboundRTPVideoStream_' };

/** The records that belong together; one that is missing is empty. */
const findRecords = (report: StatsReport, direction: keyof typeof VIDEO): Records => {
  const all = [...report.entries()];
  // The beginning of the id tells direction and kind at once. The first match wins, so of several
  // video streams just one is read.
  const video: StatsRecord = all.find(([id]) => id.startsWith(VIDEO[direction]))?.[1] ?? {};
  // A missing id turns into the key 'undefined', which matches no record and so gives an empty
  // one.
  const recordOf = (id: unknown): StatsRecord => report.get(String(id)) ?? {};
  // Has to be found first, because the pair is reached through it: transportId leads here,
  // selectedCandidatePairId leads on.
  const transport = recordOf(video.transportId);
  return {
    video,
    codec: recordOf(video.codecId),
    transport,
    pair: recordOf(transport.selectedCandidatePairId),
    remote: all.find(([, { type, kind }]) => type === 'remote-inbound-rtp' && kind === 'video')?.[1] ?? {},
  };
};

type Value = string | number | undefined;
/**
 * The value is a function of the records, so the tables can stand ready before there is a report.
 */
type Row = [label: string, value: (records: Records) => Value, isWide?: boolean];
type Section = [title: string, ...rows: Row[]];

const scaled = (value: number, factor: number, unit: string) => `${formatNumericStat(value * factor)} ${unit}`;
const kilobytes = (value: number) => scaled(value, 1 / 1000, 'KB');
/**
 * WebRTC gives these times in seconds: 0.0123 becomes '12.3 ms'.
 */
const milliseconds = (value: number) => scaled(value, 1000, 'ms');

const size: Row = ['Frame Size', ({ video }) => `${formatNumericStat(video.frameWidth)} x ${formatNumericStat(video.frameHeight)}`];
const codec: Row = ['Codec', (records) => records.codec.mimeType];
const ssrc: Row = ['SSRC', ({ video }) => video.ssrc, true];
const rate: Row = ['FPS', ({ video }) => formatNumericStat(video.framesPerSecond)];

/**
 * The transport and its pair are read alike for both directions, so both tables end with these
 * sections.
 */
const LINK: Section[] = [
  [
    'ICE Candidate Pair',
    ['Available Outgoing Bitrate', ({ pair }) => scaled(pair.availableOutgoingBitrate, 1 / 1000, 'Kbps')],
    ['Current Round Trip Time', ({ pair }) => milliseconds(pair.currentRoundTripTime)],
  ],
  [
    'Transport',
    ['DTLS State', ({ transport }) => transport.dtlsState, true],
    ['Bytes Sent', ({ transport }) => kilobytes(transport.bytesSent)],
    ['Bytes Received', ({ transport }) => kilobytes(transport.bytesReceived)],
    ['Packets Sent', ({ transport }) => formatNumericStat(transport.packetsSent)],
    ['Packets Received', ({ transport }) => formatNumericStat(transport.packetsReceived)],
    ['DTLS Cipher', ({ transport }) => transport.dtlsCipher],
    ['SRTP Cipher', ({ transport }) => transport.srtpCipher],
  ],
];

/**
 * QP Average divides the running sum by the frames so far: 3000 over 100 frames gives 30. Before
 * the first frame, 0 / 0 shows as a dash.
 */
const SECTIONS: Record<keyof typeof VIDEO, Section[]> = {
  outbound: [
    [
      'Outbound Video',
      ssrc,
      size,
      codec,
      ['Encoder Implementation', ({ video }) => video.encoderImplementation],
      ['Bytes Sent', ({ video }) => kilobytes(video.bytesSent)],
      rate,
      ['Frames Sent', ({ video }) => formatNumericStat(video.framesSent)],
      ['QP Average', ({ video }) => formatNumericStat(video.qpSum / video.framesSent)],
      ['QP Sum', ({ video }) => formatNumericStat(video.qpSum)],
    ],
    [
      'Quality Limitation',
      ['Resolution Changes', ({ video }) => video.qualityLimitationResolutionChanges],
      ['Reason', ({ video }) => video.qualityLimitationReason],
    ],
    [
      'Remote Inbound',
      ['SSRC', ({ remote }) => remote.ssrc, true],
      ['Round Trip Time', ({ remote }) => milliseconds(remote.roundTripTime)],
      ['Jitter', ({ remote }) => milliseconds(remote.jitter)],
    ],
    ...LINK,
  ],
  inbound: [
    [
      'Inbound Video',
      ssrc,
      size,
      codec,
      ['Decoder Implementation', ({ video }) => video.decoderImplementation],
      ['Bytes Received', ({ video }) => kilobytes(video.bytesReceived)],
      rate,
      ['Frames Received', ({ video }) => formatNumericStat(video.framesReceived)],
      ['QP Average', ({ video }) => formatNumericStat(video.qpSum / video.framesReceived)],
      ['QP Sum', ({ video }) => video.qpSum],
      ['Jitter', ({ video }) => milliseconds(video.jitter)],
    ],
    ...LINK,
  ],
};

export interface Figure {
  label: string;
  value: Value;
  isWide?: boolean;
}

/** What a report of a link says, section by section. */
export const readFigures = (report: StatsReport, direction: keyof typeof VIDEO) => {
  const records = findRecords(report, direction);
  // Sections and rows come out in the order of the table, and a row without a value keeps its
  // place.
  return SECTIONS[direction].map(([title, ...rows]) => ({
    title,
    figures: rows.map(([label, value, isWide]): Figure => ({ label, value: value(records), isWide })),
  }));
};
