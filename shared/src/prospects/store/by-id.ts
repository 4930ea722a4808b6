import { onceFor } from '@/platform/once-for';
import type { ProspectCompany } from '../data/company';

export type Companies = readonly ProspectCompany[];

export const companiesById = onceFor(
  (companies: Companies): ReadonlyMap<number, ProspectCompany> =>
    new Map(companies.map((company) => [company.id, company])),
);

/** Without those in the recycle bin: they get into the lists when a chat looks at one again. */
export const activeCompanies = onceFor((companies: Companies): Companies =>
  companies.some(({ is_deleted }) => is_deleted)
    ? companies.filter(({ is_deleted }) => !is_deleted)
    : companies,
);

/** How many of them each answer has found. */
export const foundByCards = onceFor((companies: Companies): ReadonlyMap<number, number> => {
  const counts = new Map<number, number>();
  for (const { chat_card_ids } of activeCompanies(companies))
    for (const id of new Set(chat_card_ids)) counts.set(id, (counts.get(id) ?? 0) + 1);
  return counts;
});

/** Those that one answer has found: its list in memory also holds companies that were opened from elsewhere. */
export const companiesOfCard = (companies: Companies, cardId: number): Companies =>
  companies.filter(({ chat_card_ids }) => chat_card_ids?.includes(cardId));
