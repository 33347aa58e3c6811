/*
 * Shows a team list for reading and lets the user apply it to a set or go on to edit it.
 * useTeamList supplies the data, which becomes the members that TeamList sorts by affiliation.
 * Applying starts with chooseSet, which is given apply as its callback; applyTo then does the work
 * and can hand back refusals, which open a window over the list. While it runs, progress replaces
 * the list and both buttons are disabled.
 */
import { useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { listedMembers, type ListedMember } from '../data/teamLists/members';
import { CommonIcons } from '../icons/common';
import { dispatch } from '../store/access';
import { useSelect } from '../store/hooks';
import { IconButton } from '../ui/IconButton';
import { Progress } from '../ui/Progress';
import { RefusedWindow } from '../ui/RefusedWindow';
import { absMiddle, font, fontColor, TAB_BAR_HEIGHT, textBaseSize } from '../ui/styles';
import { useIsOpen } from '../ui/useIsOpen';
import { applyTo, chooseSet, type Refused } from '../ui/applyTeamList';
import { TeamList } from './TeamList';
import { TopBar } from './TopBar';
import { useTeamList } from './useTeamList';

/**
 * The position is the sorting weight: a member has 1, somebody withheld 2, and one who is to be
 * removed from the set 3. A new affiliation needs a place here, because indexOf gives -1 for an
 * unknown one and would put it before the managers' assistants.
 */
const ORDER = ['manager-assistant', 'member', '', 'none', 'deleted'];

/** Those of whom nothing is said, or nothing may be known, stand between those who join and those who leave. */
const weight = ({ allowed, affiliation = '' }: ListedMember) => ORDER.indexOf(allowed ? affiliation : '');
const compareByAffiliation = (a: ListedMember, b: ListedMember) => weight(a) - weight(b);

type Properties = { jid: string; name: string; onBack: () => void; onEdit: () => void };

/** Who is on a team list, and the way to put these people into a set. */
export const TeamListView = ({ jid, name, onBack, onEdit }: Properties) => {
  const { t } = useTranslation();
  // The presence of the right is enough. An object that the store does not know gives no right to
  // edit.
  const canEdit = useSelect(({ objects }) => 'objects.change_object' in (objects.get(jid)?.permissions ?? {}));
  const { data, failed, retry } = useTeamList(jid);
  // Keeps the same object between renders, so that TeamList need not build and sort its rows
  // again.
  const members = useMemo(() => listedMembers(data), [data]);
  const [applying, setApplying] = useState(false);
  const [refused, setRefused] = useState<Refused>();
  const isOpen = useIsOpen();

  const apply = async (set: string) => {
    setApplying(true);
    // Gets isOpen so that it can tell whether this screen is still there, and setRefused as the
    // way to show who was refused.
    await dispatch(applyTo(set, { jid, name }, { isOpen, show: setRefused }));
    setApplying(false);
  };
  const content = () => {
    // This test must come first, since data is missing until the list is loaded. Retrying is
    // offered only for a failed load, not while the list is being applied.
    if (applying || !data) return <Progress failed={failed && !applying} onRetry={retry} />;
    // A list that is loaded but empty falls through to the text below.
    if (data.length > 0) return <TeamList members={members} order={compareByAffiliation} />;
    return (
      <View style={absMiddle}>
        <Text role="status" style={styles.empty}>
          {t('teamList:emptyText', { name })}
        </Text>
      </View>
    );
  };
  // The edit button waits for the data as well as for the right, so the editor is not opened on a
  // list that has not arrived.
  return (
    <View style={styles.screen}>
      <TopBar label={t('common:labels:teamList')} name={name} onBack={onBack}>
        <IconButton
          svgFunction={CommonIcons.applyTeamListIcon()}
          svgWidth={32}
          svgHeight={32}
          btnStyle={styles.button}
          disabled={applying}
          onPress={() => chooseSet(name, apply)}
          accessibilityLabel={t('common:actions:applyNoun', { noun: t('common:labels:teamList') })}
        />
        {canEdit && data && (
          <IconButton
            svgFunction={CommonIcons.manageGroupAltIcon()}
            svgWidth={32}
            svgHeight={32}
            btnStyle={styles.button}
            disabled={applying}
            onPress={onEdit}
            accessibilityLabel={t('common:actions:edit')}
          />
        )}
      </TopBar>
      {content()}
      {refused && <RefusedWindow refused={refused} onClose={() => setRefused(undefined)} />}
    </View>
  );
};

const styles = StyleSheet.create({
  screen: { flex: 1, marginTop: TAB_BAR_HEIGHT },
  button: { width: 50 },
  empty: { padding: 20, color: fontColor.PRIMARY, ...font.BOLD, fontSize: textBaseSize, textAlign: 'center' },
});
