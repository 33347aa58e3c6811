import { useState } from 'react';
import { formatDate } from '../core/dates';
import { naturalSort } from '../core/utils';
import type { SitrepType } from '../data/reports/slices';
import { activeSitrepTypes } from '../data/rights/selectors';
import { action } from '../data/view/menu';
import { showModal } from '../data/view/slices';
import { i18n } from '../i18n';
import { FileIcons } from '../icons/files';
import { dispatch, state } from '../store/access';
import { featureModals } from '../ui/modalRegistry';
import type { OpenFolder } from './folder';

const { t } = i18n;
const { SitrepModal, GMS } = featureModals;

/** What has been chosen to be made in a window of its own: a report of some kind, or an incident of the dispatch system. */
export type Begun = { sitrepType: string; sitrepName: string } | 'gms';
export type Begin = (begun: Begun) => void;

const nameReport = ({ jid, name = '' }: SitrepType, begin: Begin) => {
  const open = (sitrepName: string) => {
    begin({ sitrepType: jid, sitrepName });
    return true;
  };
  if (!state().capabilities.Objects?.SitReps.SetNameOnPublish) return open(name);
  const suggested = `${name} ${formatDate(new Date())}`;
  const onSubmit = (text: string) => open(text.trim() || suggested);
  dispatch(
    showModal({ type: 'input', label: t('common:labels:name'), value: suggested, placeholder: suggested, clearText: true, onSubmit }),
  );
  return false;
};

const FORMS = { sitrep: ['form-sitrep'], form: ['form-confidential', 'form-workflow'] };

/** Asks which kind of report, or of form, it is to be. */
export const chooseKind = (noun: keyof typeof FORMS, begin: Begin) => {
  const types: SitrepType[] = FORMS[noun].flatMap((form) => activeSitrepTypes(state())[form] ?? []);
  const options = types
    .filter(({ enabled }) => enabled === true)
    .sort((one, other) => naturalSort(one.name, other.name))
    .map((type) => action(type.name ?? '', FileIcons.sitrep(), () => nameReport(type, begin)));
  dispatch(showModal({ type: 'select', label: t('common:actions:createNoun', { noun: t(`common:nouns:${noun}`) }), options }));
  return false;
};

type Properties = { begun: Begun; folder: OpenFolder; onClose: () => void };

/** The window in which it is made. It goes into the folder from which it was begun. */
export const NewReport = ({ begun, folder, onClose }: Properties) => {
  const [{ set, container, nodeId }] = useState(folder);
  const [jid, setJid] = useState<string>();
  if (begun === 'gms') return <GMS visible setJid={set?.jid} nodeId={nodeId} onRequestClose={onClose} />;
  const place = { set, container, nodeId };
  return <SitrepModal visible jid={jid} {...begun} {...place} onCreate={setJid} updateJid={setJid} onRequestClose={onClose} />;
};
