import { normalizeForSearch } from '../../core/normalize-for-search';
import type { Call } from '../../core/call';
import { newestBy } from '../../core/resource';
import type { SentMail } from '../records';
import { dayOf } from '../workbench/digest';
import { companyOf, listedMail, MAIL_LABELS } from './records';
import { countMails, groupMails } from './count';
import { mailStatusOf } from './status';

const PAGE = 8;
const RANKS = ['replied', 'opened', 'delivered', 'bounced', 'failed'] as const;

/** Somebody there has written back himself. */
const hasAnswer = ({ replies }: SentMail) => replies.some(({ is_auto_reply }) => !is_auto_reply);
export const connectedIn = (sent: readonly SentMail[]): number =>
  new Set(sent.filter(hasAnswer).map(({ company_basic_id }) => company_basic_id)).size;

/** Each company with what its mails have come to; the best of them gives its status. */
export function touchedCompanies(call: Call, sent: readonly SentMail[]) {
  return groupMails(sent, 'company_basic_id').map((mails) => {
    const [first] = mails as [SentMail];
    const { company_name, country_name } = listedMail(call, first);
    const known = mails.map(mailStatusOf);
    const status = RANKS.find((rank) => known.includes(rank)) ?? 'delivered';
    const days = mails.map(({ sent_at }) => dayOf(sent_at)).toSorted();
    return {
      company_basic_id: first.company_basic_id,
      agent_id: first.agent_id,
      company_name,
      country_name,
      industry: companyOf(call, first)?.industry ?? '',
      ...countMails(mails),
      last_touched_on: days.at(-1) ?? '',
      status,
      status_label: MAIL_LABELS[status],
      is_connected: mails.some(hasAnswer),
      contacts: [...new Set(mails.map(({ contact_name }) => contact_name))].join('\n'),
    };
  });
}
type Company = ReturnType<typeof touchedCompanies>[number];

const ORDERS: Record<string, (a: Company, b: Company) => number> = {
  recent: newestBy<Company>('last_touched_on'),
  replies: (a, b) => b.replied - a.replied,
  opens: (a, b) => b.opened - a.opened,
};

/** Those that the query asks for, in its order. */
export function wantedCompanies(call: Call, companies: readonly Company[]): Company[] {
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
  const found = wantedCompanies(call, companies);
  const from = (Math.max(1, call.number('company_page', 1)) - 1) * PAGE;
  const countries = [...new Set(companies.map(({ country_name }) => country_name))].filter(Boolean);
  return {
    items: found
      .slice(from, from + PAGE)
      .map(({ is_connected: _connected, contacts: _contacts, ...company }) => company),
    total: found.length,
    countries: countries.map((name) => ({ code: name, name })),
  };
}
