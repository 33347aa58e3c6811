import { AffiliationResourceList } from './AffiliationResourceList';
import { GroupOptions } from './GroupOptions';
import { PromptButtons } from './PromptButtons';
import { PulldownModal } from './PulldownModal';
import { SelectModal } from './SelectModal';
import { featureModals } from './modalRegistry';

/** The modals that screens own, by name. */
export const Modals = {
  ...featureModals,
  AffiliationOptions: AffiliationResourceList,
  GroupOptions,
  PromptButtons,
  PullDownModal: PulldownModal,
  SelectModal,
};
