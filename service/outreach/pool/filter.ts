import { normalizeForSearch } from '../../core/normalize-for-search';
import type { Call } from '../../core/call';
import type { World } from '../../core/world';
import type { ProspectCompany } from '../../prospects/records';
import { searchText } from '../../prospects/search';
import { mailsOfMember } from '../mails/mails';
import type { PoolMember } from '../records';
import { companyOfMember } from './members';
import { reviewsOf } from './reviews';
import { isOpen, memberStatusOf } from './status';
import { hasPersonalReply } from '../mails/status';

const LIFECYCLES: Record<string, string> = {
  pending_outreach: 'pending_outreach',
  paused: 'paused',
  awaiting_human: 'awaiting_human',
  connected: 'connected',
};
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

/** Builds a test for all filters in the query; `ignored` names one to ignore. */
export function poolFilter(call: Call, ignored?: 'pool_status'): (member: PoolMember) => boolean {
  const { world, query } = call;
  const list = (name: string) => (name === ignored ? [] : call.list(name));
  const text = (name: string) => normalizeForSearch(query.get(name));
  const matchOne = (name: string, read: (member: PoolMember, company: ProspectCompany) => string) => {
    const values = list(name).map((value) => value.toLowerCase());
    return values.length
      ? [
          (member: PoolMember, company: ProspectCompany) =>
            values.includes(read(member, company).toLowerCase()),
        ]
      : [];
  };
  const matchAny = (name: string, read: (member: PoolMember, company: ProspectCompany) => string[]) => {
    const acceptedValues = list(name);
    return acceptedValues.length
      ? [
          (member: PoolMember, company: ProspectCompany) =>
            read(member, company).some((value) => acceptedValues.includes(value)),
        ]
      : [];
  };
  const [search, name, industry] = [text('search'), text('company_name'), text('industry')];
  const [from, to] = [query.get('enrolled_from') ?? '', query.get('enrolled_to') || '9'];
  const checks = [
    ...matchOne('pool_status', (member) => memberStatusOf(world, member)),
    ...matchOne('status', (member) => LIFECYCLES[memberStatusOf(world, member)] ?? 'agent_following'),
    ...matchOne('advice_states', (member) => adviceOf(world, member)),
    ...matchOne('todo_states', (member) =>
      memberStatusOf(world, member) === 'pending_approval' ? 'with_todo' : 'no_todo',
    ),
    ...matchOne('mission_states', ({ plan }) => (plan?.steps.some(isOpen) ? 'with_mission' : 'no_mission')),
    ...matchAny('progress_states', (member) => progressOf(world, member)),
    ...matchOne('country_codes', (_, company) => company.country_code),
    ...matchOne('employee_sizes', (_, company) => company.employees),
    ...matchOne('priorities', (_, company) => company.priority ?? ''),
    ...matchAny('tag_ids', (_, company) => company.tag_ids.map(String)),
    ...matchOne('key_contact_statuses', (_, company) => contactsOf(company)),
    ...matchAny('contact_channels', (_, company) => channelsOf(company)),
    ({ enrolled_at }: PoolMember) => enrolled_at >= from && enrolled_at <= to,
    // The client sends the same text under both names; a match of either is enough.
    (_: PoolMember, company: ProspectCompany) =>
      (!search && !name) ||
      Boolean(search && searchText(world, company).includes(search)) ||
      Boolean(name && normalizeForSearch(`${company.display_name} ${company.domain}`).includes(name)),
    (_: PoolMember, company: ProspectCompany) => normalizeForSearch(company.industry).includes(industry),
  ];
  return (member) => {
    const company = companyOfMember(world, member);
    return Boolean(company) && checks.every((check) => check(member, company as ProspectCompany));
  };
}
