import type { ReactNode } from 'react';
import { StyleSheet, Text, type TextStyle } from 'react-native';
import { URI } from '../core/colors';
import { flashMessage } from '../core/flashMessage';
import { openUri } from '../data/links/open';
import { i18n } from '../i18n';
import { readable } from '../platform/longText';
import { isWwwUrl, wwwUrlRegEx } from './validators';

/** Opens a link out of somebody's text, or says that it cannot be opened. */
export const openLink = async (link: string, mayAddServer?: boolean) => {
  if (!(await openUri(isWwwUrl.condition(link) ? `http://${link}` : link, mayAddServer)))
    flashMessage(i18n.t('common:msg:unsupportedAction'));
};

/** A text of its own, so that it breaks across lines like the words around it. */
const Link = ({ link, look }: { link: string; look?: TextStyle }) => {
  const keyboard = { onKeyDown: ({ key }: { key?: string }) => key === 'Enter' && void openLink(link) };
  return (
    <Text role="link" style={[styles.link, look]} onPress={() => void openLink(link)} {...keyboard}>
      {link}
    </Text>
  );
};

/** Each is a text of its own, and with thousands of them in one message its conversation would open for nobody. */
const MOST_LINKS = 200;

/** The pieces of a text, its links to be tapped, up to where it is too long to be shown. They belong into one `Text`. */
export const urlify = (text: string, look?: TextStyle): ReactNode[] => {
  const lines = readable(text).replaceAll('<br>', '\n');
  const pieces: ReactNode[] = [];
  let end = 0;
  let count = 0;
  for (const { 0: link, index } of lines.matchAll(wwwUrlRegEx)) {
    if (++count > MOST_LINKS) break;
    if (index > end) pieces.push(lines.slice(end, index));
    pieces.push(<Link key={index} link={link} look={look} />);
    end = index + link.length;
  }
  if (end < lines.length) pieces.push(lines.slice(end));
  return pieces;
};

const styles = StyleSheet.create({ link: { color: URI, textDecorationLine: 'underline' } });
