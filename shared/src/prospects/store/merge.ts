import type { ProspectCompany } from '../data/company';
import { companiesById, type Companies } from './company-lists';

/**
 * Merges responses into known companies. Unchanged companies and lists keep their identity, so that only changed rows
 * render again. A company that is another object than when a request started was changed here and is newer than the
 * response.
 */

function areCompanyValuesEqual(a: unknown, b: unknown): boolean {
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

/** Fields missing in `incoming` stay unchanged. */
function mergeCompanyWithPrevious<Company extends ProspectCompany>(
  previous: Company,
  incoming: Partial<ProspectCompany>,
): Company {
  const names = Object.keys(incoming) as (keyof ProspectCompany)[];
  return names.every((name) => areCompanyValuesEqual(previous[name], incoming[name]))
    ? previous
    : { ...previous, ...incoming };
}

/** Whether a company has been changed, added or removed between two states of a list. */
export const isChangedSince = (before: Companies, current: Companies, id: number): boolean =>
  before !== current && companiesById(before).get(id) !== companiesById(current).get(id);

/**
 * Updates the current list with one page and appends new companies.
 *
 * @param atRequest the list when the page was requested
 */
export function mergeCompaniesForIncrementalDisplay(
  current: Companies,
  incoming: Companies,
  atRequest: Companies = current,
): Companies {
  const currentById = companiesById(current);
  const changedById = new Map<number, ProspectCompany>();
  for (const company of incoming) {
    if (isChangedSince(atRequest, current, company.id)) continue;
    const previous = currentById.get(company.id);
    const next = previous ? mergeCompanyWithPrevious(previous, company) : company;
    if (next !== previous) changedById.set(company.id, next);
  }
  if (!changedById.size) return current;
  const added = [...changedById.values()].filter(({ id }) => !currentById.has(id));
  return [...current.map((company) => changedById.get(company.id) ?? company), ...added];
}

/**
 * Sorts a completely loaded list in the service's order. Companies on no page are removed, unless they were added or
 * changed here since `atStart`; `keepMissing` keeps them if the pages were inconsistent.
 */
export function reconcileCompaniesWithPrevious(
  current: Companies,
  order: Companies,
  { atStart, keepMissing }: { atStart: Companies; keepMissing: boolean },
): Companies {
  const currentById = companiesById(current);
  const orderedById = companiesById(order);
  const next = [
    ...order.flatMap(({ id }) => currentById.get(id) ?? []),
    ...current.filter(
      ({ id }) => !orderedById.has(id) && (keepMissing || isChangedSince(atStart, current, id)),
    ),
  ];
  return next.length === current.length && next.every((company, index) => company === current[index])
    ? current
    : next;
}
