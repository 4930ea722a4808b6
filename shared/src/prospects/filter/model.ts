import type { FilterOption } from '../data/countries';

/** A filter for lists in memory. Requests to the service have their own parameters. */
export interface ProspectAdvancedFilter {
  companyNameKeyword: string;
  industryKeyword: string;
  /** Lower-case codes. */
  countryCodes: string[];
  /** In the wording of the companies' records. */
  employeeSizes: string[];
  /** "p1", "p2", "p3". */
  priorities: string[];
  tagIds: number[];
  /** `UNGROUPED_SEA_FILTER_ID` selects companies without a group. */
  seaGroupIds: number[];
  contactMining: string[];
  contactChannels: string[];
  hasVerifiedEmail: boolean;
  backgroundChecks: string[];
  outreachReturns: string[];
  /** Days as "2026-03-07", both included; empty for no bound. */
  discoveredFrom: string;
  discoveredTo: string;
  updatedFrom: string;
  updatedTo: string;
}

/** Do not modify it; edit a copy. All filters need this order of fields, because some comparisons use JSON. */
export const EMPTY_PROSPECT_ADVANCED_FILTER: ProspectAdvancedFilter = {
  companyNameKeyword: '',
  industryKeyword: '',
  countryCodes: [],
  employeeSizes: [],
  priorities: [],
  tagIds: [],
  seaGroupIds: [],
  contactMining: [],
  contactChannels: [],
  hasVerifiedEmail: false,
  backgroundChecks: [],
  outreachReturns: [],
  discoveredFrom: '',
  discoveredTo: '',
  updatedFrom: '',
  updatedTo: '',
};

/** Selects companies without a group. "Sea" is 公海, the shared pool of companies. */
export const UNGROUPED_SEA_FILTER_ID = 0;

const options = (...pairs: [value: string, label: string][]): readonly FilterOption[] =>
  pairs.map(([value, label]) => ({ value, label }));

export const PRIORITY_FILTER_OPTIONS = options(['p1', '重点跟进'], ['p2', '常规跟进'], ['p3', '持续观察']);
export const CONTACT_MINING_FILTER_OPTIONS = options(
  ['mined_success', '成功获取'],
  ['not_mined', '未挖掘'],
  ['no_contacts', '无关键联系人'],
);
export const CONTACT_CHANNEL_FILTER_OPTIONS = options(
  ['email', '邮箱'],
  ['facebook', 'facebook'],
  ['linkedin', 'linkedin'],
  ['twitter', 'twitter'],
  ['crunchbase', 'crunchbase'],
  ['instagram', 'instagram'],
  ['whatsapp', 'whatsapp'],
);
export const BACKGROUND_CHECK_FILTER_OPTIONS = options(['unchecked', '未背调'], ['checked', '已有报告']);
export const OUTREACH_RETURN_FILTER_OPTIONS = options(['returned', '已退回'], ['not_returned', '未退回']);

type Value = ProspectAdvancedFilter[keyof ProspectAdvancedFilter];
const isSet = (value: Value): boolean =>
  typeof value === 'string' ? value.trim() !== '' : Array.isArray(value) ? value.length > 0 : value;

export const isProspectAdvancedFilterActive = (filter: ProspectAdvancedFilter): boolean =>
  Object.values(filter).some(isSet);

/** Names of the active conditions. Both ends of a range count as one: "discovered". */
export const conditionsOf = (filter: ProspectAdvancedFilter): string[] => {
  const fields = Object.entries(filter).flatMap(([field, value]) => (isSet(value) ? field : []));
  return [...new Set(fields.map((field) => field.replace(/(?:From|To)$/, '')))];
};

/** Compares two lists, ignoring the order. */
export const sameValues = (a: readonly unknown[], b: readonly unknown[]): boolean =>
  a.length === b.length && a.every((value) => b.includes(value));

export const isSameProspectAdvancedFilter = (a: ProspectAdvancedFilter, b: ProspectAdvancedFilter): boolean =>
  (Object.keys(EMPTY_PROSPECT_ADVANCED_FILTER) as (keyof ProspectAdvancedFilter)[]).every((field) => {
    const [one, other] = [a[field], b[field]];
    return Array.isArray(one) && Array.isArray(other) ? sameValues(one, other) : one === other;
  });

export const cloneProspectAdvancedFilter = (filter: ProspectAdvancedFilter): ProspectAdvancedFilter =>
  structuredClone(filter);
