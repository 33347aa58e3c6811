/*
 * Holds the label and value rows shared by the views for choosing and for watching a download, so
 * that both show storage, headings and level names alike. The storage figures are worked out in a
 * plain function apart from the component that draws them.
 */
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { ERROR, QM_GREEN, QM_ORANGE, QM_WHITE } from '../../core/colors';
import { METADATA, type Storage } from '../../data/drawings/pageContract';
import { centeredRow, font, fontColor, textBaseSize } from '../../ui/styles';

const MEGABYTE = 1_000_000;

/** How full the device's store for the page is; nothing when it doesn't tell. */
export const storageFact = ({ usage = 0, quota = 0 }: Storage = {}) => {
  // A quota of 0 or none at all ends here, which also avoids a division by zero.
  if (!quota) return undefined;
  // Rounded up, while the megabytes are rounded down: 74,200,000 of 100,000,000 bytes reads
  // 74MB/100MB (75%) and is already orange.
  const percent = Math.ceil((usage / quota) * 100);
  const color = percent >= 100 ? ERROR : percent >= 75 ? QM_ORANGE : QM_GREEN;
  return { text: `${Math.floor(usage / MEGABYTE)}MB/${Math.floor(quota / MEGABYTE)}MB (${percent}%)`, color };
};

/**
 * Passing ERROR as the colour also makes the value larger and bold.
 */
export const Fact = ({ label, color = QM_WHITE, children }: { label: string; color?: string; children?: ReactNode }) => (
  <View style={styles.fact}>
    <Text style={styles.label}>{label}</Text>
    <Text style={[styles.value, color === ERROR && styles.alarming, { color }]}>{children}</Text>
  </View>
);

export const StorageFact = ({ storage }: { storage?: Storage }) => {
  const { t } = useTranslation();
  // Undefined when there is no quota, and then React draws no row at all.
  const fact = storageFact(storage);
  return (
    fact && (
      <Fact label={t('common:labels:storage')} color={fact.color}>
        {fact.text}
      </Fact>
    )
  );
};

/** The two headings of the table of zoom levels. */
export const LevelHeadings = ({ second }: { second: string }) => {
  const { t } = useTranslation();
  return (
    <View style={[styles.fact, styles.headings]}>
      <Text style={styles.label}>{t('wb:zoomLevel')}</Text>
      <Text style={styles.label}>{t(second)}</Text>
    </View>
  );
};

/**
 * Returns a function, so the hook runs once per render while the names are looked up inside a
 * loop.
 */
export const useLevelName = () => {
  const { t } = useTranslation();
  return (zoom: string) => (zoom === METADATA ? t('wb:download:metadata') : zoom);
};

const styles = StyleSheet.create({
  fact: { ...centeredRow, flexWrap: 'wrap', justifyContent: 'space-between', columnGap: 16, minHeight: 40, paddingHorizontal: 15 },
  label: { color: fontColor.SECONDARY, ...font.BOLD, fontSize: textBaseSize },
  value: { flexShrink: 1, ...font.REGULAR, fontSize: textBaseSize },
  // This red is dark: it needs large letters.
  alarming: { ...font.BOLD, fontSize: 19 },
  headings: { marginTop: 12, borderBottomWidth: 1, borderColor: '#888' },
});
