/*
 * Derives two lookups for my department from the store: the permission texts that my roles there
 * grant, and the report types on offer. Both are grouped by kind and are empty as long as nothing
 * is loaded.
 */
import camelCase from 'lodash/camelCase';
import type { SitrepType } from '../reports/slices';
import { createSelector } from '../../store/createSelector';

const SUFFIX = '_permissions';

/** What my roles in my department allow, as lists by kind. */
export const deptPermissions = createSelector(
  [(state) => state.roles.department?.[state.defaultDept], (state) => state.roleDefinitions.department],
  (names = [], definitions = {}) => {
    const lists: Record<string, string[]> = {};
    for (const name of names) {
      for (const [key, granted] of Object.entries(definitions[name] ?? {})) {
        if (!key.endsWith(SUFFIX)) continue;
        const kind = camelCase(key.slice(0, -SUFFIX.length));
        // Several roles may grant the same text; the Set keeps it once, at its first place.
        lists[kind] = [...new Set([...(lists[kind] ?? []), ...(granted ?? [])])];
      }
    }
    return lists;
  },
);

/** The report types of my department, by the kind of form. */
export const activeSitrepTypes = createSelector(
  [(state) => state.depts[state.defaultDept]?.sitrepTypes, (state) => state.sitrepTypes],
  (ofDept, all) => {
    const byForm: Record<string, SitrepType[] | undefined> = {};
    // A list of the department's own is taken as it is, foreign types included. Only when it is
    // missing or empty do all known types count, without the foreign ones.
    const offered = ofDept?.length ? ofDept : Object.values(all).filter(({ isForeign }) => !isForeign);
    for (const type of offered) (byForm[type.form_type ?? ''] ??= []).push(type);
    return byForm;
  },
);
