/*
 * Shows what the store knows of one drawing layer as a list of labelled facts. The object is found
 * by its JID, kept in local state as `known`, and turned into rows by `factsOf`, with `time` and
 * `person` making readable text of stamps and JIDs.
 */
import { useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView } from 'react-native';
import { formatStamp, readDate } from '../../core/dates';
import { bareJid } from '../../core/jid';
import { nounOf } from '../../data/files/objectTypes';
import type { ObjectRecord } from '../../data/files/types';
import { i18n } from '../../i18n';
import { FileIcons } from '../../icons/files';
import { scrollsByKeys } from '../../platform/focus';
import { state } from '../../store/access';
import { useSelect } from '../../store/hooks';
import { InformationBlock, type InformationRow } from '../../ui/InformationBlock';
import { useRowsClearOfTalk } from '../../ui/talkButton';
import { WindowFrame } from './WindowFrame';

/**
 * Empty or missing text is handed back as it is, so `readDate` gets only text with content.
 */
const time = (text?: string | null) => text && formatStamp(readDate(text));

/**
 * No JID gives no value, whereas a JID without a user in the store reads as deactivated. The store
 * is read directly and not through a hook, so a changed name shows only when the rows are computed
 * anew.
 */
const person = (fullJid?: string | null) => {
  if (!fullJid) return undefined;
  const user = state().users[bareJid(fullJid)];
  if (!user) return i18n.t('common:contextMenus:userDeactivated');
  const { username, alias } = user;
  return alias ? i18n.t('common:labels:usernameAndAlias', { username, alias }) : username;
};

/**
 * The keys are translation keys, and their order here is the order of the rows. A fact without a
 * value still gets its row.
 */
const factsOf = ({ name, type, created, creator, modified, modified_by, featureslayerobject_data: data }: ObjectRecord) =>
  Object.entries({
    'common:labels:name': name,
    'common:labels:type': type && i18n.t(nounOf(type)),
    'common:labels:source': data?.geojson_data_source,
    'common:labels:created': time(created),
    'common:labels:creator': person(creator),
    'common:labels:modified': time(modified),
    'common:labels:modifiedBy': person(modified_by),
  }).map(([label, value]): InformationRow => ({ label: i18n.t(label), value, level: 0 }));

type Properties = { visible: boolean; /** The layer's JID. */ context?: string; onRequestClose: () => void };

/** What is known of a layer of drawings that lies among the files. */
export const FeatureLayerInfo = ({ visible, context = '', onRequestClose }: Properties) => {
  const { t } = useTranslation();
  const object = useSelect(({ objects }) => objects.get(context));
  // A layer that somebody deletes meanwhile can still be read about.
  const [known, setKnown] = useState(object);
  // Setting state while rendering makes React render again at once with the new object, and the
  // comparison keeps that from going on without end. When the object vanishes from the store, the
  // first condition leaves the last one in place.
  if (object && object !== known) setKnown(object);
  const rows = useMemo(() => known && factsOf(known), [known]);
  return (
    <WindowFrame visible={visible} icon={FileIcons.featureLayer()} title={object?.name ?? ''} onClose={onRequestClose}>
      <ScrollView contentContainerStyle={useRowsClearOfTalk()} {...scrollsByKeys}>
        <InformationBlock header={t('wb:basicInformation')} data={rows} />
      </ScrollView>
    </WindowFrame>
  );
};
