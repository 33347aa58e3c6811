import { StyleSheet, View } from 'react-native';
import { Notice, useNotice } from './notices';

/** Drawn last by the root view. What is read out is what changes in a place that was there before. */
export const PlatformHost = () => {
  const notice = useNotice();
  return (
    <View aria-live="polite" pointerEvents="none" style={styles.notices}>
      {notice && <Notice key={notice.id} text={notice.value} />}
    </View>
  );
};

/** Below the tab bar, and above the buttons of a question. */
const styles = StyleSheet.create({
  notices: {
    position: 'absolute',
    top: 0,
    bottom: 0,
    start: 0,
    end: 0,
    zIndex: 2000,
    alignItems: 'center',
    paddingHorizontal: 24,
    paddingTop: 92,
  },
});
