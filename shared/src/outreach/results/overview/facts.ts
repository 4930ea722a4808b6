import type { ProspectCompany } from '@/prospects/data/company';
import type { OutreachPoolMemberDetail } from './data';

export interface OverviewFact {
  kind: 'text' | 'time' | 'night' | 'domain';
  text: string;
}

const firstNonEmpty = (...texts: (string | null | undefined)[]): string =>
  texts.map((text) => text?.trim()).find(Boolean) ?? '';

/** The facts shown below the company's name. */
export function buildFacts(member: OutreachPoolMemberDetail): OverviewFact[] {
  const meta = member.overview?.meta ?? {};
  const location = [firstNonEmpty(meta.country_name), firstNonEmpty(meta.location, member.location)]
    .filter(Boolean)
    .join(' · ');
  const facts: OverviewFact[] = [
    { kind: 'text', text: location },
    { kind: meta.is_night ? 'night' : 'time', text: firstNonEmpty(meta.local_time_label) },
    { kind: 'text', text: firstNonEmpty(meta.industry, member.industry) },
    { kind: 'text', text: firstNonEmpty(meta.employees, member.employees) },
    { kind: 'domain', text: firstNonEmpty(meta.domain, member.domain) },
  ];
  return facts.filter(({ text }) => text);
}

/** The company's website; null if the stored address is not http(s). */
export function resolveWebsite({ website_url }: OutreachPoolMemberDetail, domain: string): string | null {
  const address = website_url?.trim() || `https://${domain}`;
  return /^https?:\/\//i.test(address) ? address : null;
}

/** Converts a member into the type that the company profile needs. */
export const toCompany = (member: OutreachPoolMemberDetail): ProspectCompany => ({
  id: member.company_basic_id,
  display_name: member.display_name ?? null,
  domain: member.domain ?? null,
  website_url: member.website_url ?? null,
  prospect_type: member.prospect_type ?? null,
  country_code: member.country_code ?? null,
  employees: member.employees ?? null,
  industry: member.industry ?? null,
  description: member.description ?? null,
  key_contact: member.key_contact ?? null,
  location: member.location ?? null,
  phone: member.phone ?? null,
  email_addresses: member.email_addresses ?? null,
  trade_record: member.trade_record ?? null,
});
