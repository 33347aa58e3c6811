import { useTranslation } from 'react-i18next';
import { ScrollView, StyleSheet, Text } from 'react-native';
import { QM_LIGHT_GREEN } from '../../core/colors';
import { TOOL_TYPE } from '../../data/drawings/tools';
import { drawingToolIcons } from '../../icons/drawingTools';
import { MapToolIcons } from '../../icons/mapTools';
import { centeredRow, font } from '../../ui/styles';
import { SvgUri } from '../../ui/SvgUri';
import { Touch } from '../../ui/Touch';

export type ToolbarKind = 'map' | 'whiteboard';

/** In the order in which they are offered. */
const TOOLS = [
  { label: 'wb:freehand', tool: TOOL_TYPE.PEN, icon: drawingToolIcons.freehand },
  { label: 'wb:line', tool: TOOL_TYPE.LINE_STRING, icon: drawingToolIcons.line },
  { label: 'wb:circle', tool: TOOL_TYPE.CIRCLE, icon: drawingToolIcons.circle },
  { label: 'wb:rectangle', tool: TOOL_TYPE.RECT, icon: drawingToolIcons.rectangle },
  { label: 'wb:text', tool: TOOL_TYPE.TEXT, icon: drawingToolIcons.text },
  { label: 'wb:measurement', tool: TOOL_TYPE.MEASURE, icon: MapToolIcons.measurementIcon },
  { label: 'wb:searchGrid', tool: TOOL_TYPE.GRID, icon: (color: string) => MapToolIcons.gridIcon(20, color) },
  { label: 'wb:orientedBox', tool: TOOL_TYPE.QVBX, icon: () => MapToolIcons.orientedBoxIcon() },
] as const;

/** The icon of a drawing tool; nothing for another one. */
export const toolIcon = (name: string) => TOOLS.find(({ tool }) => tool === name)?.icon(QM_LIGHT_GREEN);
/** The key of its name. */
export const toolLabel = (name: string) => TOOLS.find(({ tool }) => tool === name)?.label;

/** The list of drawing tools. */
export const AnnotationPicker = ({ type, onToolChange }: { type: ToolbarKind; onToolChange: (tool: string) => void }) => {
  const { t } = useTranslation();
  // A picture has no metres.
  const tools = TOOLS.filter(({ tool }) => type === 'map' || tool !== TOOL_TYPE.MEASURE);
  return (
    <ScrollView style={styles.list}>
      {tools.map(({ label, tool, icon }) => (
        <Touch key={tool} style={styles.tool} onPress={() => onToolChange(tool)}>
          <SvgUri width={24} height={24} svgXmlData={icon(QM_LIGHT_GREEN)} />
          <Text style={styles.label}>{t(label)}</Text>
        </Touch>
      ))}
    </ScrollView>
  );
};

const styles = StyleSheet.create({
  // The names on the map below would mix with these.
  list: { flexGrow: 0, flexShrink: 1, backgroundColor: 'rgba(0,0,0,0.6)' },
  tool: { ...centeredRow, gap: 8, minHeight: 48, paddingHorizontal: 16 },
  label: { color: 'white', fontFamily: font.REGULAR, fontSize: 20 },
});
