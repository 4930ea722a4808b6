import type { ProspectCompany } from '../data/company';
import { filterCompaniesByUserId } from './scope';

/** Which companies may be offered for an assistant's pool: one's own that no assistant follows yet. */

type Companies = readonly ProspectCompany[];

export interface PoolPickContext {
  /** Nobody: everybody's companies. */
  currentUserId: string | null;
  targetAgentId: number | null;
  /** Who is in the target pool, as the service tells; companies may not know of it yet. */
  ownPoolCompanyIds: ReadonlySet<number>;
}
/** How many are left out, by whose pool they are in. */
interface HiddenPooled {
  ownPool: number;
  otherPool: number;
}

export const isInTargetPool = (
  { id, outreach_agent }: ProspectCompany,
  { targetAgentId, ownPoolCompanyIds }: PoolPickContext,
): boolean => ownPoolCompanyIds.has(id) || (!!targetAgentId && outreach_agent?.id === targetAgentId);

const own = (companies: Companies, { currentUserId }: PoolPickContext) =>
  filterCompaniesByUserId(companies, currentUserId);

/** Asked only of one's own: no assistant follows it yet. */
const isPoolPickableCompany = (company: ProspectCompany, context: PoolPickContext): boolean =>
  !company.outreach_agent && !isInTargetPool(company, context);

export const pickPoolPickableCompanies = (companies: Companies, context: PoolPickContext): Companies =>
  own(companies, context).filter((company) => isPoolPickableCompany(company, context));

export function summarizeHiddenPooled(companies: Companies, context: PoolPickContext): HiddenPooled {
  const mine = own(companies, context);
  const ownPool = mine.filter((company) => isInTargetPool(company, context)).length;
  return { ownPool, otherPool: mine.length - pickPoolPickableCompanies(mine, context).length - ownPool };
}

/** Nothing is said of the target pool: whoever opens it knows who is in there. */
export const pooledHiddenHint = ({ otherPool }: HiddenPooled): string | undefined =>
  otherPool > 0 ? `${otherPool} 家潜客已在其他触达助手的池中，不显示` : undefined;
