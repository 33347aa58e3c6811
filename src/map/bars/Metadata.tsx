import isEqual from 'lodash/isEqual';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { QM_GREEN } from '../../core/colors';
import { CommonIcons } from '../../icons/common';
import { useSelect } from '../../store/hooks';
import { CloseButton } from '../../ui/CloseButton';
import { ModalWindow } from '../../ui/ModalWindow';
import { centeredRow, font } from '../../ui/styles';
import { SvgUri } from '../../ui/SvgUri';
import { describe, type MetadataInfo } from './metadataInfo';
import { PreparedData } from './PreparedData';

type MetadataProps = { visible?: boolean; onRequestClose: () => void; metadataInfo?: MetadataInfo };

/** All that is known of something on the map. */
export const Metadata = ({ visible = false, onRequestClose, metadataInfo }: MetadataProps) => {
  const { t } = useTranslation();
  const color = useSelect(({ theme }) => theme.textColor.HEADING);
  const { data, label, isAttributes } = useSelect((state) => describe(state, metadataInfo?.features[0]), isEqual);
  const title = t(isAttributes ? 'common:labels:attributes' : 'wb:metadata');
  return (
    <ModalWindow visible={visible} onRequestClose={onRequestClose} accessibilityLabel={title}>
      <View style={styles.header}>
        <SvgUri width={30} height={30} svgXmlData={CommonIcons.properties()} />
        <Text role="heading" style={[styles.title, { color }]}>
          {title}
        </Text>
        <CloseButton color={QM_GREEN} size={20} onPress={onRequestClose} />
      </View>
      <PreparedData data={data} label={label} />
    </ModalWindow>
  );
};

const styles = StyleSheet.create({
  header: { ...centeredRow, gap: 10, minHeight: 58, paddingStart: 14, paddingEnd: 6 },
  title: { flex: 1, fontFamily: font.BOLD, fontSize: 20 },
});
