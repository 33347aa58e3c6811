/*
 * Shows the members of a call and of its lobby, with buttons to watch, to broadcast from the
 * camera or to present the screen. The state of the call comes in from outside, and the buttons
 * only call methods of `call`; what those change shows once new state is passed in. The actions
 * are handed to `Members` as children, so they stand with the call and not with the lobby.
 */
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { TogglePresent } from '../icons/calls';
import { Spinner } from '../ui/Spinner';
import { centeredRow, font, textBaseSize } from '../ui/styles';
import { SvgUri } from '../ui/SvgUri';
import { Touch } from '../ui/Touch';
import { UrgentText } from '../ui/Urgent';
import { Members, splitMembers, type CallView } from './Members';
import { Notification, NOTICE_HEIGHT } from './Notification';
import { OFF, ON } from './OptionsButton';
import { useTalkRoom } from './useTalkRoom';

type ActionProperties = { label: string; colour: string; disabled: boolean; busy?: boolean; onPress: () => void; children?: ReactNode };

/**
 * The label is read out in any case, but is seen only where no children are given. Being busy
 * swaps the content for a spinner and does not by itself disable the button.
 */
const Action = ({ label, colour, disabled, busy = false, onPress, children }: ActionProperties) => (
  <Touch
    aria-label={label}
    aria-busy={busy}
    aria-disabled={disabled}
    disabled={disabled}
    onPress={onPress}
    style={[styles.action, { backgroundColor: colour }, disabled && styles.disabled]}
  >
    {busy ? <Spinner size="small" color="#000" /> : (children ?? <Text style={styles.actionText}>{label}</Text>)}
  </Touch>
);

const Actions = ({ call, state }: CallView) => {
  const { t } = useTranslation();
  const { limit, opening } = state;
  // Members in the lobby take no place. With a limit of 4, four in the call bring the warning,
  // while three in the call and five in the lobby leave the buttons.
  if (limit !== null && splitMembers(state).callMembers.length >= limit)
    return <UrgentText style={styles.warning}>{t('stream:inCallCallFull')}</UrgentText>;
  // Until the limit is known nobody can tell whether there is room, so the buttons stand there but
  // cannot be pressed.
  const disabled = limit === null;
  return (
    <View style={styles.actions}>
      <Action label={t('stream:join')} colour={ON} disabled={disabled} onPress={call.watch} />
      <Action
        label={t('stream:broadcast')}
        colour={OFF}
        disabled={disabled}
        busy={opening?.source === 'camera'}
        onPress={call.toggleCamera}
      />
      <Action label={t('stream:present')} colour={OFF} disabled={disabled} busy={opening?.source === 'screen'} onPress={call.togglePresent}>
        <SvgUri svgXmlData={TogglePresent(true)} />
      </Action>
    </View>
  );
};

/** Who is in the call and who waits, and the ways into it. */
export const Lobby = (view: CallView) => {
  const { t } = useTranslation();
  const { call, state } = view;
  // `useTalkRoom` is a hook although it is called within the markup, so no return may come before
  // it. Its style stands last and wins over the same properties of `lobby`.
  return (
    <View style={[styles.lobby, useTalkRoom()]}>
      {state.isKicked && <UrgentText style={styles.warning}>{t('stream:userKicked')}</UrgentText>}
      <View style={styles.panel}>
        <Members {...view}>
          <Actions {...view} />
        </Members>
      </View>
      <Notification notice={state.notification} onClose={call.clearNotification} />
    </View>
  );
};

/**
 * The top padding comes to 56: 46 for the notification and 10 of distance.
 */
const styles = StyleSheet.create({
  lobby: {
    flex: 1,
    justifyContent: 'center',
    gap: 10,
    padding: 10,
    paddingTop: NOTICE_HEIGHT + 10,
    backgroundColor: 'rgba(255,255,255,0.15)',
  },
  panel: { flexShrink: 1, padding: 14, borderRadius: 14, backgroundColor: 'rgba(20,20,20,0.9)' },
  actions: { ...centeredRow, flexWrap: 'wrap', gap: 10, paddingVertical: 10 },
  action: { alignItems: 'center', justifyContent: 'center', minWidth: 60, minHeight: 48, paddingHorizontal: 16, borderRadius: 10 },
  actionText: { color: '#000', ...font.BOLD, fontSize: textBaseSize },
  disabled: { opacity: 0.3 },
  warning: {
    marginVertical: 5,
    padding: 12,
    borderRadius: 10,
    backgroundColor: OFF,
    color: '#000',
    ...font.BOLD,
    fontSize: textBaseSize,
    textAlign: 'center',
  },
});
