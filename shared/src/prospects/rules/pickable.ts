import type { ProspectCompany } from '../data/company';
import { filterCompaniesByUserId } from './scope';

/** Selects the companies that can be added to an assistant's pool: those of its owner that are in no pool. */

type Companies = readonly ProspectCompany[];

export interface PoolPickContext {
  /** The assistant's owner. Null: the companies of all users. */
  currentUserId: string | null;
  targetAgentId: number | null;
  /** Members of the target pool according to the service; company records may be outdated. */
  ownPoolCompanyIds: ReadonlySet<number>;
}
/** Numbers of hidden companies, by the pool that contains them. */
interface HiddenPooled {
  ownPool: number;
  otherPool: number;
}

const isInTargetPool = (
  { id, outreach_agent }: ProspectCompany,
  { targetAgentId, ownPoolCompanyIds }: PoolPickContext,
): boolean => ownPoolCompanyIds.has(id) || (!!targetAgentId && outreach_agent?.id === targetAgentId);

const ownCompanies = (companies: Companies, { currentUserId }: PoolPickContext) =>
  filterCompaniesByUserId(companies, currentUserId);

/** Expects one of the owner's companies. */
const isPoolPickableCompany = (company: ProspectCompany, context: PoolPickContext): boolean =>
  !company.outreach_agent && !isInTargetPool(company, context);

export const pickPoolPickableCompanies = (companies: Companies, context: PoolPickContext): Companies =>
  ownCompanies(companies, context).filter((company) => isPoolPickableCompany(company, context));

export function summarizeHiddenPooled(companies: Companies, context: PoolPickContext): HiddenPooled {
  const companiesOfUser = ownCompanies(companies, context);
  const ownPool = companiesOfUser.filter((company) => isInTargetPool(company, context)).length;
  return {
    ownPool,
    otherPool: companiesOfUser.length - pickPoolPickableCompanies(companiesOfUser, context).length - ownPool,
  };
}

/** Does not mention the target pool: its members are visible there. */
export const pooledHiddenHint = ({ otherPool }: HiddenPooled): string | undefined =>
  otherPool > 0 ? `${otherPool} 家潜客已在其他触达助手的池中，不显示` : undefined;
