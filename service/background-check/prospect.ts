import type { World } from '../core';
import { domainOf } from '../prospects/import/company-domain';
import type { ProspectCompany } from '../prospects/records';
import { companiesOf } from '../prospects/seed';
import type { CheckedCompany } from './records';
import { checkTasks } from './seed';

type Named = Pick<CheckedCompany, 'company_name' | 'domain'>;

/** Finds the user's company with the same domain or, failing that, the same name. */
export function prospectFinder(world: World, user_id: string): (item: Named) => ProspectCompany | undefined {
  const companies = new Map<string, ProspectCompany>();
  const add = (key: string, company: ProspectCompany) => {
    if (key && !companies.has(key)) companies.set(key, company);
  };
  for (const company of companiesOf(world, user_id)) {
    if (company.deleted_at) continue;
    add(company.domain.toLowerCase(), company);
    add(company.display_name.trim().toLowerCase(), company);
  }
  return ({ domain, company_name }) =>
    (domain ? companies.get(domainOf(domain)) : undefined) ??
    companies.get(company_name.trim().toLowerCase());
}

/** Marks a company that is new among the user's own, if it was checked earlier. */
export function recallCheck(world: World, company: ProspectCompany): void {
  // The sample checks are created when the user first opens them.
  if (!world.has(checkTasks)) return;
  const name = company.display_name.trim().toLowerCase();
  company.has_background_check ||= world
    .ownedBy(checkTasks, company.user_id)
    .flatMap(({ items }) => items)
    .some(
      ({ status, domain, company_name }) =>
        status === 'succeeded' &&
        (company_name.trim().toLowerCase() === name ||
          (company.domain !== '' && domainOf(domain ?? '') === company.domain)),
    );
}
