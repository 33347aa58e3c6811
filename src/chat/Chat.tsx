import { useCallback, useEffect, useEffectEvent, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Keyboard, StyleSheet, View } from 'react-native';
import { isIncidentJid, isUserJid } from '../core/jid';
import { fetchOlderMessages } from '../data/chat/history';
import { clearChatMessages, clearNewMessages, setMessageDraft } from '../data/chat/slices';
import { setByJid } from '../data/sets/selectors';
import { updateGroupFilters } from '../data/sets/actions';
import { activeGroupFilters, activeWorkspace } from '../data/sets/workspaceSelectors';
import type { ModalOption } from '../data/view/modalMetadata';
import { setScrollY, showModal } from '../data/view/slices';
import { CrashReporter } from '../platform/crash';
import { dispatch, state, type State } from '../store/access';
import { createSelector } from '../store/createSelector';
import { useSelect } from '../store/hooks';
import { ModalWindow } from '../ui/ModalWindow';
import { TAB_BAR_HEIGHT } from '../ui/styles';
import { TALK_SIDE, TALK_TOP, useTalkAtEnd, useTalkButton } from '../ui/talkButton';
import { AnimatedBanner, type BannerHandle } from './AnimatedBanner';
import { ChatComposer, type ComposerHandle } from './ChatComposer';
import { FilterList } from './FilterList';
import { showMessageActions } from './messageActions';
import { MessageList, type MessageListHandle } from './MessageList';
import { QuickTextPicker, type QuickTextAction } from './QuickTextPicker';
import { RecipientHeader } from './RecipientHeader';
import { hasRecipients, initialRecipient, isShown, recipientName, recipientOptions, routeRecipient, type Recipient } from './recipients';
import { sendMessage } from './sending';
import type { RowHost } from './TextMessage';

/** The talk button reaches this far above the composer. */
const TALK_ROOM = TALK_TOP.window - 100;

/** Marks of unread messages stay for a moment, so that one sees what was new. */
const UNREAD_MS = 1000;

/** The conversations shown here in which something is unread. */
const newMessageGroups = createSelector(
  [(current: State) => current.newMessages, activeGroupFilters, activeWorkspace, (current) => current.defaultDept],
  (news, filter, workspace, dept) => [...new Set([dept, ...filter, workspace?.incident ?? ''])].filter((jid) => jid in news),
);

/** Reads them away, but not in the first second. */
const useUnread = (isRead: () => boolean, onNews: () => void) => {
  const news = useSelect(newMessageGroups);
  const mounted = useRef(false);
  const clear = () => {
    const jids = newMessageGroups(state());
    if (mounted.current && jids.length > 0) dispatch(clearNewMessages(jids));
  };
  const changed = useEffectEvent(() => {
    clear();
    if (!isRead()) onNews();
  });
  useEffect(() => {
    if (news.length > 0) changed();
  }, [news]);
  const settle = useEffectEvent(() => {
    mounted.current = true;
    if (isRead()) clear();
  });
  useEffect(() => {
    const timer = setTimeout(() => settle(), UNREAD_MS);
    return () => clearTimeout(timer);
  }, []);
  return clear;
};

/** To whom one writes; somebody else when the workspace does not speak to them any more. */
const useRecipient = () => {
  const [recipient, setRecipient] = useState(() => routeRecipient(state()) ?? initialRecipient(state()));
  const filter = useSelect(activeGroupFilters);
  const isValid = useSelect((current) => isShown(current, recipient.jid));
  useEffect(() => {
    if (isValid) return;
    const first = recipientOptions(state()).find((option) => option.recipient)?.recipient;
    // eslint-disable-next-line react-hooks/set-state-in-effect
    if (first) setRecipient(first);
  }, [isValid, filter]);
  return [recipient, setRecipient] as const;
};

