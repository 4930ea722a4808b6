import { normalizeForSearch } from '@/platform/normalize-for-search';
import type { Call, World } from '../../core';
import type { ProspectCompany } from '../../prospects/records';
import { searchText } from '../../prospects/search';
import { mailsOfMember } from '../mails/mails';
import type { PoolMember } from '../records';
import { companyOfMember } from './members';
import { reviewsOf } from './reviews';
import { isOpen, memberStatusOf } from './status';
import { hasPersonalReply } from '../mails/status';

/** Statuses of the older filter; it counts all others as "agent_following". */
const LIFECYCLES = ['pending_outreach', 'paused', 'awaiting_human', 'connected'];

const OWN_CHANNELS = ['facebook', 'linkedin', 'twitter', 'crunchbase', 'instagram', 'whatsapp'] as const;
const channelsOf = (company: ProspectCompany): string[] => [
  ...OWN_CHANNELS.filter((channel) => company[channel]),
  ...(company.email_addresses.length || company.key_contact.some(({ email }) => email.includes('@'))
    ? ['email']
    : []),
];

/** The assistant's advice for a company. */
export function adviceOf(world: World, member: PoolMember): string {
  const kinds = reviewsOf(world, member).map(({ kind }) => kind);
  if (kinds.includes('outreach_complete')) return 'handoff';
  if (kinds.includes('outreach_reject')) return 'return_to_sea';
  return kinds.length ? 'new_in_pool' : 'continue_outreach';
}

function progressOf(world: World, member: PoolMember): string[] {
  const sent = mailsOfMember(world, member);
  if (!sent.length) return ['not_reached'];
  if (sent.some(hasPersonalReply)) return ['email_sent', 'connected'];
  return ['email_sent', 'awaiting_response'];
}

const contactsOf = ({ key_contact, company_empty }: ProspectCompany) =>
  key_contact.length ? 'has_contacts' : company_empty ? 'no_contacts' : 'not_mined';

type Read = (world: World, member: PoolMember, company: ProspectCompany) => string | string[];

/** What each filter of the query compares; a company matches when it has one of the selected values. */
const FILTERS: Record<string, Read> = {
  pool_status: memberStatusOf,
  status(world, member) {
    const status = memberStatusOf(world, member);
    return LIFECYCLES.includes(status) ? status : 'agent_following';
  },
  advice_states: adviceOf,
  todo_states: (world, member) =>
    memberStatusOf(world, member) === 'pending_approval' ? 'with_todo' : 'no_todo',
  mission_states: (_, { plan }) => (plan?.steps.some(isOpen) ? 'with_mission' : 'no_mission'),
  progress_states: progressOf,
  country_codes: (_world, _member, { country_code }) => country_code,
  employee_sizes: (_world, _member, { employees }) => employees,
  priorities: (_world, _member, { priority }) => priority ?? '',
  tag_ids: (_world, _member, { tag_ids }) => tag_ids.map(String),
  key_contact_statuses: (_world, _member, company) => contactsOf(company),
  contact_channels: (_world, _member, company) => channelsOf(company),
};

/** Builds a test for all filters in the query; `ignored` names one to ignore. */
export function poolFilter(call: Call, ignored?: 'pool_status'): (member: PoolMember) => boolean {
  const { world, query } = call;
  const selected = Object.entries(FILTERS).flatMap(([name, read]) => {
    const values = name === ignored ? [] : call.list(name).map((value) => value.toLowerCase());
    return values.length ? [{ values, read }] : [];
  });
  const text = (name: string) => normalizeForSearch(query.get(name));
  const [search, name, industry] = [text('search'), text('company_name'), text('industry')];
  const [from, to] = [query.get('enrolled_from') ?? '', query.get('enrolled_to') || '9'];
  // The client may send one text under both names; the name of a contact is then enough.
  const isFound = (company: ProspectCompany) =>
    (!search || searchText(world, company).includes(search)) &&
    (name === search || normalizeForSearch(`${company.display_name} ${company.domain}`).includes(name));

  return (member) => {
    const company = companyOfMember(world, member);
    return Boolean(
      company &&
      member.enrolled_at >= from &&
      member.enrolled_at <= to &&
      normalizeForSearch(company.industry).includes(industry) &&
      selected.every(({ values, read }) =>
        [read(world, member, company)].flat().some((value) => values.includes(value.toLowerCase())),
      ) &&
      isFound(company),
    );
  };
}
