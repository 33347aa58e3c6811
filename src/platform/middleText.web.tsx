import { StyleSheet, Text, View, type TextProps } from 'react-native';

/** The number in "Team 12", or another short last word. */
const ENDING = /\s\S{1,6}$/;

/** One line. A browser cuts a text only at its end, so a short last word stands apart, where it is not cut. */
export const MiddleText = ({ children = '', style, ...text }: TextProps & { children?: string }) => {
  const [ending] = ENDING.exec(children) ?? [''];
  return (
    <View style={styles.row}>
      <Text {...text} style={[style, styles.line]}>
        <Text numberOfLines={1} style={styles.beginning}>
          {children.slice(0, children.length - ending.length)}
        </Text>
        <Text style={styles.ending}>{ending}</Text>
      </Text>
    </View>
  );
};

const styles = StyleSheet.create({
  row: { flexDirection: 'row', flexShrink: 1 },
  line: { display: 'flex', minWidth: 0 },
  beginning: { flexShrink: 1 },
  ending: { flexShrink: 0 },
});
