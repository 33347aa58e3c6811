/*
 * Finds an incident by a search or takes a saved one from the store, and lets it be saved, updated
 * and put on the map. One state, shown, decides the screen: while it is undefined the search form
 * stands there, afterwards the details. Search, save and update go through run, which keeps the
 * busy text and the error and applies a result only if the window is still open. Changes to a
 * saved incident are shown at once and taken back when the server does not accept them.
 */
import { useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { MODAL_BACKGROUND, QM_GREEN, QM_WHITE } from '../core/colors';
import { ACTION } from '../data/files/actionRules';
import { FileSystem } from '../data/files/fileSystem';
import { GeoTag, GmsItem } from '../data/files/itemModels';
import { objectMeta } from '../data/files/objects';
import { queryGms, updateGms } from '../data/files/requests';
import type { NodeId } from '../data/files/types';
import { dispatch, type State } from '../store/access';
import { useSelect } from '../store/hooks';
import { ModalWindow } from '../ui/ModalWindow';
import { ScreenHeader } from '../ui/ScreenHeader';
import { Spinner } from '../ui/Spinner';
import { useIsOpen } from '../ui/useIsOpen';
import { absMiddle, cover, font, textBaseSize } from '../ui/styles';
import { DetailsForm } from './DetailsForm';
import { placeOf, type GmsIncident } from './incident';
import { SearchForm, type Choice } from './SearchForm';

type Place = [latitude: number, longitude: number];
/**
 * Without a jid the incident has been found but not saved. Without a location it cannot be put on
 * the map, and the checkbox for that is not offered.
 */
type Shown = { data: GmsIncident; jid?: string; location?: Place; mappable: boolean };

type Properties = {
  visible: boolean;
  /** An incident that has been saved; without it one is looked up. */
  jid?: string | null;
  /** Where one that has been found is saved. */
  setJid?: string;
  nodeId?: NodeId;
  readonly?: boolean;
  onRequestClose: () => void;
};

/**
 * Undefined when the default department is unknown or has no such integration. The search lists
 * are then empty and the details offer no operations.
 */
const integration = ({ depts, defaultDept }: State) => depts[defaultDept]?.integrations?.find(({ name }) => name === 'gms_integration');

const REASONS: Record<number, string | undefined> = { 401: 'Unauthorized Request', 404: 'Server Not Found' };
/**
 * A failure without a status, such as a plain Error, looks up 0, finds nothing and becomes
 * 'Request Failed'; so does a status like 500, while 404 gives 'Server Not Found'.
 */
const reasonOf = (error: unknown) => REASONS[(error as { status?: number } | undefined)?.status ?? 0] ?? 'Request Failed';

/**
 * One shared array, so that the search form gets the same empty list at each render.
 */
const NOTHING: Choice[] = [];

/**
 * The item is named by room and number run together: 'MK' and 12 give 'MK12'. A missing part
 * counts as empty text, and without a location the item gets no tag.
 */
const itemOf = ({ data, location, mappable }: Shown) => {
  const { Meldkamer: room = '', IncidentNummer: number = '' } = data;
  const tag = location && new GeoTag(...location, mappable);
  return new GmsItem(undefined, `${room}${number}`, tag, room, number, data);
};

/**
 * Mounted only while visible, so closing the window forgets the search, the error and an incident
 * that was not saved.
 */
const Window = ({ jid: savedJid, setJid = '', nodeId = '', readonly, onRequestClose }: Properties) => {
  const { t } = useTranslation();
  const theme = useSelect((state) => state.theme);
  const gms = useSelect(integration);
  const object = useSelect(({ objects }) => (savedJid ? objects.get(savedJid) : undefined));
  // An object that carries no permissions is not made read-only by that; one that carries them
  // must have the key for changing objects.
  const isReadonly = readonly || (!!object?.permissions && !('objects.change_object' in object.permissions));

  // Read once, when the window mounts: later changes of the object in the store do not reach
  // shown. If the object is not in the store by then, the search form appears instead.
  const [shown, setShown] = useState<Shown | undefined>(() => {
    if (!object) return undefined;
    const data: GmsIncident = object.gms_data ?? {};
    return { data, jid: object.jid, location: placeOf(data), mappable: object.mappable === true };
  });
  /** What is being done, in words. A search has none. */
  const [busy, setBusy] = useState<string | false>(false);
  const [error, setError] = useState('');
  const isOpen = useIsOpen();

  /** Until it has ended nothing else can be begun, and after the window has closed it changes nothing. */
  const run = async (text: string, work: () => Promise<() => void>) => {
    // An empty text still counts as busy: it differs from false, so the search form shows its own
    // spinner, while the overlay needs words to appear.
    setBusy(text);
    setError('');
    // The work does not touch the state when it ends but returns a function that does. A failure
    // is turned into such a function too, so both ways pass the same check for a closed window.
    const end = await work().catch((failure) => () => setError(reasonOf(failure)));
    if (!isOpen()) return;
    setBusy(false);
    end();
  };

  const search = ({ number, region, discipline }: { number: string; region?: string; discipline?: string }) =>
    run('', async () => {
      // Fields left blank become undefined instead of being sent as empty text.
      const fields = { control_room: region || undefined, discipline: discipline || undefined, incident_number: number || undefined };
      const data: GmsIncident | undefined = (await queryGms(fields)).result;
      if (!data) return () => setError(`No data for ${number}`);
      // Caught by run like a failed request; having no status, it is shown as 'Request Failed'.
      if (!data.IncidentLocatie) throw new Error('An incident without a place');
      return () => setShown({ data, location: placeOf(data), mappable: false });
    });

  // Pressed again after a failure, it is still the same incident.
  const item = useMemo(() => shown && itemOf(shown), [shown]);
  // Needs item to belong to the incident found, which holds because the button passes the current
  // shown. Success adds the jid, and with it the button turns from saving to updating.
  const save = (found: Shown) =>
    run(t('common:actions:saving'), async () => {
      // Whoever may not put anything there hears of neither.
      let end = () => setError(reasonOf(undefined));
      // Replaces the failure prepared above. The variable is read only after send has settled, so
      // onSuccess has to be called before that to count.
      const onSuccess = (jid?: string) => void (end = () => setShown({ ...found, jid }));
      await FileSystem.send(setJid, nodeId, [item!], new Set([ACTION.PUBLISH]), { onSuccess }, ({ actions }) => ({
        action: actions.includes(ACTION.PUBLISH) ? ACTION.PUBLISH : undefined,
        forAll: true,
      }));
      return end;
    });

  /** What the server does not take is not shown as if it had. */
  const change = async (before: Shown, changes: Partial<Shown>, fields: Record<string, unknown>) => {
    // Shown before the server has answered; a falsy answer puts the whole earlier state back, not
    // just the changed fields.
    setShown({ ...before, ...changes });
    if (!(await dispatch(objectMeta(before.jid!, fields))) && isOpen()) setShown(before);
  };

  const update = (before: Shown) =>
    run(t('common:actions:updating'), async () => {
      const data: GmsIncident | undefined = (await updateGms(before.jid!)).result;
      const location = data?.IncidentLocatie && placeOf(data);
      // Two arrays are never equal by reference, so they are compared as text: [52.1, 5.3] becomes
      // '52.1,5.3'. An unchanged or missing place ends the update without a further request.
      if (!location || String(location) === String(before.location)) return () => undefined;
      const [latitude, longitude] = location;
      // Runs as the closing step of run, after the busy overlay has gone; if the window was closed
      // meanwhile, the new place is not sent either.
      return () => void change(before, { location }, { latitude, longitude });
    });

  const toggleMap = (before: Shown) => {
    const { jid, location, mappable } = before;
    // An unsaved incident has nothing on the server to change, so the choice is only kept here;
    // itemOf puts it into the tag when the incident is saved.
    if (!jid || !location) return setShown({ ...before, mappable: !mappable });
    const [latitude, longitude] = location;
    // The place goes along with the flag, which is sent as a word: an incident now on the map
    // sends 'False'.
    return void change(before, { mappable: !mappable }, { latitude, longitude, mappable: mappable ? 'False' : 'True' });
  };

  // An incident that was found but not saved still bears the title of the search.
  const title = t(shown?.jid ? 'common:labels:gmsDetails' : 'common:labels:gmsSearch');
  return (
    <ModalWindow visible onRequestClose={onRequestClose} accessibilityLabel={title}>
      <ScreenHeader label={title} onClose={onRequestClose} />
      <View style={styles.body}>
        {shown ? (
          <DetailsForm
            data={shown.data}
            saved={!!shown.jid}
            enableOperations={!!gms && !isReadonly}
            mappable={shown.mappable}
            canShowOnMap={!!shown.location}
            error={error}
            onSave={() => void save(shown)}
            onUpdate={() => void update(shown)}
            onShowMap={() => toggleMap(shown)}
          />
        ) : (
          <SearchForm
            regions={gms?.options?.locations ?? NOTHING}
            disciplines={gms?.options?.discipline ?? NOTHING}
            onSearch={(wanted) => void search(wanted)}
            searching={busy === ''}
            error={error}
            theme={theme}
          />
        )}
        {!!busy && (
          <View style={styles.busy} role="status">
            <Spinner color={QM_GREEN} />
            <Text style={styles.doing}>{busy}</Text>
          </View>
        )}
      </View>
    </ModalWindow>
  );
};

/** Looks up incidents of the national dispatch system, and shows those that have been saved. */
export const GMS = (properties: Properties) => (properties.visible ? <Window {...properties} /> : null);

const styles = StyleSheet.create({
  body: { flex: 1 },
  busy: { ...cover, ...absMiddle, gap: 12, backgroundColor: MODAL_BACKGROUND },
  doing: { color: QM_WHITE, ...font.REGULAR, fontSize: textBaseSize },
});
