/*
 * Draws the small signs below an object's name and the bar that shows its download. Badges takes
 * nearly everything from the row it is given and asks the store only for the report status,
 * through statusOf. DownloadBar looks up its state in the store under the row's nodeId. A sign
 * whose data is missing is left out, so a plain file gets an empty line.
 */
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { ERROR, QM_ORANGE, QM_WHITE } from '../core/colors';
import { isSharedIn } from '../data/files/sharing';
import { DownloadState } from '../data/transfers/downloadService';
import { CommonIcons } from '../icons/common';
import type { State } from '../store/access';
import { useSelect } from '../store/hooks';
import { FontIcon } from '../ui/FontIcon';
import { SvgUri } from '../ui/SvgUri';
import { centeredRow, font } from '../ui/styles';
import type { Row } from './folder';

/**
 * A report type or status that the store does not know gives undefined rather than an error, and
 * Badges then draws no status sign.
 */
export const statusOf = ({ sitrepTypes }: State, { sitreptype, sitrep_status }: Row) =>
  sitrepTypes[sitreptype ?? '']?.statuses?.[sitrep_status ?? ''];

/** What is to be told of a file that the others do not have as it is here. */
export const unsentText = ({ pending, refused }: Row) => (refused === undefined ? pending && 'mobile:uploadPending' : 'chat:state:failed');

/**
 * The label speaks for an icon that has no text; the status sign in Badges does without it, as it
 * shows its own label.
 */
const Badge = ({ label, children }: { label: string; children: ReactNode }) => (
  <View role="img" aria-label={label} style={styles.badge}>
    {children}
  </View>
);

type BadgeProps = {
  file: Row;
  /**
   * Colours the texts, and the map marker too when the row is new, since an orange marker would
   * not stand out there.
   */
  color: string;
  /** The row is orange itself. */
  isNew: boolean;
};

/** Tells how an object stands, in small signs below its name. */
export const Badges = ({ file, color, isNew }: BadgeProps) => {
  const { t } = useTranslation();
  const status = useSelect((state) => statusOf(state, file));
  const { permissions = {}, latitude, longitude, mappable, min_required_clearance_level: clearance } = file;
  const unsent = unsentText(file);
  // Both booleans draw a sign: true the shared-with-me icon, false the share icon. Testing for
  // truth alone would lose the second.
  const sharedIn = isSharedIn(file);
  const shareColor = 'objects.change_object' in permissions ? undefined : 'grey';
  return (
    <View style={styles.line}>
      {typeof sharedIn === 'boolean' && (
        <Badge label={t('common:actions:shared')}>
          <SvgUri
            width={18}
            height={18}
            svgXmlData={sharedIn ? CommonIcons.sharedWithMeIcon(shareColor) : CommonIcons.shareIcon(shareColor)}
          />
        </Badge>
      )}
      {!!clearance && (
        <Badge label={`${t('common:labels:clearanceLevel')} ${clearance}`}>
          <SvgUri width={22} height={17} svgXmlData={CommonIcons.clearanceIcon()} />
        </Badge>
      )}
      {unsent && <Text style={[styles.pending, { color }]}>{t(unsent)}</Text>}
      {!!latitude && !!longitude && (
        <Badge label={t('common:tooltips:map')}>
          <FontIcon name="map-marker" size={17} color={mappable && !isNew ? QM_ORANGE : color} style={isNew && !mappable && styles.faint} />
        </Badge>
      )}
      {status && (
        <View style={styles.badge}>
          <FontIcon name="square" size={17} color={status.color} />
          <Text style={[styles.status, { color }]}>{status.label}</Text>
        </View>
      )}
    </View>
  );
};

const { ERROR: FAILED, IN_PROGRESS, COMPLETED } = DownloadState;
/**
 * A state without an entry falls back to QM_WHITE, which is also the colour of the track, so only
 * the border is seen.
 */
const BAR_COLORS: Record<number, string | undefined> = { [FAILED]: ERROR, [IN_PROGRESS]: QM_ORANGE };

/** How far the object's download is, over the lower end of its icon. */
export const DownloadBar = ({ file: { nodeId } }: { file: Row }) => {
  const download = useSelect(({ downloads }) => downloads.details[nodeId]);
  // A failed download keeps its bar, in the ERROR colour; one that is complete or was never begun
  // has none. Progress is a percentage: 40 fills 40% of the track.
  if (!download || download.state === COMPLETED) return null;
  const { progress, state } = download;
  return (
    <View role="progressbar" aria-valuenow={progress} aria-valuemin={0} aria-valuemax={100} style={styles.track}>
      <View style={{ width: `${progress}%`, height: '100%', backgroundColor: BAR_COLORS[state] ?? QM_WHITE }} />
    </View>
  );
};

const styles = StyleSheet.create({
  line: centeredRow,
  faint: { opacity: 0.5 },
  badge: { ...centeredRow, gap: 5, marginEnd: 10 },
  pending: { marginEnd: 10, ...font.ITALIC, fontSize: 14 },
  status: { ...font.BOLD, fontSize: 12 },
  track: {
    position: 'absolute',
    bottom: 2,
    start: 6,
    width: 46,
    height: 7,
    overflow: 'hidden',
    borderWidth: 1,
    borderRadius: 5,
    borderColor: '#000',
    backgroundColor: QM_WHITE,
  },
});
