import { i18n } from '../../i18n';

/** What somebody is in a set, in words: the icons differ by little more than their colour. */
export const affiliationName = (affiliation = 'none') => i18n.t(`memberManager:affiliations:${affiliation}`, { defaultValue: affiliation });
