/*
 * Splits the membership of a call into those in it and those in the lobby, and draws both as
 * lists. The state is passed down from `Members`, while each row looks up name, affiliation and
 * type of the set in the store by itself. Removing is open to the call list alone, which hands
 * `call.kick` down to its rows. `Broadcaster` stands apart and names the one who sends.
 */
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { FlatList, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { QM_ORANGE } from '../core/colors';
import { bareJid } from '../core/jid';
import { setByJid } from '../data/sets/selectors';
import type { StreamMember } from '../data/video/types';
import { Broadcaster as BroadcasterIcon, CallEnd } from '../icons/calls';
import { objectIcon } from '../icons/choice';
import { MiddleText } from '../platform/middleText';
import { useSelect } from '../store/hooks';
import { IconButton } from '../ui/IconButton';
import { centeredRow, font, fontColor, textBaseSize } from '../ui/styles';
import { SvgUri } from '../ui/SvgUri';
import { useIsAcross } from '../ui/useIsAcross';
import { AffiliationHierarchy, affiliationIn } from './affiliations';
import type { Call, CallState } from './call';

export interface CallView {
  setId: string;
  call: Call;
  state: CallState;
}

/** In the order in which they came. */
export const splitMembers = ({ membership }: CallState) => {
  // `Object.values` follows insertion for ordinary string keys, but whole numbers come first in
  // rising order: keys '7', 'x', '3' would give '3', '7', 'x'. Whoever has another role than
  // 'lobby' counts as in the call, the broadcaster too.
  const members = Object.values(membership);
  return {
    callMembers: members.filter(({ role }) => role !== 'lobby'),
    lobbyMembers: members.filter(({ role }) => role === 'lobby'),
  };
};

/**
 * `sid` is the id of one's own membership, null while there is none. Without `onRemove` a row has
 * no button.
 */
type RowProperties = { member: StreamMember; setId: string; sid: string | null; onRemove?: (sid: string) => void };

const Member = ({ member: { id, userId, role }, setId, sid, onRemove }: RowProperties) => {
  const { t } = useTranslation();
  const user = bareJid(userId);
  // An empty alias falls back to the bare jid as a missing one does, so a row is not left without
  // a name.
  const name = useSelect(({ users }) => users[user]?.alias || user);
  const type = useSelect((state) => setByJid(state, setId)?.type);
  const affiliation = useSelect((state) => affiliationIn(state, setId, user));
  // Weighed against the affiliation of the member: a result of zero is enough for the button, so
  // equals can remove each other.
  const mine = useSelect((state) => setByJid(state, setId)?.myAffiliation);
  // Compares memberships, not users. The same user on a second device has another id, and so is
  // not marked as oneself there and can be removed.
  const isMe = id === sid;
  return (
    <View role="listitem" style={styles.row}>
      <SvgUri width={20} height={20} svgXmlData={objectIcon({ type, myAffiliation: affiliation })} />
      <View style={styles.name}>
        <MiddleText style={styles.text}>{isMe ? t('stream:member:you', { name }) : name}</MiddleText>
      </View>
      {role === 'broadcaster' && (
        <View role="img" aria-label={t('stream:broadcast')}>
          <SvgUri width={20} height={20} svgXmlData={BroadcasterIcon()} />
        </View>
      )}
      {onRemove && !isMe && AffiliationHierarchy.compare(mine, affiliation) >= 0 && (
        <IconButton
          svgFunction={CallEnd()}
          svgWidth={24}
          svgHeight={24}
          btnStyle={styles.remove}
          accessibilityLabel={`${t('stream:disconnect')}: ${name}`}
          onPress={() => onRemove(id)}
        />
      )}
    </View>
  );
};

type ListProperties = Omit<RowProperties, 'member'> & { members: StreamMember[]; emptyTitle: string; style: ViewStyle };

/**
 * What is not named here, `setId`, `sid` and `onRemove`, goes on to each row unchanged.
 */
const MemberList = ({ members, emptyTitle, style, ...row }: ListProperties) =>
  members.length > 0 ? (
    <FlatList
      role="list"
      data={members}
      keyExtractor={({ id }) => id}
      renderItem={({ item }) => <Member member={item} {...row} />}
      style={style}
    />
  ) : (
    <Text style={styles.empty}>{emptyTitle}</Text>
  );

/**
 * An unknown limit is written as a dash, so three members give (3/-), while a limit of 0 is still
 * shown as 0.
 */
const CallMembers = ({ setId, call, state }: CallView) => {
  const { t } = useTranslation();
  const { callMembers } = splitMembers(state);
  return (
    <>
      <Text role="heading" style={styles.heading}>
        {t('stream:inCall')} <Text style={styles.count}>{`(${callMembers.length}/${state.limit ?? '-'})`}</Text>
      </Text>
      <MemberList
        members={callMembers}
        setId={setId}
        sid={state.sid}
        onRemove={call.kick}
        emptyTitle={t('stream:inCallNoUsers')}
        style={styles.callList}
      />
    </>
  );
};

/**
 * Takes no `call` and passes no `onRemove`, so nobody can be removed from the lobby.
 */
const LobbyMembers = ({ setId, state }: Omit<CallView, 'call'>) => {
  const { t } = useTranslation();
  const { lobbyMembers } = splitMembers(state);
  return (
    <>
      <Text role="heading" style={styles.heading}>
        {t('stream:lobby')}
      </Text>
      <MemberList members={lobbyMembers} setId={setId} sid={state.sid} emptyTitle={t('stream:lobbyNoUsers')} style={styles.lobbyList} />
    </>
  );
};

/** The call above the lobby, or beside it where there is the width for it. The children belong to the call. */
export const Members = ({ children, ...view }: CallView & { children?: ReactNode }) => {
  // Put together once and placed in either layout below, so both show the same.
  const call = (
    <>
      <CallMembers {...view} />
      {children}
    </>
  );
  const lobby = <LobbyMembers {...view} />;
  // The hook runs on each render, as no return comes before it. The two layouts nest their content
  // differently, so a change between them mounts the lists and the children anew, and state inside
  // them is lost.
  if (useIsAcross())
    return (
      <View style={styles.wide}>
        <View style={styles.call}>{call}</View>
        <View style={styles.lobby}>{lobby}</View>
      </View>
    );
  return (
    <View style={styles.members}>
      {call}
      {lobby}
    </View>
  );
};

/** Names who broadcasts. */
export const Broadcaster = ({ broadcaster }: Pick<CallState, 'broadcaster'>) => {
  const { t } = useTranslation();
  // 'ann@host/phone' gives 'ann@host' and 'phone'. Without a broadcaster both are undefined.
  const [user, resource] = broadcaster?.userId.split('/') ?? [];
  const alias = useSelect(({ users }) => users[user]?.alias);
  // The resource has to match as well: one's own user sending from another device is shown by
  // alias, not as oneself.
  const isMe = useSelect(({ me, myResource }) => me === user && myResource === resource);
  const name = isMe ? t('stream:broadcaster:you') : alias || t('stream:broadcaster:unknown');
  // Without a broadcaster the text is empty, and does not speak of an unknown one.
  return <MiddleText style={styles.broadcaster}>{user ? name : ''}</MiddleText>;
};

const ROW = 50;

/**
 * In the narrow layout both lists share one column. If each wants 300 and 100 are missing, the
 * lobby list gives up 1000/1001 of that, nearly all, until it is down to 50.
 */
const styles = StyleSheet.create({
  members: { flexShrink: 1, overflow: 'hidden' },
  wide: { flexShrink: 1, flexDirection: 'row', gap: 20 },
  // Its buttons need more room than names do.
  call: { flex: 3 },
  lobby: { flex: 2 },
  heading: {
    paddingVertical: 8,
    color: fontColor.PRIMARY,
    ...font.BOLD,
    fontSize: 18,
    textDecorationLine: 'underline',
  },
  count: { color: fontColor.SECONDARY, ...font.REGULAR },
  // As high as their rows. Where there is no room for both, the lobby gives way first; one row is always seen.
  callList: { flexGrow: 0, flexShrink: 1, minHeight: ROW },
  lobbyList: { flexGrow: 0, flexShrink: 1000, minHeight: ROW },
  row: { ...centeredRow, gap: 10, minHeight: ROW },
  name: { flex: 1 },
  text: { color: fontColor.PRIMARY, ...font.REGULAR, fontSize: textBaseSize },
  remove: { borderRadius: 22, backgroundColor: '#f44e51' },
  empty: { paddingVertical: 8, color: fontColor.SECONDARY, ...font.ITALIC, fontSize: textBaseSize },
  broadcaster: { color: QM_ORANGE, ...font.BOLD, fontSize: 20 },
});
