/*
 * Shows a form that creates a link to a web page or edits an existing one. What is typed lives in
 * one Link object, filled from the row at first and changed piece by piece. Confirming copies it
 * into a Bookmark model and sends that to the set of the open folder; the window closes on
 * success, and stays open with its contents after a failure.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { QM_LIGHT_GREEN } from '../core/colors';
import { flashMessage } from '../core/flashMessage';
import { ACTION } from '../data/files/actionRules';
import { FileSystem } from '../data/files/fileSystem';
import { Bookmark } from '../data/files/itemModels';
import { BOOKMARK_NOUNS, BookmarkType } from '../data/files/objectTypes';
import { andClose } from '../data/view/menu';
import { showModal } from '../data/view/slices';
import { dispatch } from '../store/access';
import { useSelect } from '../store/hooks';
import { Base } from '../ui/Inputs';
import { ModalWindow } from '../ui/ModalWindow';
import { PushButton } from '../ui/PushButton';
import { SelectBoxModalnput } from '../ui/SelectBoxModalnput';
import { SettingToggle } from '../ui/SettingToggle';
import { TitleBar } from '../ui/TitleBar';
import { font, fontColor } from '../ui/styles';
import { TALK_TOP } from '../ui/talkButton';
import { useIsOpen } from '../ui/useIsOpen';
import type { OpenFolder, Row } from './folder';
import { guessType } from './linkKinds';

/**
 * Compared with display to decide whether the permissions are shown. Turning the setting off
 * stores 0 but leaves the chosen permissions as they are.
 */
const IN_APP = 1;
/** Each is a bit. */
const PERMISSIONS = { 'common:labels:camera': 2, 'common:labels:microphone': 1, 'common:labels:fullScreen': 4 };

/**
 * The permissions are a sum of bits: camera and full screen give 2 + 4 = 6. A toggle flips one bit
 * with an exclusive or, so switching the camera off makes 6 ^ 2 = 4.
 */
type Link = { name: string; url: string; kind: string; display: number; permissions: number };

/**
 * Without a row the fields start empty. A sub_type that is not among the nouns becomes the
 * default, since the form looks up its label by kind.
 */
const linkOf = (file?: Row): Link => ({
  name: file?.name ?? '',
  url: file?.bookmark_url ?? '',
  kind: file?.sub_type && file.sub_type in BOOKMARK_NOUNS ? file.sub_type : BookmarkType.DEFAULT,
  display: file?.params?.display ?? 0,
  permissions: file?.params?.permissions ?? 0,
});

const isAddress = (url: string) => /^https?:\/\/\S+$/i.test(url);

/** Tells whether it has been saved. */
const save = async (model: Bookmark, { name, url, kind, display, permissions }: Link, { set, nodeId }: OpenFolder) => {
  // The outcome arrives through a callback, not as the result of send. It stays false unless
  // onSuccess has run by the time send is done.
  let isSaved = false;
  const callbacks = { onSuccess: () => void (isSaved = true), onFailure: flashMessage };
  Object.assign(model, { name, url, subType: kind, params: { display, permissions } });
  // Decided anew at each try: a model that has a jid is updated, one without is published.
  const action = model.jid ? ACTION.UPDATE : ACTION.PUBLISH;
  // The folder must have a set here; the exclamation mark only silences the type check.
  await FileSystem.send(set!.jid, nodeId, [model], new Set([action]), callbacks, () => ({ action, forAll: true }));
  return isSaved;
};

type Properties = { folder: OpenFolder; file?: Row; onClose: () => void };

