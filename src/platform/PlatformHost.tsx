import type { ReactNode } from 'react';

/** Drawn last by the root view. The system draws its own dialogs and notices, so there is nothing to add. */
export const PlatformHost = (): ReactNode => null;
