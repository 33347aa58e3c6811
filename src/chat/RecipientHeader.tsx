/*
 * Draws the bar that names the recipient of the next message and holds the button for the message
 * options. It keeps no state: the name, the record and both callbacks come from the parent, and a
 * tap only calls back. The recipient part depends on setRecipient, while the options button is
 * there in either case.
 */
import { memo } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import { QM_GRAYSCALE_2, QM_GRAYSCALE_4, QM_LIGHT_GREEN } from '../core/colors';
import { themes } from '../core/themes';
import type { SetRecord } from '../data/sets/types';
import { objectTypeIcon } from '../icons/choice';
import { CommonIcons } from '../icons/common';
import { TabIcons } from '../icons/tabs';
import { MiddleText } from '../platform/middleText';
import { IconButton } from '../ui/IconButton';
import { centeredRow, font } from '../ui/styles';
import { SvgUri } from '../ui/SvgUri';
import { Touch } from '../ui/Touch';
import { setColor } from './rows';

/**
 * The name is separate from the record, so it can be shown while there is no recipient, though
 * then without a type icon or colour.
 */
type Properties = {
  recipient?: SetRecord;
  recipientName: string;
  /**
   * Independent of the recipient: with both, the announce icon stands beside the icon of the type.
   */
  broadcast: boolean;
  /** Without it there is nobody to write to; what the chat shows can still be chosen, and that may change it. */
  setRecipient?: () => void;
  /**
   * Like setRecipient, it should keep its identity between renders; memo compares properties
   * shallowly, and a new function each time would draw the header again.
   */
  openTextOptionsMenu: () => void;
};

/** To whom the next message goes, to be changed by a tap. */
export const RecipientHeader = memo(({ recipient, recipientName, broadcast, setRecipient, openTextOptionsMenu }: Properties) => {
  const { t } = useTranslation();
  return (
    <View style={styles.row}>
      {setRecipient && (
        <Touch aria-label={`${t('chat:selectRecipient')}, ${recipientName}`} onPress={setRecipient} style={styles.recipient}>
          {recipient && (
            <>
              <SvgUri width={24} height={24} svgXmlData={objectTypeIcon(recipient)} />
              {recipient.color && <View style={[styles.color, { backgroundColor: setColor(recipient) }]} />}
            </>
          )}
          {broadcast && <SvgUri width={24} height={24} svgXmlData={CommonIcons.announceIcon(themes.dark.textColor.HEADING)} />}
          <MiddleText style={styles.name}>{recipientName}</MiddleText>
          <SvgUri width={16} height={16} svgXmlData={CommonIcons.chevronDown(QM_LIGHT_GREEN)} />
        </Touch>
      )}
      <View style={styles.separator} />
      <IconButton
        svgFunction={TabIcons.menuBarsIcon(QM_LIGHT_GREEN)}
        svgWidth={26}
        svgHeight={26}
        btnStyle={styles.options}
        onPress={openTextOptionsMenu}
        accessibilityLabel={t('mobile:textMessageOpts')}
      />
    </View>
  );
});
// The component given to memo is an arrow function without a name, so developer tools need this
// one.
RecipientHeader.displayName = 'RecipientHeader';

/**
 * The recipient takes all the free width. When it is left out, flex-end keeps the separator and
 * the options button at the end of the row.
 */
const styles = StyleSheet.create({
  row: { ...centeredRow, justifyContent: 'flex-end', borderBottomWidth: 1, borderColor: QM_GRAYSCALE_4, backgroundColor: QM_GRAYSCALE_2 },
  recipient: { ...centeredRow, flex: 1, gap: 10, minHeight: 60, paddingHorizontal: 15 },
  color: { width: 10, height: 24, borderRadius: 3 },
  name: { color: QM_LIGHT_GREEN, ...font.REGULAR, fontSize: 20, textAlign: 'left' },
  separator: { width: 1, height: 30, backgroundColor: QM_GRAYSCALE_4 },
  options: { width: 60, height: 60 },
});
