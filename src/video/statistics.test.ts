/*
 * Checks that figures are rounded to two decimals, that missing numbers become a dash, and that
 * records are joined by their ids.
 */
import { formatNumericStat, readFigures } from './statistics';

// 1.005 is stored a little too low, so a plain Math.round(1.005 * 100) / 100 would give 1.
test.each([
  [1234.567, 1234.57],
  [1.005, 1.01],
  [30.0, 30],
  [0 / 0, '-'],
  [undefined as never, '-'],
])('%s shows as %s', (value, shown) => expect(formatNumericStat(value)).toBe(shown));

const REPORT = new Map(
  [
    { id: 'RTCOutboundRTPVideoStream_1', type: 'outbound-rtp', kind: 'video', ssrc: 7, bytesSent: 1234567, codecId: 'c', transportId: 't' },
    { id: 'c', type: 'codec', mimeType: 'video/VP8' },
    { id: 't', type: 'transport', selectedCandidatePairId: 'p' },
    { id: 'p', type: 'candidate-pair', currentRoundTripTime: 0.0123 },
  ].map((record) => [record.id, record]),
);

const show = (direction: 'inbound' | 'outbound') =>
  Object.fromEntries(readFigures(REPORT, direction).flatMap(({ figures }) => figures.map(({ label, value }) => [label, value])));

test('the figures come from the records that belong to the picture, and a missing one is a dash', () => {
  // Two rows are labelled SSRC and the later one wins in show: the 7 of the picture gives way to
  // the absent remote record.
  expect(show('outbound')).toMatchObject({
    SSRC: undefined,
    Codec: 'video/VP8',
    'Frame Size': '- x -',
    'Current Round Trip Time': '12.3 ms',
  });
  expect(show('inbound')).toMatchObject({ Codec: undefined, 'QP Sum': undefined, 'Current Round Trip Time': '- ms' });
});