/** Makes a link to a page of the web, or changes one. */
export const BookmarkModal = ({ folder, file, onClose }: Properties) => {
  const { t } = useTranslation();
  const theme = useSelect((current) => current.theme);
  const [link, setLink] = useState(() => linkOf(file));
  // Merges into the latest state, so changes made in quick succession do not undo each other.
  // Typing an address also sends a guessed kind, which replaces one picked earlier; emptying the
  // field leaves the kind alone.
  const change = (changes: Partial<Link>) => setLink((current) => ({ ...current, ...changes }));
  const { name, kind, display, permissions } = link;
  // The check and the saved link use the trimmed address, while the field goes on showing exactly
  // what was typed.
  const url = link.url.trim();

  const chooseKind = () => {
    const options = Object.entries(BOOKMARK_NOUNS).map(([value, noun]) => ({
      value,
      text: t(noun),
      radio: true,
      onSelect: andClose(() => change({ kind: value })),
    }));
    dispatch(showModal({ type: 'select', label: t('common:labels:type'), value: kind, options, hasSearch: true }));
  };
  /** The same for each try: after a lost answer there may be a link already. */
  const [model] = useState(() => new Bookmark(file?.jid, name, undefined, '', kind, {}, folder.container, file?.nodeId));
  // Somebody may have renamed it meanwhile.
  const given = useSelect(({ objects }) => objects.get(file?.jid ?? '')?.name);
  const [isSaving, setSaving] = useState(false);
  const isOpen = useIsOpen();
  // The button stays disabled while the answer is awaited, which prevents a second send. If the
  // form has been closed meanwhile nothing more is done; after a failure the button works again
  // for another try.
  const confirm = async () => {
    setSaving(true);
    // The stored name wins over the one the form began with, so saving an edit does not undo a
    // rename. A new link has no stored name and takes the trimmed text.
    const isSaved = await save(model, { ...link, url, name: given ?? name.trim() }, folder);
    if (!isOpen()) return;
    if (isSaved) onClose();
    else setSaving(false);
  };

  const title = t(file ? 'common:actions:editNoun' : 'common:actions:createNoun', { noun: t('common:nouns:bookmark') });
  return (
    <ModalWindow visible onRequestClose={onClose} accessibilityLabel={title}>
      <TitleBar title={title} color={fontColor.HEADING} onClose={onClose} />
      <ScrollView keyboardShouldPersistTaps="handled" contentContainerStyle={styles.form}>
        {!file && <Base label={t('common:labels:name')} value={name} onChange={(text) => change({ name: text })} />}
        <Base
          label={t('common:labels:url')}
          value={link.url}
          onChange={(text) => change({ url: text, ...(text && { kind: guessType(text.trim()) }) })}
          error={url && !isAddress(url) ? t('validators:invalidUrl') : undefined}
          autoCapitalize="none"
          keyboardType="url"
        />
        <SelectBoxModalnput label={t('common:labels:type')} value={t(BOOKMARK_NOUNS[kind])} onPress={chooseKind} theme={theme} />
        <SettingToggle
          label={t('common:actions:displayInApp')}
          isEnabled={display === IN_APP}
          toggleSwitch={(on) => change({ display: on ? IN_APP : 0 })}
        />
        {display === IN_APP && (
          <>
            <Text role="heading" style={styles.heading}>
              {t('common:labels:permissions')}
            </Text>
            {Object.entries(PERMISSIONS).map(([label, bit]) => (
              <SettingToggle
                key={label}
                label={t(label)}
                isEnabled={(permissions & bit) !== 0}
                toggleSwitch={() => change({ permissions: permissions ^ bit })}
              />
            ))}
          </>
        )}
        <View style={styles.buttons}>
          <PushButton theme={theme} text={t('common:actions:cancel')} style={styles.button} onPress={onClose} />
          <PushButton
            theme={theme}
            text={t(file ? 'common:actions:save' : 'common:actions:create')}
            style={styles.button}
            disabled={isSaving || !name.trim() || !isAddress(url)}
            onPress={confirm}
          />
        </View>
      </ScrollView>
    </ModalWindow>
  );
};

const styles = StyleSheet.create({
  form: { gap: 14, padding: 10, paddingBottom: TALK_TOP.window },
  heading: { color: QM_LIGHT_GREEN, ...font.BOLD, fontSize: 17 },
  buttons: { flexDirection: 'row', gap: 10 },
  button: { flex: 1, minHeight: 52 },
});
