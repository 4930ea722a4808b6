import { normalizeForSearch } from '@/platform/normalize-for-search';
import { formatUtcToLocal } from '@/platform/time/format-timestamp';
import type { ProspectCompany } from '../data/company';
import { chineseCollator, type FilterOption } from '../data/countries';
import { normalizeCompanyKeyContactList } from '../data/key-contact';
import { channelText } from '../rules/contact-badges';
import { getContactMiningStatus } from '../rules/contact-mining';
import { normalizePriority } from '../rules/priority';
import {
  isProspectAdvancedFilterActive,
  UNGROUPED_SEA_FILTER_ID,
  type ProspectAdvancedFilter,
} from './model';

type Test = (company: ProspectCompany) => boolean;

const OWN_CHANNELS = ['facebook', 'linkedin', 'twitter', 'crunchbase', 'instagram', 'whatsapp'] as const;

/** Checks the company's own channels; contacts only count for "email". */
function companyHasContactChannel(company: ProspectCompany, channel: string): boolean {
  if (channel === 'email')
    return (
      normalizeCompanyKeyContactList(company.key_contact).some(({ email }) => channelText(email)) ||
      (company.email_addresses ?? []).some(channelText)
    );
  const own = OWN_CHANNELS.find((name) => name === channel);
  return own !== undefined && channelText(company[own]) !== '';
}

/** Whether a UTC time is within a range of local days, both included. */
function companyDateMatchesRange(time: string | null | undefined, from: string, to: string): boolean {
  const [first, last] = [from.trim(), to.trim()];
  if (!first && !last) return true;
  const day = formatUtcToLocal(time, 'yyyy-mm-dd');
  return day !== '' && (!first || day >= first) && (!last || day <= last);
}

const hasVerifiedEmail: Test = ({ key_contact }) =>
  normalizeCompanyKeyContactList(key_contact).some(
    ({ email_status, email }) => email_status === 'valid' && channelText(email),
  );

const oneOf = (
  chosen: readonly string[],
  find: (company: ProspectCompany) => string | undefined,
): Test | false => chosen.length > 0 && ((company) => chosen.includes(find(company) ?? ''));

/** Returns a test for each active condition. */
function testsOf(filter: ProspectAdvancedFilter): Test[] {
  const [name, industry] = [
    normalizeForSearch(filter.companyNameKeyword),
    normalizeForSearch(filter.industryKeyword),
  ];
  const { seaGroupIds, discoveredFrom, discoveredTo, updatedFrom, updatedTo } = filter;
  const groups = seaGroupIds.filter((id) => id !== UNGROUPED_SEA_FILTER_ID);
  const takesUngrouped = groups.length < seaGroupIds.length;
  const tests: (Test | false)[] = [
    name !== '' && ((company) => normalizeForSearch(company.display_name).includes(name)),
    industry !== '' && ((company) => normalizeForSearch(company.industry).includes(industry)),
    oneOf(filter.countryCodes, ({ country_code }) => country_code?.trim().toLowerCase()),
    oneOf(filter.employeeSizes, ({ employees }) => employees?.trim()),
    oneOf(filter.priorities, ({ priority }) => normalizePriority(priority)),
    filter.tagIds.length > 0 && (({ tags }) => !!tags?.some(({ id }) => filter.tagIds.includes(id))),
    seaGroupIds.length > 0 &&
      (({ sea_groups }) =>
        sea_groups?.length ? sea_groups.some(({ id }) => groups.includes(id)) : takesUngrouped),
    oneOf(filter.contactMining, getContactMiningStatus),
    filter.contactChannels.length > 0 &&
      ((company) => filter.contactChannels.some((channel) => companyHasContactChannel(company, channel))),
    filter.hasVerifiedEmail && hasVerifiedEmail,
    oneOf(filter.backgroundChecks, (company) =>
      company.has_background_check === true ? 'checked' : 'unchecked',
    ),
    oneOf(filter.outreachReturns, (company) => (company.outreach_return ? 'returned' : 'not_returned')),
    ({ created_at }) => companyDateMatchesRange(created_at, discoveredFrom, discoveredTo),
    ({ updated_at }) => companyDateMatchesRange(updated_at, updatedFrom, updatedTo),
  ];
  return tests.filter((test) => test !== false);
}

/** Returns the companies that match all conditions; the same list if no condition is active. */
export function applyProspectAdvancedFilter<Companies extends readonly ProspectCompany[]>(
  companies: Companies,
  filter: ProspectAdvancedFilter,
): Companies | ProspectCompany[] {
  if (!isProspectAdvancedFilterActive(filter)) return companies;
  const tests = testsOf(filter);
  return companies.filter((company) => tests.every((test) => test(company)));
}

/** Options for the company sizes that occur, in their original wording. */
export const collectEmployeeSizeOptions = (
  companies: readonly Pick<ProspectCompany, 'employees'>[],
): FilterOption[] =>
  [...new Set(companies.map(({ employees }) => employees?.trim() ?? ''))]
    .filter(Boolean)
    .toSorted(chineseCollator.compare)
    .map((size) => ({ value: size, label: size }));
