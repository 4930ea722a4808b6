import { formatUtcToLocal } from '@/platform/time/format-timestamp';
import { onceFor } from '@/platform/once-for';
import type { ProspectCompany } from '../data/company';
import { countryFlagNameMap } from '../data/countries';
import { normalizeCompanyKeyContactList, type ProspectKeyContact } from '../data/key-contact';
import { prospectCardEmailStats, sortKeyContactsByChannelRichness } from '../rules/contact-badges';
import {
  customerType,
  getTradePresenceCardSummary,
  resolveCompanyGroupLabel,
  resolveCompanyWebsiteDisplay,
  type CompanyGroupLabel,
  type CompanyWebsiteDisplay,
} from '../rules/display';
import { poolEmailSelectionBlock } from '../rules/pool-gate';

export interface RowValues {
  name: string;
  website: CompanyWebsiteDisplay;
  /** What kind of company it is, in at most four words. */
  chips: string[];
  products: string;
  trade: string;
  /** The best to reach first. */
  people: ProspectKeyContact[];
  emails: number;
  verifiedEmails: number;
  foundAt: string;
  match: { label: string; tone: 'brand' | 'yellow' | 'quiet' };
  group: CompanyGroupLabel;
  /** Somebody there has an address that works. */
  canBeWrittenTo: boolean;
  /** Why no assistant may write to it. */
  poolBlock: string | undefined;
}

const MATCHES: Readonly<Record<string, RowValues['match']>> = {
  '': { label: '待评估', tone: 'quiet' },
  p1: { label: '重点跟进', tone: 'brand' },
  p2: { label: '常规跟进', tone: 'yellow' },
};

function workOut(company: ProspectCompany): RowValues {
  const people = sortKeyContactsByChannelRichness(normalizeCompanyKeyContactList(company.key_contact));
  const { emailCount, verifiedEmailCount } = prospectCardEmailStats(people, company.email_addresses);
  const country = company.country_code?.trim().toLowerCase() ?? '';
  return {
    name: company.display_name || '-',
    website: resolveCompanyWebsiteDisplay(company.website_url, company.domain),
    chips: [
      company.acquisition_role === 'extra' && '其他相关',
      customerType(company.prospect_type),
      company.employees,
      countryFlagNameMap[country] ?? country,
    ].filter((chip): chip is string => !!chip),
    products: company.key_words?.filter(Boolean).join('、') || company.industry || '-',
    trade: String(getTradePresenceCardSummary(company.trade_presence)?.total ?? '-'),
    people,
    emails: emailCount,
    verifiedEmails: verifiedEmailCount,
    foundAt: formatUtcToLocal(company.created_at) || '-',
    match: MATCHES[company.priority?.trim().toLowerCase() ?? ''] ?? { label: '持续观察', tone: 'quiet' },
    group: resolveCompanyGroupLabel(company),
    canBeWrittenTo: verifiedEmailCount > 0,
    poolBlock: poolEmailSelectionBlock(company.key_contact, company.email_addresses),
  };
}

/** What a row says about a company; worked out once for each record. */
export const rowValues = onceFor(workOut);
