import type { ProspectCompany } from '../data/company';

/**
 * Lays what the service sends over what is known. Whatever did not change stays the very same object, companies and lists
 * alike: rows and screens redraw only for what is another one.
 */

export type Companies = readonly ProspectCompany[];

export function areCompanyValuesEqual(a: unknown, b: unknown): boolean {
  if (Object.is(a, b)) return true;
  if (typeof a !== 'object' || typeof b !== 'object' || !a || !b) return false;
  if (Array.isArray(a) !== Array.isArray(b)) return false;
  const [one, other] = [a as Record<string, unknown>, b as Record<string, unknown>];
  const names = Object.keys(one);
  return (
    names.length === Object.keys(other).length &&
    names.every((name) => Object.hasOwn(other, name) && areCompanyValuesEqual(one[name], other[name]))
  );
}

/** Fields that were not sent stay as they are. */
export function mergeCompanyWithPrevious<Company extends ProspectCompany>(
  previous: Company,
  incoming: Partial<ProspectCompany>,
): Company {
  const names = Object.keys(incoming) as (keyof ProspectCompany)[];
  return names.every((name) => areCompanyValuesEqual(previous[name], incoming[name]))
    ? previous
    : { ...previous, ...incoming };
}

const byId = (companies: Companies) => new Map(companies.map((company) => [company.id, company]));
const orSame = (current: Companies, next: Companies): Companies =>
  next.length === current.length && next.every((company, at) => company === current[at]) ? current : next;

/** The incoming list in its own order. */
export function reconcileCompaniesWithPrevious(current: Companies, incoming: Companies): Companies {
  const known = byId(current);
  return orSame(
    current,
    incoming.map((company) => {
      const previous = known.get(company.id);
      return previous ? mergeCompanyWithPrevious(previous, company) : company;
    }),
  );
}

/** The current list in its order, brought up to date; new companies at the end. */
export function mergeCompaniesForIncrementalDisplay(current: Companies, incoming: Companies): Companies {
  const fresh = byId(incoming);
  const updated = current.map((company) => {
    const next = fresh.get(company.id);
    fresh.delete(company.id);
    return next ? mergeCompanyWithPrevious(company, next) : company;
  });
  return orSame(current, [...updated, ...fresh.values()]);
}

/** Changes one company; a list without it stays as it is. */
export function mapCompanyInList(
  list: Companies,
  id: number,
  change: (company: ProspectCompany) => ProspectCompany,
): Companies {
  const at = list.findIndex((company) => company.id === id);
  const company = list[at];
  if (!company) return list;
  const next = change(company);
  return next === company ? list : list.with(at, next);
}

export const upsertCompanyInList = (list: Companies, company: ProspectCompany): Companies =>
  list.some(({ id }) => id === company.id)
    ? mapCompanyInList(list, company.id, (known) => mergeCompanyWithPrevious(known, company))
    : [...list, company];
