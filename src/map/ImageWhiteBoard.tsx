import { StyleSheet, View } from 'react-native';
import { noop } from '../core/utils';
import { useSelect } from '../store/hooks';
import { ScreenHeader } from '../ui/ScreenHeader';
import { TAB_BAR_HEIGHT } from '../ui/styles';
import { WhiteboardComponent } from './WhiteboardComponent';

/** An image with what people have drawn on it. */
export const ImageWhiteBoard = ({ jid, onBack }: { jid: string; onBack: () => void }) => {
  const name = useSelect(({ objects }) => objects.get(jid)?.name);
  return (
    <View style={styles.screen}>
      <ScreenHeader label={name} onPressBack={onBack} />
      <WhiteboardComponent key={jid} jid={jid} callBack={noop} />
    </View>
  );
};

const styles = StyleSheet.create({ screen: { flex: 1, paddingTop: TAB_BAR_HEIGHT } });
