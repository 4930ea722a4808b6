import { isRecord } from '@/platform/is-record';
import type { ProspectFilterCriteria } from '../data/tag';
import {
  activeConditions,
  buildFilter,
  isProspectAdvancedFilterActive,
  isSet,
  type ProspectAdvancedFilter,
} from './model';

/** Reads a filter saved at the service; invalid conditions are dropped. */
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

/** Converts a filter to save it. Leaves out conditions that cannot be saved; `unsavableConditionsNote` names them. */
export const frontendFilterCriteriaToApi = (filter: ProspectAdvancedFilter): ProspectFilterCriteria =>
  Object.fromEntries(
    activeConditions(filter)
      .flatMap(({ condition: { saved }, value }) => Object.entries(saved?.write(value) ?? {}))
      .filter(([, stored]) => isSet(stored)),
  );
