/*
 * Manages the list of servers and the choice of the current one. The entries live in the store,
 * and each change to them is followed by a sync; local state only tells whether the connection
 * test or the scanner stands in place of the list. Names and addresses are asked for in modals
 * that the store holds, and their `onSubmit` callbacks lead back here. If there is no current
 * address when the page opens, it asks for the first server at once.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, StyleSheet, View } from 'react-native';
import { uuid } from '../core/utils';
import { addServer, editServer, removeServer, setServer, syncServers } from '../data/account/actions';
import { currentServer } from '../data/account/currentServer';
import type { ModalMetadata } from '../data/view/modalMetadata';
import { setRoute } from '../data/view/navigation';
import { readRoute, ROUTES } from '../data/view/route';
import { hideModal, showModal } from '../data/view/slices';
import { newIcon, qrCodeIcon } from '../icons/firstPage';
import { hostOf, type ServerEntry } from '../net/servers';
import { defaultServerAddress } from '../platform/device';
import { dispatch, state } from '../store/access';
import { useSelect } from '../store/hooks';
import { Buttons } from '../ui/Buttons';
import { IconButton } from '../ui/IconButton';
import { LogoBlock } from '../ui/Logo';
import { PageHeader } from '../ui/PageHeader';
import { SvgUri } from '../ui/SvgUri';
import { absMiddle, centeredRow } from '../ui/styles';
import { isNotEmpty, rule } from '../ui/validators';
import { ConnectionTest, QrScannerScreen } from './laterPages';
import { ServerItem, type SavedServer } from './ServerItem';

const ICON = 25;

/** The list is kept on the device too. */
const change = (action: ReturnType<typeof addServer | typeof editServer | typeof removeServer>) => {
  // The change goes first, so that the sync starts from the new list.
  dispatch(action);
  dispatch(syncServers());
};

/** "https://" alone is no address. */
const namesHost = rule(hostOf, 'validators:cantBeEmpty');

const add = (text: string) => {
  // Where no host can be read from the text, the default address is taken.
  const address = hostOf(text) || defaultServerAddress;
  // Made here because two actions need it: the one that adds the entry and the one that selects
  // it.
  const id = uuid();
  // The address doubles as the name until somebody edits one of them.
  change(addServer({ id, name: address, address }));
  // Selected only after it was added, so the current id never points to an entry that is not there
  // yet.
  dispatch(setServer(id));
};

const remove = ({ id }: SavedServer) => {
  change(removeServer(id));
  // Read after the removal, so the replacement comes from what is left. With a and b in the list
  // and a current, removing a selects b.
  const { server, servers } = state();
  // Removing another server leaves the choice alone. After the last one has gone, the choice is
  // null.
  if (server === id) dispatch(setServer(Object.keys(servers)[0] ?? null));
};

