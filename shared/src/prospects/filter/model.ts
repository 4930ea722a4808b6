import type { Condition } from './condition';
import { CONDITIONS } from './conditions';

type Conditions = typeof CONDITIONS;
export type FilterField = keyof Conditions;

/** A filter for lists in memory: a value for each of the `CONDITIONS`. Requests to the service have their own parameters. */
export type ProspectAdvancedFilter = { [Field in FilterField]: Conditions[Field]['emptyValue'] };

/** The conditions with their fields, in the order of the dialog. */
export const ALL_CONDITIONS = Object.entries(CONDITIONS) as [FilterField, Condition][];

/** Builds a filter field by field. All filters have the same order of fields, because some comparisons use JSON. */
export const buildFilter = (
  valueOf: (condition: Condition, field: FilterField) => unknown,
): ProspectAdvancedFilter =>
  Object.fromEntries(
    ALL_CONDITIONS.map(([field, condition]) => [field, valueOf(condition, field)]),
  ) as ProspectAdvancedFilter;

/** Do not modify it; edit a copy. */
export const EMPTY_PROSPECT_ADVANCED_FILTER: ProspectAdvancedFilter = buildFilter(
  ({ emptyValue }) => emptyValue,
);

export const isSet = (value: unknown): boolean =>
  typeof value === 'string' ? value.trim() !== '' : Array.isArray(value) ? value.length > 0 : Boolean(value);

export const isProspectAdvancedFilterActive = (filter: ProspectAdvancedFilter): boolean =>
  Object.values(filter).some(isSet);

/** The active conditions with their values. */
export const activeConditions = (filter: ProspectAdvancedFilter) =>
  ALL_CONDITIONS.flatMap(([field, condition]) => {
    const value = filter[field];
    return isSet(value) ? [{ field, condition, value }] : [];
  });

/** Names of the active conditions, for counting them. Both ends of a range are one: "discovered". */
export const activeConditionNames = (filter: ProspectAdvancedFilter): string[] => [
  ...new Set(activeConditions(filter).map(({ field }) => field.replace(/(?:From|To)$/, ''))),
];

/** Compares two lists, ignoring the order. */
export const sameValues = (a: readonly unknown[], b: readonly unknown[]): boolean =>
  a.length === b.length && a.every((value) => b.includes(value));

export const isSameProspectAdvancedFilter = (a: ProspectAdvancedFilter, b: ProspectAdvancedFilter): boolean =>
  ALL_CONDITIONS.every(([field]) => {
    const [one, other] = [a[field], b[field]];
    return Array.isArray(one) && Array.isArray(other) ? sameValues(one, other) : one === other;
  });

export const cloneProspectAdvancedFilter = (filter: ProspectAdvancedFilter): ProspectAdvancedFilter =>
  structuredClone(filter);
