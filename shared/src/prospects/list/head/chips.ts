import { toggleItem } from '@/platform/toggle-item';
import type { FilterOption } from '../../data/countries';
import type { Condition } from '../../filter/condition';
import {
  ALL_CONDITIONS,
  activeConditions,
  type FilterField,
  type ProspectAdvancedFilter,
} from '../../filter/model';
import { UNGROUPED_SEA_FILTER_ID } from '../../filter/options';
import type { FilterSources } from '../../filter/props';

/** A condition that can be edited as a chip above the list. */
export interface FilterChip {
  field: FilterField;
  label: string;
  isPrimary: boolean;
  condition: Condition;
}

export const FILTER_CHIPS: readonly FilterChip[] = ALL_CONDITIONS.flatMap(([field, condition]) =>
  condition.chip ? [{ field, condition, chip: condition.chip }] : [],
)
  .toSorted((a, b) => a.chip.rank - b.chip.rank)
  .map(({ field, condition, chip: { label = condition.part ?? condition.title, isPrimary = false } }) => ({
    field,
    condition,
    label,
    isPrimary,
  }));

/** The chip's options, "未分组" first. */
export const chipOptions = ({ condition }: FilterChip, sources: FilterSources): readonly FilterOption[] =>
  (condition.options?.(sources) ?? [])
    .toSorted(
      (a, b) => Number(b.value === UNGROUPED_SEA_FILTER_ID) - Number(a.value === UNGROUPED_SEA_FILTER_ID),
    )
    .map(({ value, label }) => ({ value: String(value), label }));

/** Returns the chip's text for the active filter; empty if the condition is inactive. */
export function chipValue(chip: FilterChip, filter: ProspectAdvancedFilter, sources: FilterSources): string {
  const value = filter[chip.field];
  if (typeof value === 'boolean') return value ? '只看有的' : '';
  if (typeof value === 'string') return value.trim();
  if (!Array.isArray(value) || !value.length) return '';
  const labels = new Map(chipOptions(chip, sources).map((option) => [option.value, option.label]));
  const { labelOf } = chip.condition;
  return value
    .map(String)
    .map((chosen) => labels.get(chosen) ?? labelOf?.(chosen) ?? chosen)
    .join(' · ');
}

/** Returns the filter without the chip's condition. */
export const withoutChip = (
  filter: ProspectAdvancedFilter,
  { field, condition }: FilterChip,
): ProspectAdvancedFilter => ({ ...filter, [field]: condition.emptyValue });

/** Returns the filter with one option added or removed. */
export function toggleChoice(
  filter: ProspectAdvancedFilter,
  { field, condition }: FilterChip,
  sources: FilterSources,
  option: string,
): ProspectAdvancedFilter {
  const chosen = condition.options?.(sources).find(({ value }) => String(value) === option)?.value;
  const values = filter[field];
  if (chosen === undefined || !Array.isArray(values)) return filter;
  return { ...filter, [field]: toggleItem<string | number>(values, chosen) };
}

/** Counts active conditions without a chip in a wide list. */
export const hiddenConditions = (filter: ProspectAdvancedFilter): number =>
  activeConditions(filter).filter(({ condition }) => !condition.chip?.isPrimary).length;
