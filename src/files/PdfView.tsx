/*
 * Shows a PDF by steering a web page that does the drawing, while this side owns the file and the
 * controls. The page is started with the file's size and asks for byte ranges and character maps
 * through messages; hear sorts these, and the answers go back as script calls. The buttons change
 * the wanted page and scale and tell the page to render them. Comparing the wanted page with the
 * last one reported as drawn or broken decides between spinner, failure and plain view.
 */
import { fromUint8Array } from 'js-base64';
import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { QM_GREEN, QM_LIGHT_GREEN, QM_WHITE } from '../core/colors';
import { PDF_MESSAGE } from '../data/files/pdfPage';
import { CommonIcons } from '../icons/common';
import { CrashReporter } from '../platform/crash';
import { isRightToLeft } from '../platform/direction';
import type { FilePieces } from '../platform/files';
import { WebPage, type WebPageHandle } from '../platform/webPage';
import { IconButton } from '../ui/IconButton';
import { Spinner } from '../ui/Spinner';
import { absMiddle, centeredRow, cover, font } from '../ui/styles';
import { PdfFailure } from './PdfFailure';
import { fetchCharacterMaps, pdfCall, pdfDocument } from './pdfDocument';

const SMALLEST = 0.5;
const LARGEST = 1.9;
/**
 * From 1 the scale goes up through 1.1, 1.3, 1.5, 1.7 and 1.9, and down through 0.9, 0.8, 0.7 and
 * 0.6 to 0.5, so both limits are met exactly. Another step or limit needs this checked again.
 */
const STEP = 1.1;

// A step goes to the next tenth, so that both ways meet the same scales.
const larger = (scale: number) => Math.ceil(Number((scale * STEP).toFixed(2)) * 10) / 10;
/**
 * From 1.3 the division gives 1.18, and rounding down to a tenth gives 1.1; larger(1.1) gives 1.21
 * and rounds up to 1.3 again. Cutting to two decimals first keeps floating point noise from
 * pushing a value over to the wrong tenth.
 */
const smaller = (scale: number) => Math.floor(Number((scale / STEP).toFixed(2)) * 10) / 10;

const bytesOf = async (piece: Blob | Uint8Array) => (piece instanceof Uint8Array ? piece : new Uint8Array(await piece.arrayBuffer()));

type Shown = { page: number; scale: number };

