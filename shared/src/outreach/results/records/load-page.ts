import type { ApiResult } from '@/core/http';
import { listOutreachEmailRecords } from '../../calls/results';
import type { OutreachEmailRecordsPage } from '../../model/email-record';

export const PAGE_SIZE = 20;

/**
 * Loads a page of the sent mails. Reading replies removes their mails from the unread list, which moves later ones
 * up. The page therefore starts `removedCount` mails earlier; otherwise some would be skipped.
 * @param removedCount at most the number of mails before the page
 */
export async function loadRecordsPage(
  filter: Parameters<typeof listOutreachEmailRecords>[0],
  page: number,
  removedCount: number,
): Promise<ApiResult<OutreachEmailRecordsPage>> {
  const from = (page - 1) * PAGE_SIZE - removedCount;
  const [firstPage, skippedCount] = [Math.floor(from / PAGE_SIZE) + 1, from % PAGE_SIZE];
  const fetchPage = (number: number) =>
    listOutreachEmailRecords({ ...filter, page: number, pageSize: PAGE_SIZE });
  const response = await fetchPage(firstPage);
  if (response.error !== undefined || !removedCount) return response;
  const { data } = response;
  const next = skippedCount ? await fetchPage(firstPage + 1) : undefined;
  if (next?.error !== undefined) return next;
  const items = [...data.items.slice(skippedCount), ...(next?.data.items.slice(0, skippedCount) ?? [])];
  return { ...response, data: { ...data, items, total: data.total + removedCount } };
}