const Conversation = ({ workspace }: { workspace: string }) => {
  const { t } = useTranslation();
  const theme = useSelect((current) => current.theme);
  const filter = useSelect(activeGroupFilters);
  const canWrite = useSelect(hasRecipients);
  const [recipient, setRecipient] = useRecipient();
  const record = useSelect((current) => setByJid(current, recipient.jid));
  const name = useSelect((current) => recipientName(current, recipient));
  const quickTexts = useSelect(({ depts, defaultDept }) => depts[defaultDept]?.quicktext);
  const [refreshing, setRefreshing] = useState(false);
  const [overlay, setOverlay] = useState<'filter' | 'quickText'>();
  const [start] = useState(() => state().scrollY[workspace] ?? undefined);
  const talks = useTalkButton();
  const talkAtEnd = useTalkAtEnd();
  const list = useRef<MessageListHandle>(null);
  const composer = useRef<ComposerHandle>(null);
  const banner = useRef<BannerHandle>(null);

  const isRead = useCallback(() => list.current?.isAtEnd() ?? true, []);
  const clearUnread = useUnread(isRead, () => banner.current?.toggleBanner());
  const scrollToEnd = useCallback(() => list.current?.scrollToEnd(), []);

  useLayoutEffect(() => {
    const current = list.current;
    return () => void dispatch(setScrollY({ group: workspace, scrollY: current?.place() ?? null }));
  }, [workspace]);
  useEffect(() => {
    if (routeRecipient(state())) composer.current?.focus();
  }, []);

  const choose = useCallback(
    (next: Recipient) => {
      if (!isIncidentJid(next.jid) || next.broadcast) setRecipient(next);
      return true;
    },
    [setRecipient],
  );
  const selectRecipient = useCallback(() => {
    Keyboard.dismiss();
    const options = recipientOptions(state()).flatMap(({ text, icon, recipient: next }): ModalOption[] =>
      next ? [{ text, icon, noIcon: true, onSelect: () => choose(next) }] : [],
    );
    dispatch(showModal({ type: 'select', label: t('chat:selectRecipient'), options }));
  }, [choose, t]);
  const openTextOptionsMenu = useCallback(() => {
    const option = (text: string, work: () => unknown): ModalOption => ({ text, noIcon: true, onSelect: () => (work(), true) });
    const openFilter = () => {
      Keyboard.dismiss();
      setOverlay('filter');
    };
    const options = [
      option(t('chat:clearHistory'), () => dispatch(clearChatMessages(workspace))),
      option(t('wb:filterGroupLayers'), openFilter),
    ];
    dispatch(showModal({ type: 'select', label: t('mobile:textMessageOpts'), options }));
  }, [t, workspace]);

  const put = useCallback((text: string) => {
    if (!composer.current) return;
    composer.current.value = text;
    composer.current.focus();
  }, []);
  const handleQuickTextAction: QuickTextAction = (text, mode) => {
    setOverlay(undefined);
    if (mode === 'replace') return put(text);
    scrollToEnd();
    sendMessage(recipient, text);
  };
  const handleSubmit = (text: string) => {
    Keyboard.dismiss();
    scrollToEnd();
    sendMessage(recipient, text);
    composer.current?.clear();
  };
  const onRefresh = async () => {
    setRefreshing(true);
    await dispatch(fetchOlderMessages()).catch(CrashReporter.report);
    setRefreshing(false);
  };

  const host = useMemo(
    (): RowHost => ({
      onUsernamePress: (jid, username) => {
        const { me } = state();
        const shown = activeGroupFilters(state());
        if (isUserJid(jid) && !shown.includes(me)) dispatch(updateGroupFilters(workspace, [me, ...shown])).catch(CrashReporter.report);
        choose({ jid, name: username, broadcast: false });
      },
      onLongPress: (pressed) => list.current?.whenStill(() => showMessageActions(pressed, put)),
      renderAttachment: () => null,
      renderState: () => null,
    }),
    [choose, put, workspace],
  );

  return (
    <View style={[styles.screen, { backgroundColor: theme.bg_color }]}>
      {canWrite && (
        <RecipientHeader
          recipient={record}
          recipientName={name}
          broadcast={recipient.broadcast}
          setRecipient={selectRecipient}
          openTextOptionsMenu={openTextOptionsMenu}
        />
      )}
      <View style={[styles.list, talks && talkAtEnd && styles.besideTalk]}>
        <AnimatedBanner ref={banner} onPress={scrollToEnd} />
        <MessageList
          ref={list}
          filter={filter}
          host={host}
          t={t}
          start={start}
          refreshing={refreshing}
          onRefresh={onRefresh}
          onMove={(isAtEnd) => {
            if (!isAtEnd) return;
            clearUnread();
            banner.current?.handleEndReached();
          }}
          room={talks && !talkAtEnd ? TALK_ROOM : 0}
        />
      </View>
      {canWrite && (
        <ChatComposer
          ref={composer}
          key={recipient.jid}
          style={talks && talkAtEnd && styles.besideTalk}
          recipient={name}
          draft={state().messageDrafts[recipient.jid] ?? ''}
          hasAttachment={false}
          isSending={false}
          onSubmit={handleSubmit}
          onLeave={(text) => dispatch(setMessageDraft(recipient.jid, text))}
          onQuickText={() => {
            Keyboard.dismiss();
            setOverlay('quickText');
          }}
        />
      )}
      <QuickTextPicker
        visible={overlay === 'quickText'}
        items={quickTexts}
        onAction={handleQuickTextAction}
        onRequestClose={() => setOverlay(undefined)}
      />
      <ModalWindow
        visible={overlay === 'filter'}
        onRequestClose={() => setOverlay(undefined)}
        accessibilityLabel={t('wb:filterGroupLayers')}
      >
        <FilterList groupJid={workspace} closeFilterOptions={() => setOverlay(undefined)} />
      </ModalWindow>
    </View>
  );
};

/** The talk of the active workspace, with the sets that it shows together. */
export const Chat = () => {
  const workspace = useSelect((current) => current.activeGroups[0] ?? current.me);
  return <Conversation key={workspace} workspace={workspace} />;
};

const styles = StyleSheet.create({
  screen: { flex: 1, marginTop: TAB_BAR_HEIGHT },
  list: { flex: 1, overflow: 'hidden' },
  besideTalk: { paddingEnd: TALK_SIDE },
});
