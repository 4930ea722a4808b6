import { onceFor } from '@/platform/once-for';
import type { ProspectCompany } from '../data/company';

export type Companies = readonly ProspectCompany[];

/** Reading this many companies takes seconds and megabytes, so it is only done for a screen that shows them. */
const LONG_LIST = 1000;
export const isLongList = (companies: Companies): boolean => companies.length > LONG_LIST;

export const companiesById = onceFor(
  (companies: Companies): ReadonlyMap<number, ProspectCompany> =>
    new Map(companies.map((company) => [company.id, company])),
);

interface Lists {
  companies: Companies;
  chatCardCompanies: Companies;
}
/** Finds a company in the lists in memory. */
export const findCompany = ({ companies, chatCardCompanies }: Lists, id: number) =>
  companiesById(companies).get(id) ?? companiesById(chatCardCompanies).get(id);

/** Excludes the recycle bin: the lists can contain deleted companies that a chat opened. */
export const activeCompanies = onceFor((companies: Companies): Companies =>
  companies.some(({ is_deleted }) => is_deleted)
    ? companies.filter(({ is_deleted }) => !is_deleted)
    : companies,
);

/** Counts companies by the chat card that found them. */
export const countByCard = onceFor((companies: Companies): ReadonlyMap<number, number> => {
  const counts = new Map<number, number>();
  for (const { chat_card_ids } of companies)
    for (const id of new Set(chat_card_ids)) counts.set(id, (counts.get(id) ?? 0) + 1);
  return counts;
});

/** Returns the companies found by one chat card; its list in memory also contains companies opened from elsewhere. */
export const companiesOfCard = (companies: Companies, cardId: number): Companies =>
  companies.filter(({ chat_card_ids }) => chat_card_ids?.includes(cardId));
