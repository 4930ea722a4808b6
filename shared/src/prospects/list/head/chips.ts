import { toggleItem } from '@/platform/toggle-item';
import { countryFlagNameMap, collectCountryOptions, type FilterOption } from '../../data/countries';
import { collectEmployeeSizeOptions } from '../../filter/apply';
import {
  conditionsOf,
  CONTACT_CHANNEL_FILTER_OPTIONS,
  PRIORITY_FILTER_OPTIONS,
  UNGROUPED_SEA_FILTER_ID,
  type ProspectAdvancedFilter,
} from '../../filter/model';
import type { FilterSources } from '../../filter/props';
import { filterCompanyAssignableTags } from '../../rules/tags';

/** Conditions that can be edited as chips above the list. */

type ListField =
  | 'countryCodes'
  | 'employeeSizes'
  | 'priorities'
  | 'tagIds'
  | 'seaGroupIds'
  | 'contactChannels';

interface ChipBase {
  label: string;
  /** Visible in a wide list even if inactive. */
  isPrimary?: true;
}
export type FilterChip = ChipBase &
  (
    | { kind: 'toggle'; field: 'hasVerifiedEmail' }
    | { kind: 'text'; field: 'industryKeyword' }
    | { kind: 'choices'; field: ListField; isNumber?: true; options: (sources: FilterSources) => Options }
  );
type Options = readonly FilterOption[];

const named = (entries: readonly { id: number; name: string }[] = []): Options =>
  entries.map(({ id, name }) => ({ value: String(id), label: name }));

export const FILTER_CHIPS: readonly FilterChip[] = [
  { kind: 'toggle', field: 'hasVerifiedEmail', label: '有已验证邮箱', isPrimary: true },
  { kind: 'text', field: 'industryKeyword', label: '产业' },
  {
    kind: 'choices',
    field: 'countryCodes',
    label: '国家',
    isPrimary: true,
    options: ({ filterOptionCompanies = [] }) => collectCountryOptions(filterOptionCompanies),
  },
  {
    kind: 'choices',
    field: 'employeeSizes',
    label: '企业规模',
    options: ({ filterOptionCompanies = [] }) => collectEmployeeSizeOptions(filterOptionCompanies),
  },
  {
    kind: 'choices',
    field: 'priorities',
    label: '跟进等级',
    isPrimary: true,
    options: () => PRIORITY_FILTER_OPTIONS,
  },
  {
    kind: 'choices',
    field: 'tagIds',
    label: '标签',
    isNumber: true,
    // Saved filters are never assigned to companies.
    options: ({ availableTags = [] }) => named(filterCompanyAssignableTags(availableTags)),
  },
  {
    kind: 'choices',
    field: 'seaGroupIds',
    label: '分组',
    isNumber: true,
    options: ({ seaGroups = [] }) => named([{ id: UNGROUPED_SEA_FILTER_ID, name: '未分组' }, ...seaGroups]),
  },
  {
    kind: 'choices',
    field: 'contactChannels',
    label: '联系方式',
    options: () => CONTACT_CHANNEL_FILTER_OPTIONS,
  },
];

/** Returns the chip's text for the active filter; empty if the condition is inactive. */
export function chipValue(chip: FilterChip, filter: ProspectAdvancedFilter, sources: FilterSources): string {
  if (chip.kind === 'toggle') return filter[chip.field] ? '只看有的' : '';
  if (chip.kind === 'text') return filter[chip.field].trim();
  const chosen = filter[chip.field].map(String);
  if (!chosen.length) return '';
  if (chip.field === 'countryCodes')
    return chosen.map((code) => countryFlagNameMap[code] ?? code.toUpperCase()).join(' · ');
  const labels = new Map(chip.options(sources).map(({ value, label }) => [value, label]));
  return chosen.map((value) => labels.get(value) ?? value).join(' · ');
}

/** Returns the filter without the chip's condition. */
export const withoutChip = (filter: ProspectAdvancedFilter, { kind, field }: FilterChip) => ({
  ...filter,
  [field]: kind === 'toggle' ? false : kind === 'text' ? '' : [],
});

/** Returns the filter with one option added or removed. */
export function toggleChoice(
  filter: ProspectAdvancedFilter,
  chip: FilterChip & { kind: 'choices' },
  option: string,
): ProspectAdvancedFilter {
  const value = chip.isNumber ? Number(option) : option;
  const chosen: readonly (string | number)[] = filter[chip.field];
  const next = toggleItem(chosen, value);
  return { ...filter, [chip.field]: next };
}

/** Counts active conditions without a chip in a wide list. */
export function hiddenConditions(filter: ProspectAdvancedFilter): number {
  const shown: readonly string[] = FILTER_CHIPS.flatMap(({ isPrimary, field }) => (isPrimary ? field : []));
  return conditionsOf(filter).filter((field) => !shown.includes(field)).length;
}
