import { useLayoutEffect, useRef } from 'react';
import { StyleSheet, Text, View, type TextProps } from 'react-native';
import { inOneLine } from './longText';

/** The number in "Team 12", or another short last word. */
const ENDING = /\s\S{1,6}$/;
/** Fewer letters before it tell nothing: then the line is cut at its end. */
const FEWEST = 5;

const fit = (line: HTMLElement) => {
  const [beginning, ending] = line.children as HTMLCollectionOf<HTMLElement>;
  // In one piece with the ending it has no width to scroll.
  const whole = Math.max(beginning.offsetWidth, beginning.scrollWidth);
  const room = line.clientWidth - ending.offsetWidth;
  // Widths are rounded.
  const isClear = room >= whole - 1 || room * beginning.textContent.length >= whole * FEWEST;
  line.style.display = isClear ? '' : 'block';
};

/** One line. A browser cuts a text only at its end, so a short last word stands apart, where it is not cut. */
export const MiddleText = ({ children: whole = '', style, ...text }: TextProps & { children?: string }) => {
  const children = inOneLine(whole);
  const [ending] = ENDING.exec(children) ?? [''];
  const line = useRef<Text>(null);
  // Before the eye sees it, and again whenever what lies beside it leaves it more or less room.
  useLayoutEffect(() => {
    const element = line.current as unknown as HTMLElement;
    const sizes = new ResizeObserver(() => fit(element));
    sizes.observe(element);
    return () => sizes.disconnect();
  }, [children]);
  return (
    <View style={styles.row}>
      <Text ref={line} {...text} style={[style, styles.line]}>
        <Text numberOfLines={1} style={styles.beginning}>
          {children.slice(0, children.length - ending.length)}
        </Text>
        <Text style={styles.ending}>{ending}</Text>
      </Text>
    </View>
  );
};

/** The blank before the last word stays. */
const cut = { textOverflow: 'ellipsis', whiteSpace: 'pre' } as object;

const styles = StyleSheet.create({
  row: { flexDirection: 'row', flexShrink: 1, maxWidth: '100%' },
  line: { display: 'flex', minWidth: 0, overflow: 'hidden', ...cut },
  beginning: { flexShrink: 1 },
  ending: { flexShrink: 0 },
});
