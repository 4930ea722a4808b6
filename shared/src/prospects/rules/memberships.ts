import type { CompanyOutreachAgent, ProspectCompany } from '../data/company';
import type { ProspectSeaGroup } from '../data/sea-group';

type Companies = readonly ProspectCompany[];

/** Companies and lists in which nothing changes stay the very same. */
function changeSome(
  companies: Companies,
  ids: readonly number[],
  change: (company: ProspectCompany) => ProspectCompany,
): Companies {
  const wanted = new Set(ids);
  const next = companies.map((company) => (wanted.has(company.id) ? change(company) : company));
  return next.every((company, at) => company === companies[at]) ? companies : next;
}

/** Puts companies into a group, as the service has just done; they leave any other. */
export function mergeSeaGroupIntoCompanies(
  companies: Companies,
  ids: readonly number[],
  { id, name, is_default, sort_order }: ProspectSeaGroup,
): Companies {
  const sea_groups = [{ id, name, is_default, sort_order }];
  return changeSome(companies, ids, (company) =>
    company.sea_groups?.length === 1 && company.sea_groups[0]?.id === id
      ? company
      : { ...company, sea_groups },
  );
}

/** Puts companies into an assistant's pool, as the service has just done. */
export const mergeOutreachPoolIntoCompanies = (
  companies: Companies,
  ids: readonly number[],
  { id, name }: CompanyOutreachAgent,
): Companies =>
  changeSome(companies, ids, (company) =>
    company.outreach_agent?.id === id && company.outreach_agent.name === name
      ? company
      : { ...company, outreach_agent: { id, name } },
  );
