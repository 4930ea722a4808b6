import type { ProspectCompany } from '../data/company';

export type Companies = readonly ProspectCompany[];

/** Made once for each list, however many rows ask. */
export function once<List extends object, Index>(make: (list: List) => Index): (list: List) => Index {
  const made = new WeakMap<List, Index>();
  return (list) => {
    let index = made.get(list);
    if (index === undefined) made.set(list, (index = make(list)));
    return index;
  };
}

export const companiesById = once(
  (companies: Companies): ReadonlyMap<number, ProspectCompany> =>
    new Map(companies.map((company) => [company.id, company])),
);

/** Without those in the recycle bin: they get into the lists when a chat looks at one again. */
export const activeCompanies = once((companies: Companies): Companies =>
  companies.some(({ is_deleted }) => is_deleted)
    ? companies.filter(({ is_deleted }) => !is_deleted)
    : companies,
);

/** How many of them each answer has found. */
export const foundByCards = once((companies: Companies): ReadonlyMap<number, number> => {
  const counts = new Map<number, number>();
  for (const { chat_card_ids } of activeCompanies(companies))
    for (const id of new Set(chat_card_ids)) counts.set(id, (counts.get(id) ?? 0) + 1);
  return counts;
});

/** Those that one answer has found: its list in memory also holds companies that were opened from elsewhere. */
export const companiesOfCard = (companies: Companies, cardId: number): Companies =>
  companies.filter(({ chat_card_ids }) => chat_card_ids?.includes(cardId));
