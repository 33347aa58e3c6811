/*
 * Lists what the server refused, the uploads and the downloads, in this order, as cards in one
 * list. Notifications takes only the ids of the transfers from the store; each ProgressContainer
 * selects its own name, state, reason and progress, so progress reaches a card without passing
 * through the list. HANDLERS settles what can be done with a kind of transfer, while a RefusedCard
 * dispatches thunks for its item.
 */
import { memo } from 'react';
import { useTranslation } from 'react-i18next';
import { FlatList, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { ERROR, QM_ERROR_MSG, QM_GREEN, QM_LIGHT_GREEN, QM_ORANGE, QM_WHITE } from '../core/colors';
import { giveUp, keepInWorkspace, sendAgain } from '../data/refused/actions';
import type { Refused } from '../data/refused/slice';
import { ServiceRegistry } from '../data/services';
import { DownloadState as State } from '../data/transfers/downloadService';
import { confirmFirst } from '../data/view/menu';
import { CommonIcons } from '../icons/common';
import type { IconFactory } from '../icons/svg';
import { CrashReporter } from '../platform/crash';
import { inOneLine } from '../platform/longText';
import { dispatch, type Thunk } from '../store/access';
import { useSelect } from '../store/hooks';
import { Buttons } from '../ui/Buttons';
import { copyToClipboard } from '../ui/copyToClipboard';
import { IconButton } from '../ui/IconButton';
import { Spinner } from '../ui/Spinner';
import { centeredRow, font, textBaseSize } from '../ui/styles';
import { TALK_SIZE, useRoomBelow, useTalkSide } from '../ui/talkButton';
import { useIsAcross } from '../ui/useIsAcross';
import { ROOM_BELOW } from './FloatButton';

type Kind = 'upload' | 'download';
type Act = (id: string) => unknown;
/**
 * A kind without onPause and onResume gets no button for them, see StateControl.
 */
type Handlers = { onCancel: Act; onPause?: Act; onResume?: Act };

/**
 * The methods are read when this module loads, so the services must be registered by then. They
 * are later called as plain functions with an id, so they cannot count on `this`.
 */
const { Upload, Download } = ServiceRegistry;
const HANDLERS: Record<Kind, Handlers> = {
  upload: { onCancel: Upload.cancel, onPause: Upload.pause, onResume: Upload.resume },
  download: { onCancel: Download.terminate },
};

/**
 * A state without an entry here, State.ERROR among them, is told as 'error'.
 */
const STATUSES: Record<number, string> = {
  [State.IN_PROGRESS]: 'inProgress',
  [State.PAUSED]: 'paused',
  [State.COMPLETED]: 'completed',
  [State.PROCESSING]: 'processing',
};
/**
 * A state without an entry here is drawn in orange.
 */
const COLOURS: Record<number, string> = { [State.ERROR]: ERROR, [State.COMPLETED]: QM_GREEN };

type ButtonProps = { id: string; icon: IconFactory; iconSize: number; label: string; onPress: Act };

const ControlButton = ({ id, icon, iconSize, label, onPress }: ButtonProps) => (
  <IconButton
    svgFunction={icon(QM_LIGHT_GREEN)}
    svgWidth={iconSize}
    svgHeight={iconSize}
    onPress={() => onPress(id)}
    accessibilityLabel={label}
  />
);

type StateProps = { id: string; state?: number } & Pick<Handlers, 'onPause' | 'onResume'>;

/**
 * Picks the one control beside the progress bar. A paused upload gets the play button with
 * onResume, a running one the pause button with onPause. A download has neither handler, so it
 * shows a spinner while processing and otherwise nothing.
 */
const StateControl = ({ id, state, onPause, onResume }: StateProps) => {
  const { t } = useTranslation();
  if (state === State.PROCESSING) return <Spinner color={QM_LIGHT_GREEN} />;
  // A failed transfer counts as halted, so resuming is also the way to try it again.
  const isHalted = state === State.PAUSED || state === State.ERROR;
  const act = isHalted ? onResume : onPause;
  if (!act) return null;
  const look = isHalted
    ? { icon: CommonIcons.playIcon, label: t('common:actions:resume') }
    : { icon: CommonIcons.pauseIcon, label: t('common:actions:pause') };
  return <ControlButton id={id} iconSize={30} onPress={act} {...look} />;
};

/**
 * The id and type are plain strings, so memo skips this card when the list is drawn again,
 * although the list builds new item objects each time.
 */
const ProgressContainer = memo(({ id, type }: { id: string; type: Kind }) => {
  const { t } = useTranslation();
  // Finds this card's entry, in `uploads` for the type 'upload'. An id may be without details,
  // hence the optional reads below.
  const entry = (from: { uploads: Entries; downloads: Entries }) => from[`${type}s`].details[id];
  // Each field is selected by itself: a plain value that stays equal gives no reason to draw the
  // card again, whatever else changes in the entry.
  const name = useSelect((all) => entry(all)?.name);
  const state = useSelect((all) => entry(all)?.state);
  const reason = useSelect((all) => entry(all)?.reason);
  // Whole steps, so that the card is not drawn at every report.
  const progress = useSelect((all) => Math.floor(entry(all)?.progress ?? 0));
  // Cancelling is wrapped below, so it is kept apart; what remains goes to StateControl as it is,
  // and is empty for a download.
  const { onCancel, ...handlers } = HANDLERS[type];

  // What has not come to its end yet may be the only copy of a photo.
  const isOnlyCopy = type === 'upload' && state !== State.COMPLETED;
  // Giving up an unfinished upload is confirmed first; a download, or an upload that has
  // completed, is cancelled at once.
  const cancel = (one: string) =>
    isOnlyCopy ? confirmFirst(t('groupManager:deleteObj', { object: name }), () => onCancel(one)) : onCancel(one);
  // State.PAUSED gives the key 'notification:statuses:paused'; a state the table does not know
  // ends in 'error'.
  const status = t(`notification:statuses:${STATUSES[state ?? 0] ?? 'error'}`);
  return (
    <View style={styles.card}>
      <View style={styles.header}>
        <Text style={styles.title}>{t('notification:stateTitle', { type: t(`notification:types:${type}`), state: status })}</Text>
        {(type === 'upload' || state !== State.PROCESSING) && (
          <ControlButton id={id} icon={CommonIcons.cancelIcon} iconSize={15} label={t('common:actions:cancel')} onPress={cancel} />
        )}
      </View>
      <View style={styles.body}>
        <View style={styles.file}>
          <Text numberOfLines={1} ellipsizeMode="middle" style={styles.name}>
            {name && inOneLine(name)}
          </Text>
          <View style={styles.track} accessible role="progressbar" aria-valuenow={progress} aria-label={name}>
            <View style={[styles.fill, { width: `${progress}%`, backgroundColor: COLOURS[state ?? 0] ?? QM_ORANGE }]} />
          </View>
          {reason && <Text style={styles.reason}>{reason}</Text>}
        </View>
        <StateControl id={id} state={state} {...handlers} />
      </View>
    </View>
  );
});
// memo wraps an arrow function without a name, so the developer tools need this one.
ProgressContainer.displayName = 'ProgressContainer';

/**
 * A refused file is titled as an upload, in the same words as the transfer cards.
 */
const KINDS: Record<Refused['kind'], string> = {
  file: 'notification:types:upload',
  report: 'common:nouns:sitrep',
  message: 'notification:types:message',
};

/** Nothing that was written is lost because the server did not take it, even where its place is gone. */
const RefusedCard = ({ refused }: { refused: Refused }) => {
  const { t } = useTranslation();
  const { kind, text, reason, to, canKeep } = refused;
  // Turns an action into a press handler. The thunk is made and dispatched only at the press, and
  // as nobody waits for its promise, a failure goes to the crash reporter instead of being left
  // unhandled.
  const run = (work: (refused: Refused) => Thunk<Promise<void>>) => () => void dispatch(work(refused)).catch(CrashReporter.report);
  // The question before removal names a message by its kind; a file or a report is named by its
  // text.
  const subject = kind === 'message' ? t(KINDS.message) : text;
  const copy = () => void copyToClipboard(text).catch(CrashReporter.report);
  return (
    <View style={styles.card}>
      <View style={[styles.header, styles.wraps]}>
        <Text style={styles.title}>{t('notification:stateTitle', { type: t(KINDS[kind]), state: t('notification:statuses:error') })}</Text>
        {to && (
          <Text numberOfLines={1} style={[styles.reason, styles.to]}>
            {t('common:labels:toName', { name: to })}
          </Text>
        )}
      </View>
      <View style={styles.refused}>
        <Text numberOfLines={4} style={styles.name}>
          {text}
        </Text>
        {reason && <Text style={styles.reason}>{reason}</Text>}
      </View>
      <View style={styles.actions}>
        <Buttons.Text
          title={t('common:actions:remove')}
          color={QM_ERROR_MSG}
          onPress={() => confirmFirst(t('groupManager:deleteObj', { object: subject }), run(giveUp))}
        />
        {kind === 'message' && <Buttons.Text title={t('common:actions:copyToClipboard')} onPress={copy} />}
        {canKeep && <Buttons.Text title={t('common:actions:keepInWorkspace')} onPress={run(keepInWorkspace)} />}
        <Buttons.Text title={t('common:actions:retry')} onPress={run(sendAgain)} />
      </View>
    </View>
  );
};

/**
 * The `undefined` in the record makes the compiler insist that a missing entry is dealt with.
 */
type Entries = { details: Record<string, { name?: string; state?: number; progress?: number; reason?: string } | undefined> };

/** The running transfers, those that have just ended, and what the server did not take. */
export const Notifications = () => {
  const { t } = useTranslation();
  const { height } = useWindowDimensions();
  // Given to the scrolled content, not to the frame, so cards pass through this space and only the
  // last one ends above it.
  const paddingBottom = useRoomBelow();
  // Across, the talk button stands in the corner, and what is said here beside it.
  const isAcross = useIsAcross();
  const side = useTalkSide();
  // A side of 120 gives a padding of 70, while a side of 0 stays 0 instead of becoming -50. GRIP
  // is declared further down, which works because it is read only when the component renders.
  const beside = isAcross && [styles.across, { paddingEnd: side && side - GRIP }];
  // Only the empty text uses this: in a low window that is not across it moves to the lower end of
  // the frame.
  const isLow = !isAcross && height < ROOM_BELOW;
  const uploads = useSelect((state) => state.uploads.tasks);
  const downloads = useSelect((state) => state.downloads.tasks);
  const refused = useSelect((state) => state.refused);
  // The order here is the order on the screen. The prefix makes a refused item with id 7 the key
  // 'refused 7', apart from a transfer whose id is '7'. The field `refused` is also what
  // renderItem goes by to choose the card.
  const items = [
    ...refused.map((one) => ({ id: `refused ${one.id}`, refused: one })),
    ...uploads.map((id) => ({ id, type: 'upload' as const })),
    ...downloads.map((id) => ({ id, type: 'download' as const })),
  ];
  // Without items there is no list at all, only the text in the same frame.
  if (!items.length)
    return (
      <View style={[styles.frame, beside, isLow && styles.below]}>
        <Text style={styles.nothing}>{t('controlCenter:message:noNotifications')}</Text>
      </View>
    );
  // Across, `beside` lifts the minimum height and leaves room at the side; otherwise `cards`
  // raises the minimum so that a whole card fits.
  return (
    <FlatList
      data={items}
      keyExtractor={({ id }) => id}
      renderItem={({ item }) => ('refused' in item ? <RefusedCard refused={item.refused} /> : <ProgressContainer {...item} />)}
      style={[styles.frame, isAcross ? beside : styles.cards]}
      contentContainerStyle={{ paddingBottom }}
    />
  );
};

/** Here the talk button cannot be moved, and has no grip. */
const GRIP = 50;
/** Room for a line of text. */
const LINE = 32;
/** Room for a card. */
const CARD = 170;

/**
 * The cards, across and below styles are placed after frame in the arrays, so their values replace
 * those of frame. The minimum heights keep the frame from shrinking below the talk button and what
 * has to be read with it.
 */
const styles = StyleSheet.create({
  // The talk button stands here, and leaves the call for help free.
  frame: { flexGrow: 1, flexShrink: 1, flexBasis: TALK_SIZE + LINE, minHeight: TALK_SIZE + LINE },
  // And the first card, too.
  cards: { minHeight: TALK_SIZE + CARD },
  across: { minHeight: 0 },
  below: { justifyContent: 'flex-end' },
  nothing: { marginVertical: 5, color: QM_WHITE, ...font.REGULAR, fontSize: 16, textAlign: 'center' },
  card: { minHeight: 95, margin: 10, borderRadius: 4, backgroundColor: 'hsla(250, 12%, 50%, 0.5)', overflow: 'hidden' },
  header: { ...centeredRow, justifyContent: 'space-between', minHeight: 36, paddingStart: 10, backgroundColor: 'hsl(250, 12%, 15%)' },
  wraps: { flexWrap: 'wrap', alignContent: 'center', columnGap: 10, paddingEnd: 10 },
  title: { flexShrink: 1, color: QM_LIGHT_GREEN, ...font.BOLD, fontSize: 17 },
  body: { ...centeredRow, flexGrow: 1, gap: 12, paddingHorizontal: 10, paddingVertical: 8 },
  file: { flex: 1, gap: 7 },
  refused: { gap: 7, paddingHorizontal: 10, paddingTop: 8 },
  actions: { ...centeredRow, flexWrap: 'wrap', justifyContent: 'flex-end' },
  name: { color: '#fff', ...font.REGULAR, fontSize: textBaseSize },
  reason: { color: '#fff', ...font.REGULAR, fontSize: 14 },
  to: { flexShrink: 1 },
  track: { height: 6, borderRadius: 3, backgroundColor: '#fff', overflow: 'hidden' },
  fill: { height: 6 },
});
