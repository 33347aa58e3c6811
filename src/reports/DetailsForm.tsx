/*
 * Lays out one incident as rows of label and value with its log below, and puts a bar of
 * operations under the scrolling part. It holds no state: facts, callers and log are worked out
 * from the data at each render, and presses go straight back through the callbacks. Whether the
 * incident is saved decides both if the notice stands at the top and if the one button saves or
 * updates. Without enableOperations the bar and the error are both left out.
 */
import { useTranslation } from 'react-i18next';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { QM_WHITE } from '../core/colors';
import { CommonIcons } from '../icons/common';
import { Buttons } from '../ui/Buttons';
import { SvgUri } from '../ui/SvgUri';
import { TALK_TOP } from '../ui/talkButton';
import { Touch } from '../ui/Touch';
import { centeredRow, font, fontColor, textBaseSize, touchTarget } from '../ui/styles';
import { callersOf, factsOf, logOf, type GmsIncident } from './incident';
import { InfoCard } from './InfoCard';

type Properties = {
  data: GmsIncident;
  saved: boolean;
  /** It can be saved, brought up to date and put on the map. */
  enableOperations: boolean;
  /**
   * State of the checkbox, which is drawn only when canShowOnMap is true as well.
   */
  mappable: boolean;
  canShowOnMap: boolean;
  /**
   * Empty when nothing has failed; shown only together with the operations.
   */
  error: string;
  onSave: () => void;
  onUpdate: () => void;
  onShowMap: () => void;
};

/** All that is known of an incident. */
export const DetailsForm = ({ data, saved, enableOperations, mappable, canShowOnMap, error, onSave, onUpdate, onShowMap }: Properties) => {
  const { t } = useTranslation();
  // Chosen in either case, but put on the screen only for a saved incident.
  const notice = enableOperations ? 'common:labels:gmsManualUpdateNotice' : 'common:labels:gmsManualUpdateNoticeReadonly';
  // Log lines are keyed by their index, so equal labels do no harm here. The rows above are keyed
  // by label, so labels have to differ across factsOf and callersOf taken together.
  const log = logOf(data);
  return (
    <>
      {saved && <InfoCard>{t(notice)}</InfoCard>}
      <ScrollView style={styles.scroll} contentContainerStyle={styles.content}>
        {[...factsOf(data), ...callersOf(data)].map(({ label, value }) => (
          <View key={label} style={styles.fact}>
            <Text style={styles.label}>{label}</Text>
            <Text selectable style={styles.value}>
              {value}
            </Text>
          </View>
        ))}
        {log.length > 0 && (
          <View style={styles.log}>
            {log.map(({ label, value }, index) => (
              <Text key={index} selectable style={styles.line}>
                <Text style={styles.time}>{label}</Text> {value}
              </Text>
            ))}
          </View>
        )}
      </ScrollView>
      {enableOperations && (
        <>
          {error ? <InfoCard isUrgent>{error}</InfoCard> : null}
          <View style={styles.bar}>
            {canShowOnMap && (
              <Touch role="checkbox" aria-checked={mappable} onPress={onShowMap} style={styles.check}>
                <SvgUri width={24} height={24} svgXmlData={mappable ? CommonIcons.checkboxChecked() : CommonIcons.checkbox()} />
                <Text style={styles.value}>{t('common:actions:showOnMap')}</Text>
              </Touch>
            )}
            <View style={styles.action}>
              <Buttons.Default title={t(saved ? 'common:actions:update' : 'common:actions:save')} onPress={saved ? onUpdate : onSave} />
            </View>
          </View>
        </>
      )}
    </>
  );
};

const EDGE = 'rgba(255,255,255,0.3)';
/**
 * Spread first in the styles that use it, so that whatever follows it there, such as the font,
 * wins.
 */
const text = { color: QM_WHITE, fontSize: textBaseSize };

const styles = StyleSheet.create({
  scroll: { flex: 1 },
  content: { padding: 10, paddingBottom: TALK_TOP.tab, gap: 10 },
  fact: { gap: 2 },
  label: { color: fontColor.HEADING, ...font.BOLD, fontSize: 14 },
  value: { ...text, flexShrink: 1, ...font.REGULAR },
  log: { gap: 8, paddingTop: 12, borderTopWidth: 1, borderColor: EDGE },
  line: { ...text, ...font.REGULAR },
  time: { ...font.BOLD },
  bar: { ...centeredRow, gap: 12, paddingHorizontal: 10, borderTopWidth: 1, borderColor: EDGE },
  check: { ...centeredRow, ...touchTarget, flexDirection: 'row', flexShrink: 1, gap: 10 },
  action: { marginStart: 'auto' },
});
