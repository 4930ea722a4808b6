import type { ApiResult } from '@/core/http';
import { readBeforeAction } from '@/core/http/read-before-action';
import { toSearchQuery } from '@/platform/search-query';
import { listBackgroundCheckCompanies } from '../api';
import { isActiveRecord } from '../rules/active';
import type { BackgroundCheckRecord } from '../types';

export const CHECKED_SINCE = '这家公司后来已重新背调，请查看最新的记录';

/** Whether a later check of the same company is running or has succeeded: then a retry would be charged needlessly. */
export async function isCheckedSince(failed: BackgroundCheckRecord): Promise<ApiResult<boolean>> {
  const { company_name, created_at } = failed;
  const query = { page: 1, page_size: 20, keyword: toSearchQuery(company_name) };
  const found = await readBeforeAction(() => listBackgroundCheckCompanies(query));
  if (found.error !== undefined) return found;
  // A repeated check keeps the time of its creation, but starts again.
  const isNewer = (record: BackgroundCheckRecord) =>
    isActiveRecord(record) ||
    (record.status === 'succeeded' && (record.started_at ?? record.created_at) > created_at);
  const isOfCompany = (record: BackgroundCheckRecord) => record.company_name === company_name;
  return { ...found, data: found.data.items.filter(isOfCompany).some(isNewer) };
}
