import { useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { BUTTON, QM_GREEN, QM_LIGHTGRAY } from '../core/colors';
import { inOneLine } from '../platform/longText';
import { OpenIdClient } from '../platform/openid';
import { RemoteIcon } from '../platform/remoteIcon';
import { useAuth } from '../session/AuthProvider';
import type { OpenIDClient, OpenIDProvider } from '../session/sessionApi';
import { useSelect } from '../store/hooks';
import { alsoOnDemand } from '../ui/onDemand';
import { Touch } from '../ui/Touch';
import { centeredRow, font, textBaseSize } from '../ui/styles';

// A page may be older than its server by the time when somebody signs in or the tokens are renewed.
alsoOnDemand(OpenIdClient.prepare);

const ICON = 40;

const isOffered = ({ display }: OpenIDClient, clientId: string) => {
  try {
    return new RegExp(display).test(clientId);
  } catch {
    // A provider's typing error must not take the other ways to sign in along.
    return false;
  }
};

/** Each client that the server offers to this app, with its provider. */
export const matchClients = (providers: OpenIDProvider[], clientId: string) =>
  providers.flatMap((provider) => provider.clients.filter((client) => isOffered(client, clientId)).map((client) => ({ provider, client })));
type Match = ReturnType<typeof matchClients>[number];

const Separator = () => {
  const { t } = useTranslation();
  return (
    <View style={styles.separator}>
      <View style={styles.bar} />
      <Text style={styles.separatorText}>{t('loginForm:continueWith')}</Text>
      <View style={styles.bar} />
    </View>
  );
};

/** A provider's page is open. There can be only one, and the newest log-in alone counts: another press would spoil both. */
let isOpen = false;

const LoginButton = ({ provider, client, small }: Match & { small: boolean }) => {
  const { signIn } = useAuth();
  const [iconFailed, setIconFailed] = useState(false);
  const name = inOneLine(client.name ?? '');
  const icon = !iconFailed && provider.icon_url;

  const { id: clientId, secret: clientSecret, redirectUrl, scopes, usePKCE } = client;
  const config = { issuer: provider.issuer, clientId, clientSecret, redirectUrl, scopes, usePKCE };
  const press = async () => {
    if (isOpen) return OpenIdClient.showPage();
    isOpen = true;
    await signIn({ type: 'oidc', config, providerId: provider.id });
    isOpen = false;
  };

  const picture = icon && <RemoteIcon url={icon} size={ICON} onError={() => setIconFailed(true)} />;
  if (small) {
    return (
      <Touch aria-label={name} onPress={press} style={styles.small}>
        <View style={[styles.button, styles.tile]}>{picture || <Text style={styles.initial}>{[...name][0]?.toUpperCase()}</Text>}</View>
        {/* The clients of one provider share its icon. */}
        <Text numberOfLines={2} style={styles.caption}>
          {name}
        </Text>
      </Touch>
    );
  }
  return (
    <Touch aria-label={name} onPress={press} style={[styles.button, styles.wide]}>
      {picture}
      <Text numberOfLines={1} style={[styles.name, icon ? styles.besideIcon : undefined]}>
        {name}
      </Text>
    </Touch>
  );
};

/** One button for each single sign-on that the server offers. `clientId` names this app and the server. */
export const OIDCProviderButtons = ({ clientId }: { clientId: string }) => {
  const providers: OpenIDProvider[] = useSelect(({ settings }) => settings.oidProviders);
  const matches = useMemo(() => matchClients(providers, clientId), [providers, clientId]);
  if (matches.length === 0) return null;
  const small = matches.length > 1;
  return (
    <>
      <Separator />
      <View style={small ? styles.row : undefined}>
        {matches.map((match) => (
          <LoginButton key={`${match.provider.id}/${match.client.id}`} {...match} small={small} />
        ))}
      </View>
    </>
  );
};

const styles = StyleSheet.create({
  separator: { ...centeredRow, gap: 12 },
  bar: { flex: 1, height: 1, backgroundColor: QM_LIGHTGRAY },
  separatorText: { color: QM_LIGHTGRAY, ...font.REGULAR, fontSize: textBaseSize },
  row: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center', gap: 8 },
  button: { ...centeredRow, height: 50, borderRadius: 14, backgroundColor: BUTTON },
  wide: { paddingHorizontal: 10 },
  small: { alignItems: 'center', gap: 6, width: 96 },
  tile: { width: 50, justifyContent: 'center' },
  caption: { color: QM_LIGHTGRAY, ...font.REGULAR, fontSize: 13, textAlign: 'center' },
  name: { flex: 1, color: QM_GREEN, ...font.REGULAR, fontSize: textBaseSize, textAlign: 'center' },
  // The name stays in the middle of the whole button.
  besideIcon: { marginStart: 10, marginEnd: ICON + 10 },
  initial: { color: QM_GREEN, ...font.BOLD, fontSize: 26 },
});
