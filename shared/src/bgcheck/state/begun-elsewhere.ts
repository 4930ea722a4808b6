import type { StoreApi } from 'zustand';
import type { ApiResult } from '@/core/http';
import { readBefore } from '@/core/http/read-before';
import { CLOCK_TOLERANCE_MS, readUtc } from '@/platform/time';
import { getProspectCompanyDetail } from '@/prospects/data/calls/companies';
import type { CustomerContextValue } from '@/prospects/store/store';
import { getBackgroundCheckUpload, listBackgroundCheckCompanies } from '../api';
import { classifyProspectBackground } from '../rules/prospects';
import type { BackgroundCheckRecord } from '../types';
import { handedIn } from './handed-in';

const PAGE_SIZE = 20;

/** The rows of an upload that were submitted, also by another window or a phone. */
export async function readSubmittedRows(uploadId: string): Promise<ApiResult<ReadonlySet<number>>> {
  const now = await readBefore(() => getBackgroundCheckUpload(uploadId));
  return now.error === undefined ? { ...now, data: new Set(now.data.submitted_row_nos) } : now;
}

/** Those of these prospects whose checks have begun, also in another window or by a submission whose answer was lost. */
export async function readBegunProspects(
  prospects: StoreApi<CustomerContextValue>,
  ids: readonly number[],
): Promise<ApiResult<ReadonlySet<number>>> {
  const answers = await Promise.all(ids.map((id) => readBefore(() => getProspectCompanyDetail(id))));
  const begun = new Set<number>();
  for (const answer of answers) {
    // One that was deleted meanwhile has not begun.
    if (answer.error !== undefined && answer.status !== 404) return answer;
    if (answer.error !== undefined || classifyProspectBackground(answer.data) === 'unchecked') continue;
    const { id, background_check_in_progress, has_background_check } = answer.data;
    prospects.getState().patchCompany(id, { background_check_in_progress, has_background_check });
    begun.add(id);
  }
  return { data: begun, status: 200 };
}

/** What was created since a submission was first sent. */
const isSince = ({ created_at }: BackgroundCheckRecord, since: number): boolean =>
  Number(readUtc(created_at)) >= since - CLOCK_TOLERANCE_MS;

/** The records since then, whatever the page's list is searched for. */
async function readRecordsSince(since: number): Promise<ApiResult<BackgroundCheckRecord[]>> {
  const found: BackgroundCheckRecord[] = [];
  for (let page = 1; ; page += 1) {
    const query = { page, page_size: PAGE_SIZE };
    const answer = await readBefore(() => listBackgroundCheckCompanies(query));
    if (answer.error !== undefined) return answer;
    const { items, total } = answer.data;
    const recent = items.filter((record) => isSince(record, since));
    found.push(...recent);
    if (recent.length < items.length || !items.length || page * PAGE_SIZE >= total)
      return { data: found, status: 200 };
  }
}

/** Typed companies whose checks have begun although the answer was lost, from all submissions that name one of these. */
export async function readBegunTyped(names: readonly string[]): Promise<ApiResult<ReadonlySet<string>>> {
  const unanswered = handedIn.withAnyOf(names);
  if (!unanswered.length) return { data: new Set(), status: 200 };
  const records = await readRecordsSince(Math.min(...unanswered.map(({ since }) => since)));
  if (records.error !== undefined) return records;
  const begun = unanswered.flatMap((sent) =>
    sent.typed.filter((name) =>
      records.data.some((record) => record.company_name === name && isSince(record, sent.since)),
    ),
  );
  return { ...records, data: new Set(begun) };
}
