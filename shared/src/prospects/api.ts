import { apiCall, readAllPages } from '@/core/http';
import type { ProspectCompany } from './company';

const PAGE_SIZE = 100;

/** Every company of a list that an answer produced, deleted ones too; null when a page could not be read. */
export async function readCardCompanies(cardId: number): Promise<ProspectCompany[] | null> {
  const { items, failure } = await readAllPages(
    (page) =>
      apiCall<{ data?: ProspectCompany[]; total?: number }>(
        '/prospect/companies',
        {},
        { chat_card_id: cardId, lifecycle: 'all', page, page_size: PAGE_SIZE },
      ),
    ({ data, total }) => data && { items: data, total, size: PAGE_SIZE },
  );
  return failure ? null : items;
}

export const readCompany = (id: number) => apiCall<{ data?: ProspectCompany }>(`/prospect/companies/${id}`);
