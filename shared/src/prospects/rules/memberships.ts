import type { CompanyOutreachAgent, ProspectCompany } from '../data/company';
import type { ProspectSeaGroup } from '../data/sea-group';

type Companies = readonly ProspectCompany[];

/** Unchanged companies and lists keep their identity. */
function changeSome(
  companies: Companies,
  ids: readonly number[],
  change: (company: ProspectCompany) => ProspectCompany,
): Companies {
  const changedIds = new Set(ids);
  const next = companies.map((company) => (changedIds.has(company.id) ? change(company) : company));
  return next.every((company, index) => company === companies[index]) ? companies : next;
}

/** Applies to the records that companies joined a group; they leave their current one. */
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

/** Applies to the records that companies joined an assistant's pool. */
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
