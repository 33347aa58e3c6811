import { StyleSheet, Text } from 'react-native';
import { useCurrentServer } from '../data/account/currentServer';
import { useAuth } from '../session/AuthProvider';
import { font, textBaseSize } from '../ui/styles';

/** Names the server unless the last log-in was there: a link from anybody may have chosen it, and would get the password. */
export const NewServer = () => {
  const server = useCurrentServer();
  const { lastServer } = useAuth();
  if (!server || server.address === lastServer) return null;
  return <Text style={styles.name}>{server.name}</Text>;
};

const styles = StyleSheet.create({ name: { color: '#fff', ...font.REGULAR, fontSize: textBaseSize, textAlign: 'center' } });
