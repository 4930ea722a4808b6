import { isRecord } from '@/platform/is-record';
import type { ProspectFilterCriteria } from '../data/tag';
import { normalizePriority } from '../rules/priority';
import {
  BACKGROUND_CHECK_FILTER_OPTIONS,
  CONTACT_CHANNEL_FILTER_OPTIONS,
  CONTACT_MINING_FILTER_OPTIONS,
  OUTREACH_RETURN_FILTER_OPTIONS,
  type ProspectAdvancedFilter,
} from './model';

/** Converts between filters and the saved filters of the service. */

const textOf = (value: unknown): string =>
  typeof value === 'string' || typeof value === 'number' ? String(value).trim() : '';
const textsOf = (value: unknown): string[] =>
  Array.isArray(value) ? value.map(textOf).filter((text) => text !== '') : [];
const numbersOf = (value: unknown): number[] =>
  Array.isArray(value) ? value.filter((entry) => typeof entry === 'number') : [];

const normalizeIsoDay = (value: unknown): string =>
  /^\d{4}-\d\d-\d\d$/.test(textOf(value)) ? textOf(value) : '';
const normalizeCountryCodes = (codes: unknown): string[] => textsOf(codes).map((code) => code.toLowerCase());
const apiPriorityToUi = (priority: unknown): string | undefined => normalizePriority(textOf(priority));
const uiPriorityToApi = (priority: string): string => priority.toUpperCase();

/** The service uses another name for this state. */
const HAS_CONTACTS = { ui: 'mined_success', api: 'has_contacts' };

const readKnownValues = (value: unknown, options: readonly { value: string }[]): string[] =>
  textsOf(value)
    .map((entry) => entry.toLowerCase())
    .filter((entry) => options.some((option) => option.value === entry));

/** Reads a saved filter; invalid conditions are dropped. */
export function apiFilterCriteriaToFrontend(criteria: unknown): ProspectAdvancedFilter {
  const saved: Partial<Record<keyof ProspectFilterCriteria, unknown>> = isRecord(criteria) ? criteria : {};
  return {
    companyNameKeyword: textOf(saved.company_name),
    industryKeyword: textsOf(saved.industries).join(' '),
    countryCodes: normalizeCountryCodes(saved.country_codes),
    employeeSizes: [],
    priorities: textsOf(saved.priorities)
      .map(apiPriorityToUi)
      .filter((priority) => priority !== undefined),
    tagIds: numbersOf(saved.tag_ids),
    seaGroupIds: numbersOf(saved.sea_group_ids),
    contactMining: readKnownValues(
      textsOf(saved.key_contact_statuses).map((state) =>
        state.toLowerCase() === HAS_CONTACTS.api ? HAS_CONTACTS.ui : state,
      ),
      CONTACT_MINING_FILTER_OPTIONS,
    ),
    contactChannels: readKnownValues(saved.contact_channels, CONTACT_CHANNEL_FILTER_OPTIONS),
    hasVerifiedEmail: false,
    backgroundChecks: readKnownValues(saved.background_checks, BACKGROUND_CHECK_FILTER_OPTIONS),
    outreachReturns: readKnownValues(saved.outreach_returns, OUTREACH_RETURN_FILTER_OPTIONS),
    discoveredFrom: normalizeIsoDay(saved.created_at_from),
    discoveredTo: normalizeIsoDay(saved.created_at_to),
    updatedFrom: normalizeIsoDay(saved.updated_at_from),
    updatedTo: normalizeIsoDay(saved.updated_at_to),
  };
}

/** Returns only active conditions. Company sizes and verified addresses cannot be saved; the dialog must say so. */
export function frontendFilterCriteriaToApi(filter: ProspectAdvancedFilter): ProspectFilterCriteria {
  const industry = filter.industryKeyword.trim();
  const criteria: Required<ProspectFilterCriteria> = {
    company_name: filter.companyNameKeyword.trim(),
    industries: industry ? [industry] : [],
    priorities: filter.priorities.map(uiPriorityToApi),
    country_codes: normalizeCountryCodes(filter.countryCodes),
    tag_ids: filter.tagIds,
    sea_group_ids: filter.seaGroupIds,
    contact_channels: filter.contactChannels,
    key_contact_statuses: filter.contactMining.map((state) =>
      state === HAS_CONTACTS.ui ? HAS_CONTACTS.api : state,
    ),
    background_checks: filter.backgroundChecks,
    outreach_returns: filter.outreachReturns,
    created_at_from: normalizeIsoDay(filter.discoveredFrom),
    created_at_to: normalizeIsoDay(filter.discoveredTo),
    updated_at_from: normalizeIsoDay(filter.updatedFrom),
    updated_at_to: normalizeIsoDay(filter.updatedTo),
  };
  return Object.fromEntries(Object.entries(criteria).filter(([, value]) => value.length > 0));
}
