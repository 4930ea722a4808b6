import type { ProspectCompany } from '../data/company';
import { activeConditions, type ProspectAdvancedFilter } from './model';

/** Returns the companies that match all conditions; the same list if no condition is active. */
export function applyProspectAdvancedFilter<Companies extends readonly ProspectCompany[]>(
  companies: Companies,
  filter: ProspectAdvancedFilter,
): Companies | ProspectCompany[] {
  const tests = activeConditions(filter).map(({ condition, value }) => condition.test(value));
  return tests.length ? companies.filter((company) => tests.every((test) => test(company))) : companies;
}
