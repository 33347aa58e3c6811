import type { State } from '../../store/access';

/** Nobody hears what is said over a simulated service, so whoever holds the button has to know. */
export const isPttSimulated = ({ pushToTalk: { configuration }, settings }: State) =>
  !!configuration &&
  settings.external_integrations?.[configuration.type]?.some(({ id, extra }) => id === configuration.integration && extra?.simulated) ===
    true;
