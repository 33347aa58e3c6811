import { useTranslation } from 'react-i18next';
import { ScrollView, StyleSheet, Text } from 'react-native';
import { KINDS, type Kind } from '../../data/drawings/kinds';
import { getFeatureTypeIcon } from '../../icons/choice';
import { centeredRow, font } from '../../ui/styles';
import { SvgUri } from '../../ui/SvgUri';
import { Touch } from '../../ui/Touch';

export type ToolbarKind = 'map' | 'whiteboard';

const TOOLS = Object.entries<Kind>(KINDS).filter(([, { name, made }]) => name && made);

/** The list of drawing tools. */
export const AnnotationPicker = ({ type, onToolChange }: { type: ToolbarKind; onToolChange: (tool: string) => void }) => {
  const { t } = useTranslation();
  const tools = TOOLS.filter(([, { isOnlyOnMaps }]) => type === 'map' || !isOnlyOnMaps);
  return (
    <ScrollView style={styles.list}>
      {tools.map(([tool, { name }]) => (
        <Touch key={tool} style={styles.tool} onPress={() => onToolChange(tool)}>
          <SvgUri width={24} height={24} svgXmlData={getFeatureTypeIcon(tool)} />
          <Text style={styles.label}>{t(name)}</Text>
        </Touch>
      ))}
    </ScrollView>
  );
};

const styles = StyleSheet.create({
  // The names on the map below would mix with these.
  list: { flexGrow: 0, flexShrink: 1, backgroundColor: 'rgba(0,0,0,0.6)' },
  tool: { ...centeredRow, gap: 8, minHeight: 48, paddingHorizontal: 16 },
  label: { color: 'white', ...font.REGULAR, fontSize: 20 },
});
