import type { ProspectCompany } from '../data/company';

type Companies = readonly ProspectCompany[];

/** The companies in the order in which they stood, new ones after them. Gives the very same list while nothing has changed. */
export function keepOrder(before: Companies, now: Companies): Companies {
  const places = new Map(before.map(({ id }, place) => [id, place]));
  const placeOf = ({ id }: ProspectCompany) => places.get(id) ?? places.size;
  const next = now.toSorted((a, b) => placeOf(a) - placeOf(b));
  return next.length === before.length && next.every((company, place) => company === before[place])
    ? before
    : next;
}
