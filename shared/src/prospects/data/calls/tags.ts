import { apiCall, jsonRequest, readList, type ApiResult } from '@/core/http';
import { readTags } from '../read-company';
import type { ProspectTag } from '../tag';

export const getProspectTags = async (): Promise<ApiResult<{ items: ProspectTag[] }>> =>
  readList(await apiCall<{ data?: unknown }>('/prospect/tags'), ({ data }) => ({
    items: readTags(data)?.filter((tag) => !tag.is_deleted),
  }));

/** Adds these tags to each of the companies; those that have them already keep them. */
export const batchBindProspectCompanyTags = (wanted: {
  company_basic_ids: readonly number[];
  company_tag_ids: readonly number[];
}): Promise<ApiResult> => apiCall('/prospect/companies/batch/tags', jsonRequest('POST', wanted));