/** The servers that the app can sign in to; one of them is the current one. */
export const Servers = () => {
  const { t } = useTranslation();
  const theme = useSelect((now) => now.theme);
  const server = useSelect((now) => now.server);
  const servers = useSelect((now) => now.servers);
  const current = useSelect(currentServer);
  const isEmpty = Object.keys(servers).length === 0;
  // The question for a server brings the logo along when the list is empty. The page leaves out
  // its own logo while a modal is open, or it would be there twice.
  const isAsking = useSelect(({ modalMetadata }) => !!modalMetadata);
  // "/servers/ID" opens the connection test of the current server, and closing that leads back to the settings.
  const opensTest = useSelect(({ route }) => readRoute(route).segments.length > 0);
  // The route counts only for the first render; after that the menu and `closeTest` decide.
  const [tested, setTested] = useState<ServerEntry | undefined>(opensTest ? current : undefined);
  const [scans, setScans] = useState(false);
  const controlColor = theme.controlIconColor;

  // `isFirst` comes from the caller, not from the length of the list: only the question put on
  // opening leads on to the log-in page, while later ones stay here.
  const askForServer = (isFirst = false) => {
    const onSubmit = (text: string) => {
      add(text);
      if (isFirst) dispatch(setRoute(ROUTES.login));
      return true;
    };
    const request = { placeholder: defaultServerAddress, keyboard: 'email-address', onQrPress: () => setScans(true), onSubmit } as const;
    // The first thing that somebody sees of the app: the question comes with its name.
    const renderAbove = isEmpty ? () => <LogoBlock /> : undefined;
    dispatch(showModal({ type: 'hostname', label: t('mobile:setServer'), renderAbove, ...request }));
  };
  // Reads the values of the latest render although the effect runs only on mounting.
  const begin = useEffectEvent(() => {
    if (!current?.address) askForServer(true);
  });
  useEffect(() => {
    begin();
    // The modal lives in the store and would outlast the page, along with callbacks that belong to
    // it. `void` drops the result of the dispatch, as a cleanup should return nothing.
    return () => void dispatch(hideModal());
  }, []);

  // Called in two steps: the first fixes the field and its words for all rows, the second gets the
  // item of the row whose menu was used.
  const edit = (field: keyof ServerEntry, noun: string, others?: Partial<ModalMetadata>) => (item: SavedServer) => {
    const onSubmit = (text: string) => {
      // An address is cut down to its host, a name only loses the spaces around it: " Home "
      // becomes "Home".
      change(editServer(item.id, { [field]: field === 'address' ? hostOf(text) : text.trim() }));
      return true;
    };
    const label = t('common:actions:editNoun', { noun });
    // `others` is spread last so that it can replace the defaults: for an address, `namesHost`
    // takes the place of `isNotEmpty`.
    const request = { label, placeholder: noun, value: item[field], validators: [isNotEmpty], clearText: true, onSubmit, ...others };
    dispatch(showModal({ type: 'input', ...request }));
  };
  const handlers = {
    onPress: ({ id }: SavedServer) => dispatch(setServer(id)),
    onEditName: edit('name', t('mobile:nickname')),
    onEditAddress: edit('address', t('mobile:serverName'), { keyboard: 'email-address', validators: [namesHost] }),
    onConnectionTest: setTested,
    onRemove: remove,
  };

  const closeTest = () => {
    setTested(undefined);
    // A test opened by the route goes back to the settings; one opened from a row's menu just
    // uncovers the list.
    if (opensTest) dispatch(setRoute(ROUTES.loginSettings));
  };
  // These early returns must stay below the hooks, since React needs the same hooks in the same
  // order in each render.
  if (tested) return <ConnectionTest item={tested} onBack={closeTest} />;
  if (scans) return <QrScannerScreen onBack={() => setScans(false)} />;

  // Going back needs a current server with an address. Without one, the question comes up instead.
  const leave = () => (current?.address ? dispatch(setRoute(ROUTES.loginSettings)) : askForServer());
  return (
    <View style={styles.page}>
      <PageHeader title={t('mobile:servers')} theme={theme} onBack={leave} />
      <ScrollView contentContainerStyle={isEmpty && styles.empty}>
        {isEmpty && !isAsking && <LogoBlock />}
        {Object.entries(servers).map(([id, entry]) => (
          <ServerItem key={id} item={{ id, ...entry }} selected={id === server} {...handlers} />
        ))}
      </ScrollView>
      <View style={styles.footer}>
        <IconButton
          svgFunction={qrCodeIcon(controlColor)}
          svgWidth={ICON}
          svgHeight={ICON}
          onPress={() => setScans(true)}
          accessibilityLabel={t('mobile:scanQR')}
        />
        <View style={styles.add}>
          <Buttons.Default
            title={t('mobile:addServer')}
            icon={<SvgUri width={ICON} height={ICON} svgXmlData={newIcon(controlColor)} />}
            onPress={() => askForServer()}
          />
        </View>
      </View>
    </View>
  );
};

const styles = StyleSheet.create({
  page: { flex: 1 },
  empty: { ...absMiddle, paddingBottom: 120 },
  footer: { ...centeredRow, gap: 10, paddingHorizontal: 15 },
  add: { flex: 1 },
});
