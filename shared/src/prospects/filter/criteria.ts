import { isRecord } from '@/platform/is-record';
import type { ProspectFilterCriteria } from '../data/tag';
import {
  activeConditions,
  buildFilter,
  isProspectAdvancedFilterActive,
  isSet,
  type ProspectAdvancedFilter,
} from './model';

/** Converts between filters and the saved filters of the service. */

/** Reads a saved filter; invalid conditions are dropped. */
export function apiFilterCriteriaToFrontend(criteria: unknown): ProspectAdvancedFilter {
  const fields = isRecord(criteria) ? criteria : {};
  return buildFilter(({ emptyValue, saved }) => (saved ? saved.read(fields) : emptyValue));
}

/**
 * Whether a saved filter has conditions, but none that this version can read. It must match no company: an empty filter matches
 * all of them, also for batch actions.
 */
export const isUnreadable = (criteria: unknown): boolean =>
  isRecord(criteria) &&
  Object.values(criteria).some(isSet) &&
  !isProspectAdvancedFilterActive(apiFilterCriteriaToFrontend(criteria));

/** Returns only active conditions, without those that cannot be saved; the dialog must say so. */
export const frontendFilterCriteriaToApi = (filter: ProspectAdvancedFilter): ProspectFilterCriteria =>
  Object.fromEntries(
    activeConditions(filter)
      .flatMap(({ condition: { saved }, value }) => Object.entries(saved?.write(value) ?? {}))
      .filter(([, stored]) => isSet(stored)),
  );