/** Shows the pages of a PDF file on this device, one at a time. */
export const PdfView = ({ file, onBroken }: { file: FilePieces; onBroken: () => void }) => {
  const { t } = useTranslation();
  const view = useRef<WebPageHandle>(null);
  // The function itself is passed, so React calls it once. The page keeps the same html through
  // all renders and has no cause to load again.
  const [html] = useState(pdfDocument);
  // Zero means that the count is not known yet. No page is then within range, so mayShow disables
  // every button, those for zooming too.
  const [pageCount, setPageCount] = useState(0);
  const [shown, show] = useState<Shown>({ page: 1, scale: 1 });
  // Pages count from 1, so zero in this state and the next stands for no page.
  const [drawnPage, setDrawnPage] = useState(0);
  const [brokenPage, setBrokenPage] = useState(0);
  const { page, scale } = shown;

  // The bytes travel inside a script, hence as base64 text. The start goes with them to tell which
  // range this is.
  const handOver = async (start: number, end: number) => {
    const piece = await bytesOf(await file.read(start, end));
    view.current?.run(pdfCall('receive', start, fromUint8Array(piece)));
  };
  // The page gets an answer in any case: if the maps cannot be fetched the error is reported, and
  // then, as for an unknown name, an empty text is sent.
  const handOverMap = async (name: string) => {
    const maps = await fetchCharacterMaps().catch(CrashReporter.report);
    view.current?.run(pdfCall('receiveMap', name, maps?.[name] ?? ''));
  };
  // A message is a name followed by values, separated by colons. With '0' and '4096' as values, a
  // request for a piece reads from 0 to 4096. The name of a map is no number, so it is taken from
  // the unconverted text.
  const hear = (text: string) => {
    const [name, ...told] = text.split(':');
    const [first, second] = told.map(Number);
    if (name === PDF_MESSAGE.COUNT) setPageCount(first);
    if (name === PDF_MESSAGE.PIECE) handOver(first, second).catch(onBroken);
    if (name === PDF_MESSAGE.MAP) void handOverMap(told[0]);
    if (name === PDF_MESSAGE.DRAWN) {
      setDrawnPage(first);
      // A page that failed before and has now been drawn must lose its failure notice.
      setBrokenPage(0);
    }
    // With a page number only that page is broken and the others can still be visited; without one
    // the whole file is given up through onBroken.
    if (name === PDF_MESSAGE.BROKEN && first) setBrokenPage(first);
    else if (name === PDF_MESSAGE.BROKEN) onBroken();
  };

  const mayShow = (next: Shown) => next.page >= 1 && next.page <= pageCount && next.scale >= SMALLEST && next.scale <= LARGEST;
  // The target is worked out at render time from what is shown now, so the same value decides
  // whether the button is enabled and what a press does.
  const button = (label: string, icon: string, change: Partial<Shown>, isMirrored = false) => {
    const next = { ...shown, ...change };
    const press = () => {
      // State and web page have to change together: the state moves the label and brings the
      // spinner until the new page is reported as drawn, the call does the drawing. Zooming keeps
      // the page number, so no spinner appears for it.
      show(next);
      view.current?.run(pdfCall('renderPage', next.page, next.scale));
    };
    return (
      <IconButton
        svgFunction={icon}
        disabled={!mayShow(next)}
        onPress={press}
        btnStyle={isMirrored && styles.mirrored}
        accessibilityLabel={t(label)}
      />
    );
  };

  // There is one back arrow and one chevron to the right; the opposite directions are the same
  // icons mirrored. Reading from right to left swaps which of each pair is mirrored.
  const fromRight = isRightToLeft();
  const [arrow, chevron] = [CommonIcons.backArrow(QM_GREEN), CommonIcons.chevronRight(QM_GREEN)];
  return (
    <View style={styles.view}>
      <View style={styles.bar}>
        <View style={styles.group}>
          {button('pdf:action:goToFirstPage', arrow, { page: 1 }, fromRight)}
          {button('common:actions:previous', chevron, { page: page - 1 }, !fromRight)}
          {button('common:actions:next', chevron, { page: page + 1 }, fromRight)}
          {button('pdf:action:goToLastPage', arrow, { page: pageCount }, !fromRight)}
        </View>
        <Text role="status" style={styles.label}>
          {t('pdf:label:pageHeader', { page: pageCount ? page : '-', pageCount: pageCount || '-' })}
        </Text>
        <View style={styles.group}>
          {button('pdf:action:zoomOut', CommonIcons.zoomOut(QM_GREEN), { scale: smaller(scale) })}
          {button('pdf:action:zoomIn', CommonIcons.zoomIn(QM_GREEN), { scale: larger(scale) })}
        </View>
      </View>
      <WebPage
        ref={view}
        title={t('common:labels:pdf')}
        html={html}
        startScript={pdfCall('load', file.size)}
        onMessage={hear}
        background="#000"
      />
      {brokenPage === page && <PdfFailure />}
      {page !== drawnPage && page !== brokenPage && (
        <View style={styles.waiting}>
          <Spinner color={QM_LIGHT_GREEN} />
        </View>
      )}
    </View>
  );
};

const styles = StyleSheet.create({
  view: { flex: 1 },
  bar: { ...centeredRow, justifyContent: 'space-between', minHeight: 48 },
  group: { flexDirection: 'row' },
  label: { flex: 1, color: QM_WHITE, ...font.BOLD, fontSize: 14, textAlign: 'center' },
  waiting: { ...cover, ...absMiddle, pointerEvents: 'none' },
  mirrored: { transform: [{ scaleX: -1 }] },
});
