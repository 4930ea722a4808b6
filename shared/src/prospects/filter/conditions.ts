import type { ProspectCompany } from '../data/company';
import {
  collectCountryOptions,
  countryCodeToEmoji,
  getCountryDisplayName,
  type FilterOption,
} from '../data/countries';
import { normalizeCompanyKeyContactList } from '../data/key-contact';
import { channelText } from '../rules/contact-badges';
import { getContactMiningStatus } from '../rules/contact-mining';
import { collectEmployeeSizeOptions } from '../rules/employee-sizes';
import { normalizePriority } from '../rules/priority';
import { filterCompanyAssignableTags } from '../rules/tags';
import {
  choices,
  days,
  keyword,
  savedIds,
  savedIn,
  savedOptions,
  savedText,
  textsOf,
  type Condition,
} from './condition';
import {
  BACKGROUND_CHECK_FILTER_OPTIONS,
  CONTACT_CHANNEL_FILTER_OPTIONS,
  CONTACT_MINING_FILTER_OPTIONS,
  OUTREACH_RETURN_FILTER_OPTIONS,
  PRIORITY_FILTER_OPTIONS,
  UNGROUPED_SEA_FILTER_ID,
} from './options';

/** Names a saved filter after the chosen value, if it is the only one. */
const ofSingle =
  <Value>(nameOf: (value: Value) => string | undefined) =>
  ([value, ...others]: readonly Value[]): string | undefined =>
    value === undefined || others.length ? undefined : nameOf(value);
const labelIn = (options: readonly FilterOption[]) =>
  ofSingle((chosen: string) => options.find(({ value }) => value === chosen)?.label);

const OWN_CHANNELS = ['facebook', 'linkedin', 'twitter', 'crunchbase', 'instagram', 'whatsapp'] as const;
/** An e-mail address may be a contact's; on the other channels only the company's own account counts. */
function hasChannel(company: ProspectCompany, channel: string): boolean {
  if (channel === 'email')
    return (
      normalizeCompanyKeyContactList(company.key_contact).some(({ email }) => channelText(email)) ||
      (company.email_addresses ?? []).some(channelText)
    );
  const own = OWN_CHANNELS.find((name) => name === channel);
  return own !== undefined && channelText(company[own]) !== '';
}

/**
 * All conditions of the prospects' filter, in the order of its dialog. The type of a filter, its test, dialog and chips, saved
 * filters and their suggested names follow from this table: a new condition needs only an entry here and, if it can be saved, its
 * field in `ProspectFilterCriteria`.
 */
