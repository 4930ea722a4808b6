import type { ApiResult } from '@/core/http';
import { getProspectCompanyDetail } from '@/prospects/data/calls/companies';
import type { ProspectCompany } from '@/prospects/data/company';
import { normalizeCompanyKeyContact } from '@/prospects/data/key-contact';
import { getOutreachPoolMemberDetail } from '../../calls/members';
import type { OutreachPoolMember } from '../../model/member';
import type { OutreachPoolMemberDetail } from './data';
import { readOverview } from './read-overview';

export interface LoadedDetail {
  /** Null if the company has left its pool and is shown from its profile. */
  agentId: number | null;
  member: OutreachPoolMemberDetail;
}

const STATUS_LABELS_AFTER_LEAVING: Record<string, string> = {
  awaiting_human: '人工接管',
  connected: '已建联',
};

/** Builds the member for a company that has left the pool, from its profile. */
function toFormerMember(
  member: OutreachPoolMemberDetail,
  company: ProspectCompany,
): OutreachPoolMemberDetail {
  const status = company.status?.trim().toLowerCase() ?? '';
  const hasOwnLabel = status in STATUS_LABELS_AFTER_LEAVING;
  return {
    ...member,
    company_basic_id: company.id,
    display_name: company.display_name || member.display_name || null,
    domain: company.domain ?? member.domain ?? null,
    website_url: company.website_url ?? member.website_url ?? null,
    country_code: company.country_code ?? member.country_code ?? null,
    prospect_type: company.prospect_type ?? member.prospect_type ?? null,
    employees: company.employees ?? member.employees ?? null,
    industry: company.industry ?? member.industry ?? null,
    description: company.description ?? member.description ?? null,
    key_contact:
      company.key_contact?.flatMap((person) => normalizeCompanyKeyContact(person) ?? []) ??
      member.key_contact ??
      null,
    location: company.location ?? member.location ?? null,
    phone: company.phone ?? member.phone ?? null,
    email_addresses: company.email_addresses ?? member.email_addresses ?? null,
    trade_record: company.trade_record ?? member.trade_record ?? null,
    in_pool: false,
    pool_status: hasOwnLabel ? status : 'exited',
    pool_status_label: STATUS_LABELS_AFTER_LEAVING[status] ?? '已出触达池',
    has_pending_review: false,
    pending_review_count: 0,
    reviews: [],
    overview: member.overview ?? null,
  };
}

/**
 * Loads a company's overview. If the assistant is unknown or the request fails, finds the current assistant in the
 * company's record. A company without one has left its pool and is shown from its profile.
 */
export async function loadOverviewDetail(
  agentId: number | null,
  listedMember: OutreachPoolMember,
): Promise<ApiResult<LoadedDetail>> {
  const id = listedMember.company_basic_id;
  const fetchFrom = async (agent: number): Promise<ApiResult<LoadedDetail>> => {
    const response = await getOutreachPoolMemberDetail<OutreachPoolMemberDetail>(agent, id);
    if (response.error !== undefined) return response;
    const member = { ...response.data, overview: readOverview(response.data.overview) };
    return { data: { agentId: agent, member }, status: response.status };
  };
  const firstResponse = agentId ? await fetchFrom(agentId) : null;
  if (firstResponse && firstResponse.error === undefined) return firstResponse;
  const company = await getProspectCompanyDetail(id);
  if (company.error !== undefined) return company;
  const currentAgent = company.data.outreach_agent?.id;
  // If the company still has the same assistant, the first request has failed for another reason.
  if (firstResponse && currentAgent === agentId) return firstResponse;
  if (currentAgent) return fetchFrom(currentAgent);
  return {
    data: { agentId: null, member: toFormerMember(listedMember, company.data) },
    status: company.status,
  };
}
