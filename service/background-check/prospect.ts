import type { World } from '../core/world';
import { domainOf } from '../prospects/import/recognise';
import type { ProspectCompany } from '../prospects/records';
import { companiesOf } from '../prospects/seed';
import type { CheckedCompany } from './records';

type Named = Pick<CheckedCompany, 'company_name' | 'domain'>;

/** Looks companies up in the user's pool: the same domain, else the same name. */
export function prospectFinder(world: World, user_id: string): (item: Named) => ProspectCompany | undefined {
  const known = new Map<string, ProspectCompany>();
  const add = (key: string, company: ProspectCompany) => {
    if (key && !known.has(key)) known.set(key, company);
  };
  for (const company of companiesOf(world, user_id)) {
    if (company.deleted_at) continue;
    add(company.domain.toLowerCase(), company);
    add(company.display_name.trim().toLowerCase(), company);
  }
  return ({ domain, company_name }) =>
    (domain ? known.get(domainOf(domain)) : undefined) ?? known.get(company_name.trim().toLowerCase());
}
