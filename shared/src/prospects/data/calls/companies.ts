import {
  apiCall,
  readAllPages,
  readBody,
  type ApiResult,
  type PagedRead,
  type PagedReading,
  type Query,
} from '@/core/http';
import type { ProspectCompany } from '../company';
import { readCompanies, readCompany } from '../read-company';

/** Which companies a list is about. Nothing: all of the user's own that are not in the recycle bin. */
export interface ProspectListScope {
  chat_card_id?: number;
  company_basic_ids?: readonly number[];
  sort_order?: string;
  lifecycle?: 'active' | 'trash' | 'all';
  date?: string;
  /** An administrator looks at this member's. */
  specific_user_id?: string | null;
  sea_group_id?: number;
  outreach_agent_id?: number;
  q?: string;
}
export interface ProspectListQuery extends ProspectListScope {
  page: number;
  page_size: number;
}

export const DEFAULT_PAGE_SIZE = 50;

const positive = (id: number | undefined) => (id && id > 0 ? id : undefined);

export const buildProspectListQueryParams = (query: ProspectListQuery): Query => ({
  page: query.page,
  page_size: query.page_size,
  chat_card_id: query.chat_card_id,
  company_basic_ids: query.company_basic_ids?.length ? query.company_basic_ids : undefined,
  sort_order: query.sort_order || undefined,
  lifecycle: query.lifecycle,
  date: query.date || undefined,
  specific_user_id: query.specific_user_id || undefined,
  sea_group_id: positive(query.sea_group_id),
  outreach_agent_id: positive(query.outreach_agent_id),
  q: query.q?.trim() || undefined,
});

interface PageBody {
  data?: unknown;
  total?: number;
}

/** Every company of a list, page by page. */
export const fetchAllProspectCompanies = (
  scope: ProspectListScope,
  reading: PagedReading<ProspectCompany> = {},
  page_size = DEFAULT_PAGE_SIZE,
): Promise<PagedRead<ProspectCompany>> =>
  readAllPages(
    (page) =>
      apiCall<PageBody>(
        '/prospect/companies',
        {},
        buildProspectListQueryParams({ ...scope, page, page_size }),
      ),
    ({ data, total }) => ({ items: readCompanies(data), total, size: page_size }),
    reading,
  );

export const getProspectCompanyDetail = async (
  id: number,
  { specific_user_id }: Pick<ProspectListScope, 'specific_user_id'> = {},
): Promise<ApiResult<ProspectCompany>> =>
  readBody(
    await apiCall<{ data?: unknown }>(
      `/prospect/companies/${id}`,
      {},
      { specific_user_id: specific_user_id || undefined },
    ),
    ({ data }) => readCompany(data),
  );

export const markProspectCompanyAsRead = (id: number): Promise<ApiResult> =>
  apiCall(`/prospect/companies/${id}/read`, { method: 'POST' });
