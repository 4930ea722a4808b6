import { countryCodeToEmoji, getCountryDisplayName, type FilterOption } from '../data/countries';
import { PRIORITY_FILTER_OPTIONS, UNGROUPED_SEA_FILTER_ID, type ProspectAdvancedFilter } from './model';

const only = <Value>(values: readonly Value[]): Value | undefined =>
  values.length === 1 ? values[0] : undefined;

function countryName(code: string, countries: readonly FilterOption[]): string {
  const label = countries.find(({ value }) => value === code)?.label ?? getCountryDisplayName(code);
  return [countryCodeToEmoji(code), label].filter(Boolean).join(' ');
}

function range(title: string, from: string, to: string): string {
  const [first, last] = [from.trim(), to.trim()];
  return first || last ? `${title} ${first || '不限'} ~ ${last || '不限'}` : '';
}

/**
 * Suggests a name for a new saved filter: its first condition in the order below. Lists with several values are skipped.
 * Saved filters are stored as tags of the type `QUICK_FILTER`.
 */
export function buildQuickFilterTagDefaultName(
  filter: ProspectAdvancedFilter,
  countries: readonly FilterOption[],
): string {
  const [country, priority, tag, group, check, outreach] = [
    only(filter.countryCodes),
    only(filter.priorities),
    only(filter.tagIds),
    only(filter.seaGroupIds),
    only(filter.backgroundChecks),
    only(filter.outreachReturns),
  ];
  return (
    (country !== undefined && countryName(country, countries)) ||
    PRIORITY_FILTER_OPTIONS.find(({ value }) => value === priority)?.label ||
    (tag !== undefined && `筛选标签 ${tag}`) ||
    (group !== undefined && (group === UNGROUPED_SEA_FILTER_ID ? '未分组' : `筛选分组 ${group}`)) ||
    only(filter.employeeSizes) ||
    filter.companyNameKeyword.trim() ||
    filter.industryKeyword.trim() ||
    (check === 'checked' && '已有报告') ||
    (check === 'unchecked' && '未背调') ||
    (outreach === 'returned' && '已退回公海') ||
    (outreach === 'not_returned' && '未退回公海') ||
    range('发现时间', filter.discoveredFrom, filter.discoveredTo) ||
    range('更新时间', filter.updatedFrom, filter.updatedTo) ||
    '快捷筛选'
  );
}
