import { sendChange, type ApiResult, type FailedResult, type GoodResult, type Query } from '@/core/http';
import { listOf, number, recordWithoutNulls } from '@/core/http/read-record';
import { toSearchQuery } from '@/platform/search-query';
import type { ProspectCompany } from '../company';
import { readCompanies, readCompany, readTags } from '../read-company';
import type { ProspectTag } from '../tag';
import { readProspectFieldErrors, type ProspectFieldErrors } from './field-errors';
import { localFailure, parsed, readData, recordIf, request } from './request';

/** Selects the companies of a list. Without fields: all outside the recycle bin, for administrators also their members'. */
export interface ProspectListScope {
  chat_card_id?: number;
  company_basic_ids?: readonly number[];
  sort_order?: string;
  lifecycle?: 'active' | 'trash' | 'all';
  /** The member whose companies an administrator views. */
  specific_user_id?: string | null;
  sea_group_id?: number;
  outreach_agent_id?: number;
  q?: string;
}
interface ProspectListQuery extends ProspectListScope {
  page: number;
  page_size: number;
}
interface ProspectCompaniesPage {
  companies: ProspectCompany[];
  /** The number of companies on all pages. */
  total?: number | undefined;
}

const positiveOrUndefined = (id: number | undefined) => (id && id > 0 ? id : undefined);

const buildProspectListQueryParams = (query: ProspectListQuery): Query => ({
  page: query.page,
  page_size: query.page_size,
  chat_card_id: query.chat_card_id,
  company_basic_ids: query.company_basic_ids?.length ? query.company_basic_ids : undefined,
  sort_order: query.sort_order || undefined,
  lifecycle: query.lifecycle,
  specific_user_id: query.specific_user_id || undefined,
  sea_group_id: positiveOrUndefined(query.sea_group_id),
  outreach_agent_id: positiveOrUndefined(query.outreach_agent_id),
  q: toSearchQuery(query.q),
});

/** Reads one page; `data/pages.ts` reads whole lists. To get only the total, request a page of one. */
export async function getProspectCompaniesPage(
  query: ProspectListQuery,
): Promise<ApiResult<ProspectCompaniesPage>> {
  const response = await request<{ data?: unknown; total?: unknown }>(
    '/companies',
    {},
    buildProspectListQueryParams(query),
  );
  const total = response.error === undefined ? response.data?.total : undefined;
  return readData(response, (data) => {
    const companies = readCompanies(data);
    return companies && { companies, total: typeof total === 'number' ? total : undefined };
  });
}

export const getProspectCompanyDetail = async (
  id: number,
  { specific_user_id }: Pick<ProspectListScope, 'specific_user_id'> = {},
): Promise<ApiResult<ProspectCompany>> =>
  readData(
    await request(`/companies/${id}`, {}, { specific_user_id: specific_user_id || undefined }),
    readCompany,
  );

/** Fields that the edit form can send. `key_contact` replaces the whole list. */
export type ProspectCompanyChanges = Partial<Omit<ProspectCompany, 'id'>>;

/** Status 0: there was no response. */
type ProspectCompanyUpdate =
  | (GoodResult<ProspectCompany> & { fieldErrors?: undefined })
  | (FailedResult & { fieldErrors?: ProspectFieldErrors | undefined });

/** @param isSaved whether the stored company has the fields, which decides after a lost response */
export async function updateProspectCompany(
  id: number,
  fields: ProspectCompanyChanges,
  isSaved: (stored: ProspectCompany) => boolean,
): Promise<ProspectCompanyUpdate> {
  const response = await sendChange(
    'PATCH',
    `/prospect/companies/${id}`,
    { fields },
    {
      isCostly: false,
      read: () => getProspectCompanyDetail(id),
      find: (stored) => (isSaved(stored) ? stored : undefined),
    },
    parsed(readCompany),
  );
  if (response.error === undefined) return response;
  return { ...response, fieldErrors: readProspectFieldErrors(response.data) };
}

interface ProspectLifecycleResult {
  /** Every company that is now in the target state, including those that already were. */
  updated_ids: number[];
  updated_count: number;
  failed_count: number;
}

const readLifecycle = recordWithoutNulls<
  Pick<ProspectLifecycleResult, 'updated_ids'> & Partial<ProspectLifecycleResult>
>(
  { updated_ids: listOf(number), updated_count: number, failed_count: number },
  { required: ['updated_ids'] },
);

export type LifecycleAction = 'trash' | 'restore';

/** Moves companies into the recycle bin or back. */
export async function updateProspectLifecycle(
  action: LifecycleAction,
  company_basic_ids: readonly number[],
): Promise<ApiResult<ProspectLifecycleResult>> {
  if (!company_basic_ids.length) return localFailure('请选择潜客');
  return sendChange(
    'POST',
    `/prospect/companies/batch/${action}`,
    { company_basic_ids },
    'repeatable',
    parsed((data) => {
      const result = readLifecycle(data);
      if (!result) return null;
      const { updated_ids, updated_count = updated_ids.length } = result;
      const { failed_count = Math.max(company_basic_ids.length - updated_count, 0) } = result;
      return { updated_ids, updated_count, failed_count };
    }),
  );
}

export const markProspectCompanyAsRead = (id: number): Promise<ApiResult<{ id: number; is_read: true }>> =>
  sendChange(
    'POST',
    `/prospect/companies/${id}/read`,
    null,
    'bestEffort',
    parsed(
      recordIf<{ id: number; is_read: true }>(
        (data) => typeof data['id'] === 'number' && data['is_read'] === true,
      ),
    ),
  );

/** Replaces all tags of the company. */
export const replaceProspectCompanyTags = (
  id: number,
  change: { company_tag_ids: readonly number[] },
): Promise<ApiResult<ProspectTag[]>> =>
  sendChange(
    'PUT',
    `/prospect/companies/${id}/tags`,
    change,
    'repeatable',
    parsed((data) => readTags((data as { tags?: unknown } | null | undefined)?.tags)),
  );

/** Adds tags to companies; existing ones stay. */
export const batchBindProspectCompanyTags = (change: {
  company_basic_ids: readonly number[];
  company_tag_ids: readonly number[];
}): Promise<ApiResult<{ created_count: number }>> =>
  sendChange(
    'POST',
    '/prospect/companies/batch/tags',
    change,
    'repeatable',
    parsed(recordIf<{ created_count: number }>(({ created_count }) => typeof created_count === 'number')),
  );
