/*
 * Shows whatever request the chooser holds as a modal list of actions for one object, and passes
 * the outcome back through the answer callback that came with the request. FileSystemAction
 * subscribes to the chooser and mounts Choices while a request is there; Choices turns the
 * requested actions into rows by way of ROWS. An answer with an action is a choice, an answer
 * without one is a dismissal. No visibility is kept here: the window goes once the chooser has no
 * request left.
 */
import { useState, useSyncExternalStore } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, StyleSheet, View } from 'react-native';
import { QM_GRAYSCALE_5, QM_LIGHT_GREEN } from '../core/colors';
import { ACTION, isDisabled, type Action } from '../data/files/actionRules';
import { chooser, type ChooserRequest } from '../data/files/chooser';
import { getFileName } from '../data/files/fileNames';
import { objectIcon } from '../icons/choice';
import { CommonIcons } from '../icons/common';
import { FileIcons } from '../icons/files';
import { MiddleText } from '../platform/middleText';
import { useSelect } from '../store/hooks';
import { CloseButton } from '../ui/CloseButton';
import { ModalWindow } from '../ui/ModalWindow';
import { SelectOption } from '../ui/SelectOption';
import { SettingToggle } from '../ui/SettingToggle';
import { SvgUri } from '../ui/SvgUri';
import { centeredRow, font } from '../ui/styles';

const ICON = 32;

type Row = { label: string; icon?: () => string; type?: string };

/**
 * An action without an entry here still compiles, because the record is Partial, but Choices
 * asserts that the row exists and would throw on taking it apart. Whatever is put into a request's
 * actions therefore needs a row.
 */
const ROWS: Partial<Record<Action, Row>> = {
  [ACTION.SELECT]: { label: 'common:actions:select' },
  [ACTION.COPY]: { label: 'common:actions:copy', icon: () => FileIcons.copyIcon() },
  [ACTION.MOVE]: { label: 'common:actions:move', icon: () => FileIcons.moveFileIcon() },
  [ACTION.SHARE_EDIT]: { label: 'common:actions:shareType', type: 'common:labels:canEdit', icon: () => CommonIcons.shareIcon() },
  [ACTION.SHARE_READ_ONLY]: {
    label: 'common:actions:shareType',
    type: 'common:labels:readOnly',
    // Both kinds of sharing have the same label key and the same icon. The inserted type and this
    // grey tell them apart.
    icon: () => CommonIcons.shareIcon(QM_GRAYSCALE_5),
  },
  [ACTION.PUBLISH]: { label: 'common:actions:upload', icon: () => CommonIcons.uploadIcon(QM_GRAYSCALE_5) },
  [ACTION.UPDATE]: { label: 'common:actions:edit', icon: () => FileIcons.edit() },
};

const Choices = ({ meta, actions, forAll, answer }: ChooserRequest) => {
  const { t } = useTranslation();
  const object = useSelect(({ objects }) => objects.get(meta.fileJid));
  // forAll has three states: undefined hides the toggle, while true or false shows it in that
  // position at first. Later changes live only in this state and go out with the chosen action.
  const [isForAll, setForAll] = useState(forAll ?? false);

  return (
    <View style={styles.window}>
      <View style={styles.header}>
        <SvgUri width={ICON} height={ICON} svgXmlData={objectIcon(object)} />
        <View style={styles.name}>
          <MiddleText role="heading" style={styles.title}>
            {getFileName(object)}
          </MiddleText>
        </View>
        <CloseButton color={QM_LIGHT_GREEN} size={24} onPress={() => answer({ forAll: false })} />
      </View>
      <ScrollView style={styles.list}>
        {actions.map((action) => {
          const { label, icon, type } = ROWS[action]!;
          const disabled = isDisabled(meta, action);
          // The type is translated first and then put into the label: for SHARE_EDIT the text of
          // common:labels:canEdit fills the type slot of common:actions:shareType.
          const text = t(label, { type: type && t(type) });
          return (
            <SelectOption
              key={action}
              option={{ text, icon: icon?.(), noIcon: true, disabled }}
              onSelect={() => answer({ action, forAll: isForAll })}
              style={disabled && styles.disabled}
            />
          );
        })}
      </ScrollView>
      {forAll !== undefined && <SettingToggle label={t('common:actions:applyToAll')} isEnabled={isForAll} toggleSwitch={setForAll} />}
    </View>
  );
};

/** Asks what is to be done with an object. There is one for the whole app. */
export const FileSystemAction = () => {
  // React compares successive snapshots by identity, so chooser.request has to return the same
  // object until the request really changes; a new object on each call would render without end.
  const request = useSyncExternalStore(chooser.watch, chooser.request);
  return (
    <ModalWindow visible={!!request} onRequestClose={() => request?.answer({ forAll: false })}>
      {request && <Choices key={request.meta.fileJid} {...request} />}
    </ModalWindow>
  );
};

const styles = StyleSheet.create({
  window: { flex: 1 },
  header: { ...centeredRow, gap: 15, minHeight: 58, paddingHorizontal: 15 },
  name: { flex: 1 },
  title: { color: '#fff', ...font.BOLD, fontSize: 20 },
  list: { flexGrow: 0, flexShrink: 1 },
  disabled: { backgroundColor: '#ccc8' },
});
