import { isRecord } from '@/platform/is-record';
import { textOrEmpty } from '@/platform/read-value';
import type { Condition } from './condition';
import { CONDITIONS } from './conditions';

type Conditions = typeof CONDITIONS;
export type FilterField = keyof Conditions;

/** A filter for lists in memory: a value for each of the `CONDITIONS`. Requests to the service have their own parameters. */
export type ProspectAdvancedFilter = { [Field in FilterField]: Conditions[Field]['emptyValue'] };

/** The conditions with their fields, in the order of the dialog. */
export const ALL_CONDITIONS = Object.entries(CONDITIONS) as [FilterField, Condition][];

export const buildFilter = (
  valueOf: (condition: Condition, field: FilterField) => unknown,
): ProspectAdvancedFilter =>
  Object.fromEntries(
    ALL_CONDITIONS.map(([field, condition]) => [field, valueOf(condition, field)]),
  ) as ProspectAdvancedFilter;

export const EMPTY_PROSPECT_ADVANCED_FILTER: ProspectAdvancedFilter = buildFilter(
  ({ emptyValue }) => emptyValue,
);

/** Completes a filter stored on the device. Older versions lack some conditions, and store a range of days in two fields. */
export const completeFilter = (stored: Readonly<Record<string, unknown>>): ProspectAdvancedFilter =>
  buildFilter(({ control, emptyValue }, field) => {
    const [from, to] = [stored[`${field}From`], stored[`${field}To`]].map(textOrEmpty);
    return stored[field] ?? (control === 'days' ? { from, to } : emptyValue);
  });

/** Whether a condition has a value; for a range, a start or an end. */
export function isSet(value: unknown): boolean {
  if (typeof value === 'string') return value.trim() !== '';
  if (Array.isArray(value)) return value.length > 0;
  return isRecord(value) ? Object.values(value).some(isSet) : Boolean(value);
}

/** The active conditions with their values. */
export const activeConditions = (filter: ProspectAdvancedFilter) =>
  ALL_CONDITIONS.flatMap(([field, condition]) => {
    const value = filter[field];
    return isSet(value) ? [{ condition, value }] : [];
  });

export const isProspectAdvancedFilterActive = (filter: ProspectAdvancedFilter): boolean =>
  activeConditions(filter).length > 0;

/** Compares two values of a condition, ignoring the order of options. */
export const sameValues = (a: unknown, b: unknown): boolean =>
  Array.isArray(a) && Array.isArray(b)
    ? a.length === b.length && a.every((option) => b.includes(option))
    : JSON.stringify(a) === JSON.stringify(b);

export const isSameProspectAdvancedFilter = (a: ProspectAdvancedFilter, b: ProspectAdvancedFilter): boolean =>
  ALL_CONDITIONS.every(([field]) => sameValues(a[field], b[field]));
