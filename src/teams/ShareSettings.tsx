/*
 * Shows with whom an object is shared and lets the user add recipients. Content reads the object's
 * entries from the store, so changes made by ShareRow or by share appear once the store has them.
 * Adding goes from the button through SelectRecipient to share, which sends the request and shows
 * a placeholder row until it is answered. A failure appears below the list, or as a flash message
 * if the window has been closed in the meantime.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { FlatList, StyleSheet, Text } from 'react-native';
import { flashMessage } from '../core/flashMessage';
import { getFileName } from '../data/files/fileNames';
import type { ObjectEntry } from '../data/files/objectIndex';
import type { PermissionSet } from '../data/rights/permissionSets';
import { setsByJid } from '../data/sets/selectors';
import type { SetRecord } from '../data/sets/types';
import { CommonIcons } from '../icons/common';
import { TabIcons } from '../icons/tabs';
import { dispatch } from '../store/access';
import { useSelect } from '../store/hooks';
import { IconButton } from '../ui/IconButton';
import { PickerFrame, PickerHeader } from '../ui/members/PickerFrame';
import { font, fontColor, textBaseSize } from '../ui/styles';
import { useRowsClearOfTalk } from '../ui/talkButton';
import { UrgentView } from '../ui/Urgent';
import { useIsOpen } from '../ui/useIsOpen';
import { SelectRecipient } from './SelectRecipient';
import { PendingRow, ShareRow } from './ShareRow';
import { sharedSets, shareWith, type Share } from './shares';

const ERROR = '#f44e51';

/**
 * Only the presence of the right counts, not its value; a set without any share rights is left
 * out. It stands outside the component because SelectRecipient computes its rows anew whenever the
 * filter is another function.
 */
const filterRecipients = (_: SetRecord, permissions: PermissionSet) => 'objects.change_container' in (permissions.share ?? {});
const keyOf = (share: Share) => share.jid;

type Properties = {
  /** The object at the place where it is listed. */
  object: ObjectEntry;
  onRequestClose: () => void;
};

const Content = ({ object, onRequestClose }: Properties) => {
  const { t } = useTranslation();
  const theme = useSelect((state) => state.theme);
  // The entries are joined with these records by sharedSets to make the rows.
  const sets = useSelect(setsByJid);
  // What the server tells of the object shows at once.
  const { shared_with: entries = [], nodes = [] } = useSelect(({ objects }) => objects.get(object.jid)) ?? object;
  const [isChoosing, setChoosing] = useState(false);
  const [adding, setAdding] = useState(false);
  const [error, setError] = useState<string>();
  const isOpen = useIsOpen();

  const share = async (target: string) => {
    // SelectRecipient relies on its owner to hide it, so this comes before any early return.
    setChoosing(false);
    // Whoever already has the object is not added again, and no request is sent. An existing role
    // is therefore left as it is.
    if (entries.some((entry) => entry.shared_with === target)) return;
    setAdding(true);
    // Resolves to the text of a failure, or to nothing if all went well.
    const failure = await dispatch(shareWith(target, object));
    // Without the window there is no place left for the error, so it is flashed instead.
    if (!isOpen()) return failure && flashMessage(failure);
    setAdding(false);
    // After a success this is undefined, and no error is shown.
    setError(failure);
  };
  const choose = () => {
    // The message of an earlier attempt must not stand beside a new one.
    setError(undefined);
    setChoosing(true);
  };
  // While a recipient is being added, the placeholder row also takes the place of the text that
  // nobody has the object. In the chooser, a set that owns one of the object's nodes can be seen
  // but not chosen.
  return (
    <>
      <PickerHeader title={t('common:labels:shareSettings')} detail={getFileName(object)}>
        <IconButton
          svgFunction={TabIcons.newIcon(theme.controlIconColor)}
          svgWidth={28}
          svgHeight={28}
          btnStyle={styles.button}
          onPress={choose}
          accessibilityLabel={t('common:actions:add')}
        />
        <IconButton
          svgFunction={CommonIcons.confirmIcon()}
          svgWidth={22}
          svgHeight={22}
          btnStyle={styles.button}
          onPress={onRequestClose}
          accessibilityLabel={t('common:actions:confirm')}
        />
      </PickerHeader>
      <FlatList
        data={sharedSets(entries, sets)}
        keyExtractor={keyOf}
        renderItem={({ item }) => <ShareRow share={item} objectJid={object.jid} />}
        ListHeaderComponent={adding ? PendingRow : undefined}
        ListEmptyComponent={adding ? undefined : <Text style={styles.nobody}>{t('common:labels:notSharing')}</Text>}
        contentContainerStyle={useRowsClearOfTalk()}
      />
      {error && (
        <UrgentView style={styles.error}>
          <Text style={styles.reason}>{error}</Text>
        </UrgentView>
      )}
      <SelectRecipient
        visible={isChoosing}
        title={getFileName(object)}
        titleIcon={CommonIcons.shareIcon()}
        filter={filterRecipients}
        disableFn={({ jid }) => nodes.some(({ owner }) => owner === jid)}
        onSelect={share}
        onRequestClose={() => setChoosing(false)}
      />
    </>
  );
};

/** With whom an object is shared, and the way to change that. Its owner hides it. */
export const ShareSettings = ({
  visible,
  object,
  onRequestClose,
}: Partial<Properties> & Pick<Properties, 'onRequestClose'> & { visible: boolean }) => {
  const { t } = useTranslation();
  // The frame opens only if there is an object, and Content is mounted only then, so its hooks can
  // count on having one.
  return (
    <PickerFrame visible={visible && !!object} title={t('common:labels:shareSettings')} onRequestClose={onRequestClose}>
      {object && <Content object={object} onRequestClose={onRequestClose} />}
    </PickerFrame>
  );
};

const styles = StyleSheet.create({
  button: { width: 50, minHeight: 50 },
  nobody: { padding: 24, color: fontColor.PRIMARY, ...font.REGULAR, fontSize: textBaseSize, textAlign: 'center' },
  error: { padding: 12, backgroundColor: ERROR },
  // White letters cannot be read on this red.
  reason: { color: '#000', ...font.BOLD, fontSize: textBaseSize },
});
