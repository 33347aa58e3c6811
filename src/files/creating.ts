/*
 * Builds the menu of what can be made in the open folder and carries out the choice. chooseNew
 * filters a table of kinds by rights, capabilities and available windows, and turns the rest into
 * menu options. A choice opens a window through the caller's open, or puts up a further modal for
 * a name or for the upload of a layer. Each run answers false to keep the modal on screen, and
 * anything else counts as done.
 */
import { getAllowedFileTypesForQmObject } from '../data/files/fileNames';
import {
  BOOKMARK,
  FEATURE_LAYER,
  FOLDER,
  forKinds,
  QM_GMS,
  QM_RAPID_SOS,
  QM_SITREP,
  QM_TEAM_LIST,
  QM_TRANSCRIPT,
  QM_WEBCAM,
  QM_WHITEBOARD,
} from '../data/files/objectTypes';
import { publishOnce } from '../data/files/published';
import { holds } from '../data/rights/mayDo';
import { attempt } from '../data/transfers/failure';
import { action } from '../data/view/menu';
import { setRoute } from '../data/view/navigation';
import { ROUTES, routeTo } from '../data/view/route';
import { showModal } from '../data/view/slices';
import { i18n } from '../i18n';
import { dispatch, state, type State } from '../store/access';
import { isOnline } from '../ui/isOnline';
import { hasModal } from '../ui/modalRegistry';
import { screenOf } from '../ui/screens';
import { isNotEmpty } from '../ui/validators';
import type { OpenFolder } from './folder';
import type { Open } from './FolderWindow';
import { chooseKind, type Begin } from './NewReport';

const { t } = i18n;

/**
 * What a failed attempt hands to the next question: the name typed, the reason to show, and the
 * publish function to use again.
 */
type Failed = { name: string; reason: string; publish: ReturnType<typeof publishOnce> };

/** For what needs nothing but a name. */
const askName = (type: string, label: string, folder: OpenFolder, failed?: Failed) => {
  // Without a connection a first question is not put, and true lets the menu close. After a
  // failure it is put even offline, so the typed name comes back to the user.
  if (!failed && !isOnline()) return true;
  const onSubmit = (text: string) => {
    const { set, container, nodeId } = folder;
    const name = text.trim();
    // A retry calls the function made at the first attempt instead of a new one, so whatever
    // publishOnce keeps between calls carries over, even when the name has been changed.
    const publish = failed?.publish ?? publishOnce({ type, setJid: set!.jid, containerType: container, parentNode: nodeId });
    // A failure calls askName again with the name and the reason, so the input returns filled in;
    // this can repeat until publishing succeeds or the user gives up.
    void dispatch(
      attempt(
        () => publish(name),
        (reason) => askName(type, label, folder, { name, reason, publish }),
      ),
    );
    return true;
  };
  const { name: value = '', reason: error } = failed ?? {};
  dispatch(showModal({ type: 'input', label, value, error, clearText: true, validators: [isNotEmpty], onSubmit }));
  return false;
};

/** Layers are made from files of a few kinds, which are named first. */
const askForLayer = ({ container, nodeId }: OpenFolder) => {
  // With '.kml' and '.json' allowed, '.json' is dropped and the user reads "KML". No list at all
  // leaves the text without types.
  const endings = [...(getAllowedFileTypesForQmObject(FEATURE_LAYER, state().capabilities) ?? [])].filter((ending) => ending !== '.json');
  const types = endings.map((ending) => ending.slice(1).toUpperCase()).join(', ');
  const query = { containerType: container, nodeId, picker: 'documents', qmobjectUploadType: FEATURE_LAYER, readOnly: true };
  const onSubmit = () => !!dispatch(setRoute(routeTo(ROUTES.uploadFile, [], query)));
  dispatch(showModal({ type: 'confirm', label: t('createFeatureLayerModal:supportedOptionalFileTypes', { types }), onSubmit }));
  return false;
};

/** My department works with the national dispatch system. */
const hasGms = ({ depts, defaultDept }: State) => !!depts[defaultDept]?.integrations?.some(({ name }) => name === 'gms_integration');

/** Asks what is to be made in the open folder. */
export const chooseNew = (folder: OpenFolder, open: Open) => {
  const { set, container } = folder;
  const hasReports = hasModal('SitrepModal');
  // Without a set there is nothing to check the right against, so forms are not offered.
  const mayFile = hasReports && !!set && holds(state(), set.jid, container, 'objects.create_form');
  const begin: Begin = (begun) => open({ window: 'report', begun });
  const teamList = t('common:actions:createNoun', { noun: t('common:labels:teamList') });
  // The middle value is only tested for truth, so a capability or a screen can stand there as it
  // is. Kinds set to undefined are never offered.
  const kinds = forKinds<[label: string, isShown: unknown, run: () => unknown] | undefined>({
    [QM_SITREP]: ['common:nouns:sitrep', hasReports, () => chooseKind('sitrep', begin)],
    [BOOKMARK]: ['common:nouns:bookmark', true, () => open({ window: 'link' })],
    form: ['common:nouns:form', mayFile, () => chooseKind('form', begin)],
    [QM_GMS]: ['common:nouns:gms', hasModal('GMS') && container === 'share' && hasGms(state()), () => begin('gms')],
    [FOLDER]: ['common:labels:folder', true, () => askName(FOLDER, t('groupManager:folderName'), folder)],
    [FEATURE_LAYER]: ['common:nouns:featurelayer', screenOf(ROUTES.uploadFile), () => askForLayer(folder)],
    [QM_TEAM_LIST]: ['common:labels:teamList', state().capabilities.Groups?.TeamLists, () => askName(QM_TEAM_LIST, teamList, folder)],
    // These begin as a file, or come from the server.
    [QM_WHITEBOARD]: undefined,
    [QM_RAPID_SOS]: undefined,
    [QM_WEBCAM]: undefined,
    [QM_TRANSCRIPT]: undefined,
  });
  // What puts a question in the place of the menu keeps it open.
  const options = [...kinds.values()].flatMap((kind) => (kind?.[1] ? action(t(kind[0]), '', () => kind[2]() !== false) : []));
  dispatch(showModal({ type: 'select', label: t('common:actions:create'), options }));
};
