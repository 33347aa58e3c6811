import { mapValues } from '../../core/utils';
import type { ExternalIntegration } from './slices';

export type Integrations = Record<string, ExternalIntegration[]>;
/** Type → integration → what it holds for one department. */
type DepartmentData = Record<string, Record<string, object>>;

/** Lays what a department has set up for outside services over what the server says of them. */
export const mergeIntegrations = (given: Integrations | undefined, own: DepartmentData = {}): Integrations | undefined =>
  given &&
  mapValues(given, (list, type) =>
    list.map((integration) => {
      const data = own[type]?.[integration.id];
      return data ? { ...integration, extra: { ...integration.extra, ...data } } : integration;
    }),
  );
