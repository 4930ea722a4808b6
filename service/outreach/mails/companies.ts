import { dayOf, newestBy, type Call } from '../../core';
import { normalizeForSearch } from '@/platform/normalize-for-search';
import type { SentMail } from '../records';
import { companyOfMail, toListedMail, MAIL_LABELS } from './records';
import { hasPersonalReply, mailStatusOf, countMails, groupMails } from './status';

const PAGE_SIZE = 8;
const RANKS = ['replied', 'opened', 'delivered', 'bounced', 'failed'] as const;

/** Number of companies of which a person has replied. */
export const countConnected = (sent: readonly SentMail[]): number =>
  new Set(sent.filter(hasPersonalReply).map(({ company_basic_id }) => company_basic_id)).size;

/** Groups mails by company. The best result of its mails is the company's status. */
export function contactedCompanies(call: Call, sent: readonly SentMail[]) {
  return groupMails(sent, 'company_basic_id').map((mails) => {
    const [first] = mails as [SentMail];
    const { company_name, country_name } = toListedMail(call, first);
    const statuses = mails.map(mailStatusOf);
    const status = RANKS.find((rank) => statuses.includes(rank)) ?? 'delivered';
    const days = mails.map(({ sent_at }) => dayOf(sent_at)).toSorted();
    return {
      company_basic_id: first.company_basic_id,
      agent_id: first.agent_id,
      company_name,
      country_name,
      industry: companyOfMail(call, first)?.industry ?? '',
      ...countMails(mails),
      last_touched_on: days.at(-1) ?? '',
      status,
      status_label: MAIL_LABELS[status],
      is_connected: mails.some(hasPersonalReply),
      contacts: [...new Set(mails.map(({ contact_name }) => contact_name))].join('\n'),
    };
  });
}
type Company = ReturnType<typeof contactedCompanies>[number];

const ORDERS: Record<string, (a: Company, b: Company) => number> = {
  recent: newestBy<Company>('last_touched_on'),
  replies: (a, b) => b.replied - a.replied,
  opens: (a, b) => b.opened - a.opened,
};

/** The companies that match the query, in the requested order. */
export function filteredCompanies(call: Call, companies: readonly Company[]): Company[] {
  const { query } = call;
  const text = normalizeForSearch(query.get('company_q'));
  const [country, status] = [query.get('country'), query.get('company_status')];
  return companies
    .filter(
      (company) =>
        normalizeForSearch([company.company_name, company.industry, company.contacts].join('\n')).includes(
          text,
        ) &&
        (!country || company.country_name === country) &&
        (!status || (status === 'connected' ? company.is_connected : company.status === status)),
    )
    .toSorted(ORDERS[query.get('sort') ?? ''] ?? ORDERS['recent']);
}

export function companyPage(call: Call, companies: readonly Company[]) {
  const matchingCompanies = filteredCompanies(call, companies);
  const from = (Math.max(1, call.number('company_page', 1)) - 1) * PAGE_SIZE;
  const countries = [...new Set(companies.map(({ country_name }) => country_name))].filter(Boolean);
  return {
    items: matchingCompanies
      .slice(from, from + PAGE_SIZE)
      .map(({ is_connected: _connected, contacts: _contacts, ...company }) => company),
    total: matchingCompanies.length,
    countries: countries.map((name) => ({ code: name, name })),
  };
}
