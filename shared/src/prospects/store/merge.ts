import type { ProspectCompany } from '../data/company';
import { companiesById, type Companies } from './by-id';

/**
 * Lays what the service sends over what is known. Whatever did not change stays the very same object, companies and lists
 * alike: rows and screens redraw only for what is another one. That also tells what was changed here since a request went
 * out: it is another object than in the list of that moment, and newer than the answer.
 */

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

/** Whether a company has been changed, added or removed between two states of a list. */
export const isChangedSince = (before: Companies, now: Companies, id: number): boolean =>
  before !== now && companiesById(before).get(id) !== companiesById(now).get(id);

/**
 * The current list in its order, brought up to date by one page; new companies at the end.
 *
 * @param asked the list when the page was asked for
 */
export function mergeCompaniesForIncrementalDisplay(
  current: Companies,
  incoming: Companies,
  asked: Companies = current,
): Companies {
  const known = companiesById(current);
  const fresh = new Map<number, ProspectCompany>();
  for (const company of incoming) {
    if (isChangedSince(asked, current, company.id)) continue;
    const previous = known.get(company.id);
    const next = previous ? mergeCompanyWithPrevious(previous, company) : company;
    if (next !== previous) fresh.set(company.id, next);
  }
  if (!fresh.size) return current;
  const added = [...fresh.values()].filter(({ id }) => !known.has(id));
  return [...current.map((company) => fresh.get(company.id) ?? company), ...added];
}

/**
 * Puts a list whose every page has come into the service's order. What is in no page has gone, unless it came or changed
 * here since `begun`; `keepsAll` where the pages cannot tell.
 */
export function reconcileCompaniesWithPrevious(
  current: Companies,
  order: Companies,
  { begun, keepsAll }: { begun: Companies; keepsAll: boolean },
): Companies {
  const known = companiesById(current);
  const named = companiesById(order);
  const next = [
    ...order.flatMap(({ id }) => known.get(id) ?? []),
    ...current.filter(({ id }) => !named.has(id) && (keepsAll || isChangedSince(begun, current, id))),
  ];
  return next.length === current.length && next.every((company, at) => company === current[at])
    ? current
    : next;
}
