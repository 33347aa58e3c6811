/*
 * Loads a stored file in pieces and shows it inside the common viewer window. Content passes from
 * the spinner to PdfView, or to a failure, as useStoredFile reports; PdfView can still send it to
 * the failure later by calling onBroken.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { QM_LIGHT_GREEN } from '../core/colors';
import { Files } from '../platform/files';
import { useStoredFile } from '../ui/media/useStoredFile';
import { Progress } from '../ui/Progress';
import { Spinner } from '../ui/Spinner';
import { absMiddle } from '../ui/styles';
import { PdfFailure } from './PdfFailure';
import { PdfView } from './PdfView';
import { ViewerWindow } from './ViewerWindow';

const Content = ({ jid }: { jid: string }) => {
  const { file, failure, retry } = useStoredFile(jid, Files.toPieces);
  /** A changed file is tried anew. */
  const [broken, setBroken] = useState<typeof file>();
  // The order matters: a failure that can be retried offers that first, and only one without a
  // retry is shown as final.
  if (retry) return <Progress failed onRetry={retry} />;
  if (failure || (file && broken === file)) return <PdfFailure reason={failure} />;
  if (file) return <PdfView file={file} onBroken={() => setBroken(file)} />;
  return <Spinner color={QM_LIGHT_GREEN} style={styles.waiting} />;
};

/** Shows a stored PDF file in the app itself. */
export const PdfViewer = ({ jid, onRequestClose }: { jid: string; onRequestClose: () => void }) => (
  <ViewerWindow jid={jid} noun="common:labels:pdf" onClose={onRequestClose}>
    <View style={styles.area}>
      <Content jid={jid} />
    </View>
  </ViewerWindow>
);

const styles = StyleSheet.create({ area: { flex: 1 }, waiting: { ...absMiddle } });
