/*
 * Shows the caller data held by one object of the store, under a header with the object's name.
 * The modal looks the object up by the id in context, and an inner component turns its data into
 * rows, so that the hooks for units and rows run only when there is data. If the object or its
 * data is missing, just the header with its close button is left.
 */
import { useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, StyleSheet, View } from 'react-native';
import { QM_GREEN, QM_WHITE } from '../core/colors';
import { FileIcons } from '../icons/files';
import { scrollsByKeys } from '../platform/focus';
import { MiddleText } from '../platform/middleText';
import { useSelect } from '../store/hooks';
import { CloseButton } from '../ui/CloseButton';
import { InformationBlock } from '../ui/InformationBlock';
import { ModalWindow } from '../ui/ModalWindow';
import { SvgUri } from '../ui/SvgUri';
import { useRowsClearOfTalk } from '../ui/talkButton';
import { centeredRow, font } from '../ui/styles';
import { additionalRows, basicRows, type CallerData } from './callerRows';

type Properties = {
  /** The object that holds what is known of the caller. */
  context: string;
  visible: boolean;
  onRequestClose?: () => void;
};

const Caller = ({ data }: { data: CallerData }) => {
  const { t } = useTranslation();
  // Undefined when the own user is not in the store yet; basicRows is then called without units.
  const units = useSelect(({ users, me }) => users[me]?.prefUnits);
  // Worked out again when the data or the preferred units change, not at each render.
  const basic = useMemo(() => basicRows(data, units), [data, units]);
  // Undefined leaves out the second block together with its header.
  const additional = useMemo(() => (data.additional_data ? additionalRows(data.additional_data) : undefined), [data]);
  // The scroll view's padding comes from a hook called within the markup, so no early return may
  // be put before this point.
  return (
    <ScrollView contentContainerStyle={useRowsClearOfTalk()} {...scrollsByKeys}>
      <InformationBlock header={t('wb:basicInformation')} data={basic} />
      {additional && <InformationBlock header={t('wb:additionalInformation')} data={additional} />}
    </ScrollView>
  );
};

/** What is known of somebody who has called for help. */
export const RapidSOSModal = ({ context, visible, onRequestClose }: Properties) => {
  // Selected from the store, so the modal follows changes of the object while it is open.
  const object = useSelect(({ objects }) => objects.get(context));
  // Also the accessibility label of the window, which is empty while the object is unknown.
  const name = object?.name ?? '';
  const data: CallerData | undefined = object?.rapidsos_data;
  return (
    <ModalWindow visible={visible} onRequestClose={onRequestClose} accessibilityLabel={name}>
      <View style={styles.header}>
        <SvgUri width={28} height={32} svgXmlData={FileIcons.rapidSOS()} />
        <View style={styles.name}>
          <MiddleText role="heading" style={styles.title}>
            {name}
          </MiddleText>
        </View>
        <CloseButton color={QM_GREEN} size={28} onPress={onRequestClose} />
      </View>
      {data && <Caller data={data} />}
    </ModalWindow>
  );
};

const styles = StyleSheet.create({
  header: { ...centeredRow, gap: 12, minHeight: 58, paddingHorizontal: 10 },
  name: { flex: 1 },
  title: { color: QM_WHITE, ...font.BOLD, fontSize: 18 },
});
