import type { ApiResult } from '@/core/http';
import { listOutreachEmailRecords } from '../../calls/results';
import type { OutreachEmailRecordsPage } from '../../model/email-record';

export const PAGE_SIZE = 20;

/**
 * A page of the sent mails. Whoever reads unread replies takes them out of the list, and those behind them move up: the
 * next page begins so many earlier, or they would never be seen.
 */
export async function readRecordsPage(
  filter: Parameters<typeof listOutreachEmailRecords>[0],
  page: number,
  left: number,
): Promise<ApiResult<OutreachEmailRecordsPage>> {
  const from = (page - 1) * PAGE_SIZE - left;
  const [first, rest] = [Math.floor(from / PAGE_SIZE) + 1, from % PAGE_SIZE];
  const ask = (number: number) => listOutreachEmailRecords({ ...filter, page: number, pageSize: PAGE_SIZE });
  const response = await ask(first);
  if (response.error !== undefined || !left) return response;
  const { data } = response;
  const next = rest ? await ask(first + 1) : undefined;
  if (next?.error !== undefined) return next;
  const items = [...data.items.slice(rest), ...(next?.data.items.slice(0, rest) ?? [])];
  return { ...response, data: { ...data, items, total: data.total + left } };
}
