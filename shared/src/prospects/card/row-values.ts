import { formatUtcToLocal } from '@/platform/time/format-timestamp';
import { onceFor } from '@/platform/once-for';
import type { ProspectCompany } from '../data/company';
import { countryFlagNameMap } from '../data/country-names';
import { normalizeCompanyKeyContactList, type ProspectKeyContact } from '../data/key-contact';
import { prospectCardEmailStats, sortKeyContactsByChannelRichness } from '../rules/contact-badges';
import {
  getTradePresenceCardSummary,
  customerType,
  resolveCompanyGroupLabel,
  resolveCompanyWebsiteDisplay,
  type CompanyGroupLabel,
  type CompanyWebsiteDisplay,
} from '../rules/display';
import { poolEmailSelectionBlock } from '../rules/pool-gate';

export interface RowValues {
  name: string;
  website: CompanyWebsiteDisplay;
  /** At most four short texts that describe the company. */
  chips: string[];
  products: string;
  trade: string;
  /** Sorted by their channels, the best first. */
  contacts: ProspectKeyContact[];
  emails: number;
  verifiedEmails: number;
  foundAt: string;
  priority: { label: string; tone: 'brand' | 'yellow' | 'quiet' };
  group: CompanyGroupLabel;
  /** At least one contact has a verified address. */
  hasVerifiedEmail: boolean;
  /** Why it cannot join an assistant's pool. */
  poolBlockReason: string | undefined;
}

const PRIORITIES: Readonly<Record<string, RowValues['priority']>> = {
  '': { label: '待评估', tone: 'quiet' },
  p1: { label: '重点跟进', tone: 'brand' },
  p2: { label: '常规跟进', tone: 'yellow' },
};

function computeValues(company: ProspectCompany): RowValues {
  const contacts = sortKeyContactsByChannelRichness(normalizeCompanyKeyContactList(company.key_contact));
  const { emailCount, verifiedEmailCount } = prospectCardEmailStats(contacts, company.email_addresses);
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
    contacts,
    emails: emailCount,
    verifiedEmails: verifiedEmailCount,
    foundAt: formatUtcToLocal(company.created_at) || '-',
    priority: PRIORITIES[company.priority?.trim().toLowerCase() ?? ''] ?? {
      label: '持续观察',
      tone: 'quiet',
    },
    group: resolveCompanyGroupLabel(company),
    hasVerifiedEmail: verifiedEmailCount > 0,
    poolBlockReason: poolEmailSelectionBlock(company.key_contact, company.email_addresses),
  };
}

/** Returns the displayed values of a company; cached per record. */
export const rowValues = onceFor(computeValues);
