/*
 * Joins the message list, the composer, the recipient header and the overlays of one workspace
 * into a screen. Text goes from the composer through handleSubmit to sendMessage, or to the
 * attachment hook when a file is waiting. Movements of the list come back through onMove, which
 * updates the unread tracking, the media preview and the banner. On leaving, the reading place
 * goes to the store, and the next opening starts from it unless there is news.
 */
import { useCallback, useEffect, useEffectEvent, useLayoutEffect, useMemo, useRef, useState, type RefObject } from 'react';
import { useTranslation } from 'react-i18next';
import { Keyboard, StyleSheet, View } from 'react-native';
import { isUserJid } from '../core/jid';
import { fetchOlderMessages } from '../data/chat/history';
import { clearChatMessages, setMessageDraft } from '../data/chat/slices';
import { unreadHere } from '../data/news/conversations';
import { readingOf } from '../data/news/messages';
import { updateGroupFilters } from '../data/sets/workspace';
import { setByJid } from '../data/sets/selectors';
import { activeGroupFilters } from '../data/sets/workspaceSelectors';
import { action, andClose } from '../data/view/menu';
import { setScrollY, showModal } from '../data/view/slices';
import { reportFault } from '../net/request';
import { dispatch, state } from '../store/access';
import { useSelect } from '../store/hooks';
import { hasModal } from '../ui/modalRegistry';
import { Modals } from '../ui/modals';
import { ModalWindow } from '../ui/ModalWindow';
import { TAB_BAR_HEIGHT } from '../ui/styles';
import { TALK_TOP, useRoomBelow, useTalkButton, useTalkSide } from '../ui/talkButton';
import { AnimatedBanner, type BannerHandle } from './AnimatedBanner';
import { AttachMenu } from './attachments/AttachMenu';
import { MediaContext } from './attachments/media';
import { useAttachment } from './attachments/useAttachment';
import { useMedia } from './attachments/useMedia';
import { ChatComposer, type ComposerHandle } from './ChatComposer';
import { FilterList } from './FilterList';
import { showMessageActions } from './messageActions';
import { MessageList, type MessageListHandle } from './MessageList';
import { QuickTextPicker, type QuickTextAction } from './QuickTextPicker';
import { RecipientHeader } from './RecipientHeader';
import { PendingAttachment } from './PendingAttachment';
import { hasRecipients, recipientName, recipientOptions, routeRecipient } from './recipients';
import { sendMessage } from './sending';
import type { RowHost } from './TextMessage';
import { useRecipient } from './useRecipient';
import { useUnread } from './useUnread';

/** Of the chat that is open now: what was sent from a former one clears the text that has come back with this one. */
const composer: RefObject<ComposerHandle | null> = { current: null };

/**
 * One value instead of a flag for each, so that no two of these can be open at once.
 */
type Overlay = 'filter' | 'quickText' | 'user' | 'attach';

