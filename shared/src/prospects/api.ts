import { apiCall, readAllPages, readBody, type ApiResult, type PagedRead } from '@/core/http';
import type { ProspectCompany } from './company';

const PAGE_SIZE = 100;

/** Every company of a list that an answer produced, deleted ones too. */
export const readCardCompanies = (cardId: number): Promise<PagedRead<ProspectCompany>> =>
  readAllPages(
    (page) =>
      apiCall<{ data?: ProspectCompany[]; total?: number }>(
        '/prospect/companies',
        {},
        { chat_card_id: cardId, lifecycle: 'all', page, page_size: PAGE_SIZE },
      ),
    ({ data, total }) => ({ items: data, total, size: PAGE_SIZE }),
  );

export const readCompany = async (id: number): Promise<ApiResult<ProspectCompany>> =>
  readBody(await apiCall<{ data?: ProspectCompany }>(`/prospect/companies/${id}`), ({ data }) =>
    data?.id ? data : undefined,
  );
