import { toSearchQuery } from '@/platform/search-query';
import { listBackgroundCheckCompanies } from '../api';
import { countActiveFilters, EMPTY_COMPANY_RECORD_FILTER } from '../records/filter';
import { isActiveRecord } from '../rules/active';
import type { BackgroundCheckRecord } from '../types';
import type { RecordQuery, RecordsAndQueue } from './types';

const RECORD_PAGE_SIZE = 20;
/** How many pages, from the current one on, are searched for records that have left it. */
const MAX_SEARCHED_PAGES = 5;

type Records = readonly BackgroundCheckRecord[];

export const countRecordPages = (total: number): number => Math.max(1, Math.ceil(total / RECORD_PAGE_SIZE));
export const isFiltered = ({ keyword, filter }: Pick<RecordQuery, 'keyword' | 'filter'>): boolean =>
  keyword !== '' || countActiveFilters(filter) > 0;

export const readRecordPage = ({ page, keyword, filter: { source, status } }: RecordQuery) =>
  listBackgroundCheckCompanies({
    page,
    page_size: RECORD_PAGE_SIZE,
    keyword: toSearchQuery(keyword),
    source: source === 'all' ? undefined : source,
    status: status === 'all' ? undefined : status,
  });

/**
 * Searches the pages around this one, without the filter, for the current state of these records. Those not found were
 * deleted, or are further away. Returns the records unchanged if loading fails.
 */
async function reloadRecords(records: Records, page: number): Promise<Records> {
  const missing = new Set(records.map(({ record_id }) => record_id));
  const found: BackgroundCheckRecord[] = [];
  // Starts one page earlier, since a deletion may have moved them up.
  for (let at = Math.max(1, page - 1); at < page + MAX_SEARCHED_PAGES; at += 1) {
    const response = await readRecordPage({ page: at, keyword: '', filter: EMPTY_COMPANY_RECORD_FILTER });
    if (response.error !== undefined) return records;
    for (const record of response.data.items) if (missing.delete(record.record_id)) found.push(record);
    if (!missing.size || at >= countRecordPages(response.data.total)) break;
  }
  return found;
}

/**
 * Returns the records to keep as `movedAway`, in their current state: those that were shown, now or earlier, and are missing in
 * the new list.
 */
export async function readMovedAway(
  newList: Records,
  { records, movedAway, page }: Pick<RecordsAndQueue, 'records' | 'movedAway' | 'page'>,
): Promise<Records> {
  const listed = new Set(newList.map(({ record_id }) => record_id));
  const isUnlisted = ({ record_id }: BackgroundCheckRecord) => !listed.has(record_id);
  const movedEarlier = movedAway.filter(isUnlisted);
  const movedNow = (records ?? []).filter(isUnlisted);
  const moved = [...movedEarlier, ...movedNow];
  // Records that moved away earlier only change while their check is active.
  const mayHaveChanged = movedNow.length > 0 || movedEarlier.some(isActiveRecord);
  return mayHaveChanged ? reloadRecords(moved, page) : moved;
}