const Conversation = ({ workspace }: { workspace: string }) => {
  const { t } = useTranslation();
  const theme = useSelect((current) => current.theme);
  const filter = useSelect(activeGroupFilters);
  const canWrite = useSelect(hasRecipients);
  const [recipient, choose] = useRecipient();
  const record = useSelect((current) => setByJid(current, recipient.jid));
  const name = useSelect((current) => recipientName(current, recipient));
  const set = useSelect((current) => setByJid(current, workspace));
  const quickTexts = useSelect(({ depts, defaultDept }) => depts[defaultDept]?.quicktext);
  const talks = useTalkButton();
  const roomBelow = useRoomBelow(TALK_TOP[canWrite ? 'bar' : 'window']);
  const paddingEnd = useTalkSide();
  // The jid of the file in the viewer; while it is undefined no viewer is mounted.
  const [openFile, setOpenFile] = useState<string>();
  const media = useMedia(openFile);
  const [refreshing, setRefreshing] = useState(false);
  const [overlay, setOverlay] = useState<Overlay>();
  // The text as it stood when the attach menu was opened. What is being typed lives in the
  // composer itself.
  const [message, setMessage] = useState('');
  // Whoever has news begins with them.
  const [start] = useState(() => (unreadHere(state()).length > 0 ? undefined : (state().scrollY[workspace] ?? undefined)));
  const list = useRef<MessageListHandle>(null);
  const banner = useRef<BannerHandle>(null);
  const attached = useAttachment(recipient, composer);

  const closeOverlay = () => setOverlay(undefined);
  // Puts the keyboard away first, so that it does not stay in front of the overlay. It keeps its
  // identity because openTextOptionsMenu depends on it.
  const cover = useCallback((next: Overlay) => {
    Keyboard.dismiss();
    setOverlay(next);
  }, []);
  const scrollToEnd = useCallback(() => list.current?.scrollToEnd(), []);
  // Taken once as the chat opens and given to both the unread tracking and the list, so that the
  // two go by the same snapshot.
  const [reading] = useState(() => readingOf(state()));
  // While late names a message, a tap on the banner leads to that message instead of the end. The
  // look function is called from onMove, as scrolling changes what is in view.
  const { late, look } = useUnread(list, reading, () => banner.current?.toggleBanner());

  // An effect event, so the cleanup below can run only once and still read current values. At the
  // end of the list place() gives nothing and null is stored; the next opening turns null into
  // undefined, with which the list opens at its end.
  const keepPlace = useEffectEvent(() => void dispatch(setScrollY({ group: workspace, scrollY: list.current?.place() ?? null })));
  // This has to be a layout effect: its cleanup still finds the list's ref filled. The cleanup of
  // a plain effect runs after React has emptied the ref, and the place would be lost.
  useLayoutEffect(() => () => keepPlace(), []);
  useEffect(() => {
    // Only a route that gives a recipient puts the cursor in the box. Otherwise the keyboard would
    // cover the messages on opening.
    if (routeRecipient(state())) composer.current?.focus();
  }, []);

  const selectRecipient = useCallback(() => {
    Keyboard.dismiss();
    // The options are read from the store at the moment of the press, so the callback needs no
    // subscription to them.
    const options = recipientOptions(state()).flatMap(({ text, icon, recipient: next }) => {
      const press = () => (next ? choose(next) : setOverlay('user'));
      // An option without a recipient opens the user picker. If that modal is not registered, the
      // empty array makes flatMap drop the option, so none is shown that leads nowhere.
      return next || hasModal('UserPickerModal') ? action(text, icon, andClose(press)) : [];
    });
    dispatch(showModal({ type: 'select', label: t('chat:selectRecipient'), options }));
  }, [choose, t]);
  // Both options act on the workspace as a whole, whoever is chosen as recipient.
  const openTextOptionsMenu = useCallback(() => {
    const options = [
      action(
        t('chat:clearHistory'),
        '',
        andClose(() => dispatch(clearChatMessages(workspace))),
      ),
      action(
        t('wb:filterGroupLayers'),
        '',
        andClose(() => cover('filter')),
      ),
    ];
    dispatch(showModal({ type: 'select', label: t('mobile:textMessageOpts'), options }));
  }, [cover, t, workspace]);

  const write = useCallback((text: string) => {
    // The composer is mounted only while there is somebody to write to; without it the text is
    // dropped.
    if (!composer.current) return;
    composer.current.value = text;
    composer.current.focus();
  }, []);
  const handleQuickTextAction: QuickTextAction = (text, mode) => {
    closeOverlay();
    // With 'replace' the text takes the place of what is in the composer and waits there to be
    // edited. In the other case it is sent at once, and a half-written message in the composer
    // stays as it is.
    if (mode === 'replace') return write(text);
    scrollToEnd();
    sendMessage(recipient, text);
  };
  const handleSubmit = (text: string) => {
    Keyboard.dismiss();
    scrollToEnd();
    // A waiting file takes the text along. This path returns before clear(), so the box keeps its
    // text here; the attachment hook was given the composer's ref.
    if (attached.attachment) return void attached.send(text);
    sendMessage(recipient, text);
    composer.current?.clear();
  };
  const openAttachMenu = () => {
    const text = composer.current?.value ?? '';
    // The file may bring its sender back to a new composer.
    dispatch(setMessageDraft(recipient.jid, text));
    // The attach menu gets this copy as its message, the same text that was just stored as the
    // draft.
    setMessage(text);
    cover('attach');
  };
  const onRefresh = async () => {
    setRefreshing(true);
    // The failure is caught here, so the line below runs either way and the refresh sign cannot
    // stay on.
    await dispatch(fetchOlderMessages()).catch(reportFault);
    setRefreshing(false);
  };
  const onMove = (isAtEnd: boolean) => {
    const { mediaPreview, onMediaPreview } = media;
    // Ends a preview whose message has been scrolled out of view.
    if (mediaPreview && !list.current?.isInView(mediaPreview)) onMediaPreview(null);
    look();
    // At the end the news is in view and the banner can go. The banner ignores this call while
    // late is set, because such a message may still be unseen further up.
    if (isAtEnd) banner.current?.handleEndReached();
  };

  // Every row gets this object, so it stays the same between renders. Its handlers read the store
  // when they are pressed, which keeps the filters out of the dependencies.
  const host = useMemo(
    (): RowHost => ({
      onUsernamePress: (jid, username) => {
        const { me } = state();
        const shown = activeGroupFilters(state());
        // One's own jid stands for the private messages among the filters, as in FilterList. It is
        // added in front if absent: [a, b] becomes [me, a, b], and a list that has it already is
        // left alone.
        if (isUserJid(jid) && !shown.includes(me)) dispatch(updateGroupFilters(workspace, [me, ...shown]));
        choose({ jid, name: username, broadcast: false });
      },
      onLongPress: (pressed) => list.current?.whenStill(() => showMessageActions(pressed, write)),
      // A press on an attachment whose object is not in the store does nothing.
      onOpenAttachment: (jid) => state().objects.get(jid) && setOpenFile(jid),
    }),
    [choose, workspace, write],
  );

  // The composer's key is the recipient's jid. Choosing somebody else mounts a new composer with
  // that person's draft, while the old one hands its text to onLeave. The draft is read without a
  // subscription because the composer takes it only as its first value.
  return (
    <View style={[styles.screen, { backgroundColor: theme.bg_color }]}>
      <RecipientHeader
        recipient={record}
        recipientName={name}
        broadcast={recipient.broadcast}
        setRecipient={canWrite ? selectRecipient : undefined}
        openTextOptionsMenu={openTextOptionsMenu}
      />
      <View style={[styles.list, { paddingEnd }]}>
        <AnimatedBanner ref={banner} late={late} onPress={() => (late ? list.current?.scrollTo(late) : scrollToEnd())} />
        <MediaContext value={media}>
          <MessageList
            ref={list}
            filter={filter}
            host={host}
            t={t}
            start={start}
            reading={reading}
            refreshing={refreshing}
            onRefresh={onRefresh}
            onMove={onMove}
            room={talks ? roomBelow : 0}
          />
        </MediaContext>
      </View>
      {canWrite && (
        <ChatComposer
          ref={composer}
          key={recipient.jid}
          jid={recipient.jid}
          recipient={name}
          draft={state().messageDrafts[recipient.jid] ?? ''}
          hasAttachment={!!attached.attachment}
          isSending={attached.isSending}
          onSubmit={handleSubmit}
          onLeave={(text) => dispatch(setMessageDraft(recipient.jid, text))}
          onAttach={attached.canPublish ? openAttachMenu : undefined}
          onAudioRecordingComplete={attached.canPublish ? attached.attachRecording : undefined}
          onQuickText={() => cover('quickText')}
          style={{ paddingEnd }}
        >
          <PendingAttachment key={attached.attachment?.attachmentId} attachment={attached.attachment} onCancel={attached.cancel} />
        </ChatComposer>
      )}
      <QuickTextPicker
        visible={overlay === 'quickText'}
        items={quickTexts}
        onAction={handleQuickTextAction}
        onRequestClose={closeOverlay}
      />
      <ModalWindow visible={overlay === 'filter'} onRequestClose={closeOverlay} accessibilityLabel={t('wb:filterGroupLayers')}>
        <FilterList groupJid={workspace} closeFilterOptions={closeOverlay} />
      </ModalWindow>
      {overlay === 'user' && (
        <Modals.UserPickerModal
          visible
          options="users"
          label={t('chat:selectRecipient')}
          multidept
          selected={recipient.jid}
          permissions={{ visibility: true, direct_chat: true }}
          onSelect={(jid: string) => choose({ jid, broadcast: false })}
          onRequestClose={closeOverlay}
        />
      )}
      {overlay === 'attach' && <AttachMenu recipient={recipient} message={message} onClose={closeOverlay} />}
      {openFile && <Modals.FileViewer jid={openFile} set={set} onClose={() => setOpenFile(undefined)} />}
    </View>
  );
};

/** The talk of the active workspace, with the sets that it shows together. */
export const Chat = () => {
  // With no active group, one's own jid serves as the workspace.
  const workspace = useSelect((current) => current.activeGroups[0] ?? current.me);
  // A link or a profile may lead to somebody else while the chat is open.
  const route = useSelect((current) => current.route);
  // A change of either part makes a new key, so React mounts a fresh Conversation: start, reading
  // and overlay are set anew, and the former one stores its place as it goes.
  return <Conversation key={`${workspace} ${route}`} workspace={workspace} />;
};

/**
 * The banner rests one TAB_BAR_HEIGHT above the top of the list. The hidden overflow keeps it out
 * of sight there until it springs down.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, marginTop: TAB_BAR_HEIGHT },
  list: { flex: 1, overflow: 'hidden' },
});
