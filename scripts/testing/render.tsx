import { render } from '@testing-library/react-native';
import type { ReactElement, ReactNode } from 'react';
import { Provider } from 'react-redux';
import { useSelect } from '../../src/store/hooks';
import { AppStore } from '../../src/root/store';
import '../../src/i18n';
import { KeyboardModal } from '../../src/ui/KeyboardModal';
import { BelowModals, ModalHost } from '../../src/ui/ModalWindow';
import { fetchParts } from '../../src/ui/onDemand';

// Tests look at what people see, not at how it came.
beforeAll(() => fetchParts());

const Modal = () => (useSelect((state) => !!state.modalMetadata) ? <KeyboardModal /> : null);

const Root = ({ children }: { children: ReactNode }) => (
  <Provider store={AppStore}>
    <BelowModals>{children}</BelowModals>
    <ModalHost />
    <Modal />
  </Provider>
);

/** Draws a component as the root view does: with the store, and with the windows and the app-wide modal that it opens. */
export const renderScreen = (screen: ReactElement) => render(screen, { wrapper: Root });
