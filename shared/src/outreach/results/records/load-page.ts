import type { ApiResult } from '@/core/http';
import { listOutreachEmailRecords } from '../../calls/results';
import type { OutreachEmailRecordsPage } from '../../model/email-record';

export const PAGE_SIZE = 20;

/**
 * Loads a page of the sent mails. Reading replies removes their mails from the unread list, which moves later ones
 * up. The page therefore starts `removedCount` mails earlier; otherwise some would be skipped. It can then consist of
 * parts of two of the service's pages.
 * @param removedCount how many mails of earlier pages have left the unread list
 */
export async function loadRecordsPage(
  filter: Parameters<typeof listOutreachEmailRecords>[0],
  page: number,
  removedCount: number,
): Promise<ApiResult<OutreachEmailRecordsPage>> {
  const start = (page - 1) * PAGE_SIZE - removedCount;
  const firstPage = Math.floor(start / PAGE_SIZE) + 1;
  const skippedCount = start % PAGE_SIZE;
  const fetchPage = (number: number) =>
    listOutreachEmailRecords({ ...filter, page: number, pageSize: PAGE_SIZE });
  const first = await fetchPage(firstPage);
  if (first.error !== undefined) return first;
  const items = first.data.items.slice(skippedCount);
  if (skippedCount) {
    const second = await fetchPage(firstPage + 1);
    if (second.error !== undefined) return second;
    items.push(...second.data.items.slice(0, skippedCount));
  }
  // The removed mails still count, or the last pages would disappear.
  return { ...first, data: { ...first.data, items, total: first.data.total + removedCount } };
}
