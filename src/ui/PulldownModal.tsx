/*
 * Mounts all the modals of its table side by side and makes at most one visible.
 */
import type { Theme } from '../core/themes';
import { ModalKind } from './modalKinds';
import { featureModals } from './modalRegistry';

/**
 * A new kind needs a row here; without one, asking for it shows nothing.
 */
const MODALS = [
  { kind: ModalKind.Tracking, Modal: featureModals.SetTrackingModal },
  { kind: ModalKind.Status, Modal: featureModals.StatusModal },
  { kind: ModalKind.Notes, Modal: featureModals.EditNotesModal },
  { kind: ModalKind.Alias, Modal: featureModals.EditAliasModal },
  { kind: ModalKind.Stream, Modal: featureModals.Stream },
];

/**
 * `modal` may keep its last value while `visible` is false, as both must match.
 */
type Properties = { modal: ModalKind; visible: boolean; theme: Theme; onClose: () => void };

/** The modals that the control centre opens. */
export const PulldownModal = ({ modal, visible, theme, onClose }: Properties) =>
  MODALS.map(({ kind, Modal }) => <Modal key={kind} visible={visible && modal === kind} theme={theme} onRequestClose={onClose} />);