export const CONDITIONS = {
  discovered: days('created_at', { title: '发现时间', nameRank: 10 }),
  updated: days('updated_at', { title: '更新时间', nameRank: 11 }),
  companyNameKeyword: keyword(({ display_name }) => display_name, {
    title: '公司名称',
    saved: savedText('company_name'),
    suggestedName: { rank: 6, of: (text) => text.trim() },
  }),
  industryKeyword: keyword(({ industry }) => industry, {
    title: '核心产业',
    saved: savedIn(
      'industries',
      (stored) => textsOf(stored).join(' '),
      (text) => [text.trim()].filter(Boolean),
    ),
    suggestedName: { rank: 7, of: (text) => text.trim() },
    chip: { rank: 2, label: '产业' },
  }),
  /** Lower-case codes. */
  countryCodes: choices(({ country_code }) => country_code?.trim().toLowerCase(), {
    title: '国家/地区',
    control: 'select',
    options: ({ filterOptionCompanies = [] }) => collectCountryOptions(filterOptionCompanies),
    labelOf: getCountryDisplayName,
    saved: savedIn(
      'country_codes',
      (stored) => textsOf(stored).map((code) => code.toLowerCase()),
      (codes) => codes,
    ),
    suggestedName: {
      rank: 1,
      of: ofSingle((code) =>
        [countryCodeToEmoji(code), getCountryDisplayName(code)].filter(Boolean).join(' '),
      ),
    },
    chip: { rank: 3, label: '国家', isPrimary: true },
  }),
  /** In the wording of the companies' records. */
  employeeSizes: choices(({ employees }) => employees?.trim(), {
    title: '企业规模',
    control: 'select',
    options: ({ filterOptionCompanies = [] }) => collectEmployeeSizeOptions(filterOptionCompanies),
    chip: { rank: 4 },
  }),
  priorities: choices(({ priority }) => normalizePriority(priority), {
    title: '跟进等级',
    options: () => PRIORITY_FILTER_OPTIONS,
    saved: savedOptions('priorities', PRIORITY_FILTER_OPTIONS, { p1: 'P1', p2: 'P2', p3: 'P3' }),
    suggestedName: { rank: 2, of: labelIn(PRIORITY_FILTER_OPTIONS) },
    chip: { rank: 5, isPrimary: true },
  }),
  backgroundChecks: choices(
    ({ has_background_check }) => (has_background_check === true ? 'checked' : 'unchecked'),
    {
      title: '是否背调',
      options: () => BACKGROUND_CHECK_FILTER_OPTIONS,
      saved: savedOptions('background_checks', BACKGROUND_CHECK_FILTER_OPTIONS),
      suggestedName: { rank: 8, of: labelIn(BACKGROUND_CHECK_FILTER_OPTIONS) },
    },
  ),
  outreachReturns: choices(({ outreach_return }) => (outreach_return ? 'returned' : 'not_returned'), {
    title: '是否退回公海',
    options: () => OUTREACH_RETURN_FILTER_OPTIONS,
    saved: savedOptions('outreach_returns', OUTREACH_RETURN_FILTER_OPTIONS),
    suggestedName: {
      rank: 9,
      of(chosen) {
        const label = labelIn(OUTREACH_RETURN_FILTER_OPTIONS)(chosen);
        return label && `${label}公海`;
      },
    },
  }),
  tagIds: {
    control: 'buttons',
    title: '标签',
    emptyValue: [],
    test: (chosen) => (company) => company.tags?.some(({ id }) => chosen.includes(id)) ?? false,
    // Leaves out saved filters, which are stored as tags.
    options: ({ availableTags = [] }) =>
      filterCompanyAssignableTags(availableTags).map(({ id, name, color }) => ({
        value: id,
        label: name,
        colorBar: color,
      })),
    noOptions: '暂无可用标签',
    saved: savedIds('tag_ids'),
    suggestedName: { rank: 3, of: ofSingle((id) => `筛选标签 ${id}`) },
    chip: { rank: 6 },
  } as Condition<number[]>,
  /** `UNGROUPED_SEA_FILTER_ID` selects companies without a group. */
  seaGroupIds: {
    control: 'buttons',
    title: '分组',
    emptyValue: [],
    test:
      (chosen) =>
      ({ sea_groups }) =>
        sea_groups?.length
          ? sea_groups.some(({ id }) => chosen.includes(id))
          : chosen.includes(UNGROUPED_SEA_FILTER_ID),
    options: ({ seaGroups = [] }) => [
      ...seaGroups.map(({ id, name }) => ({ value: id, label: name })),
      { value: UNGROUPED_SEA_FILTER_ID, label: '未分组' },
    ],
    isHidden: ({ seaGroups }) => !seaGroups?.length,
    saved: savedIds('sea_group_ids'),
    suggestedName: {
      rank: 4,
      of: ofSingle((id) => (id === UNGROUPED_SEA_FILTER_ID ? '未分组' : `筛选分组 ${id}`)),
    },
    chip: { rank: 7 },
  } as Condition<number[]>,
  contactMining: choices(getContactMiningStatus, {
    title: '关键联系人',
    part: '挖掘状态',
    options: () => CONTACT_MINING_FILTER_OPTIONS,
    saved: savedOptions('key_contact_statuses', CONTACT_MINING_FILTER_OPTIONS, {
      mined_success: 'has_contacts',
    }),
  }),
  contactChannels: {
    control: 'buttons',
    title: '关键联系人',
    part: '联系方式',
    emptyValue: [],
    test: (chosen) => (company) => chosen.some((channel) => hasChannel(company, channel)),
    options: () => CONTACT_CHANNEL_FILTER_OPTIONS,
    saved: savedOptions('contact_channels', CONTACT_CHANNEL_FILTER_OPTIONS),
    chip: { rank: 8 },
  } as Condition<string[]>,
  hasVerifiedEmail: {
    control: 'switch',
    title: '有已验证邮箱',
    emptyValue: false,
    test:
      () =>
      ({ key_contact }) =>
        normalizeCompanyKeyContactList(key_contact).some(
          ({ email_status, email }) => email_status === 'valid' && channelText(email),
        ),
    chip: { rank: 1, isPrimary: true },
  } as Condition<boolean>,
};
