import { apiCall, type ApiResult } from '@/core/http';
import type { ProspectCompany } from './company';

const PAGE_SIZE = 100;

/** Every company of a list that an answer produced, deleted ones too; null when a page could not be read. */
export async function readCardCompanies(cardId: number): Promise<ProspectCompany[] | null> {
  const companies: ProspectCompany[] = [];
  for (let page = 1; ; page++) {
    const { data, error } = await apiCall<{ data?: ProspectCompany[]; total?: number }>(
      '/prospect/companies',
      {},
      { chat_card_id: cardId, lifecycle: 'all', page, page_size: PAGE_SIZE },
    );
    if (error !== undefined || !Array.isArray(data?.data)) return null;
    companies.push(...data.data);
    if (!data.data.length || companies.length >= (data.total ?? 0)) return companies;
  }
}

export const readCompany = (id: number): Promise<ApiResult<{ data?: ProspectCompany }>> =>
  apiCall(`/prospect/companies/${id}`);
