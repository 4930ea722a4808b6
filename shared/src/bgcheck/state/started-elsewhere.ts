import type { StoreApi } from 'zustand';
import type { ApiResult } from '@/core/http';
import { readBefore } from '@/core/http/read-before';
import { CLOCK_TOLERANCE_MS, readUtc } from '@/platform/time';
import { getProspectCompanyDetail } from '@/prospects/data/calls/companies';
import type { CustomerContextValue } from '@/prospects/store/store';
import { getBackgroundCheckUpload, listBackgroundCheckCompanies } from '../api';
import { classifyProspectBackground } from '../rules/prospects';
import type { BackgroundCheckRecord } from '../types';
import { pendingSubmissions } from './pending-submissions';

const PAGE_SIZE = 20;

/** Loads the submitted rows of an upload, including those from other windows and devices. */
export async function readSubmittedRows(uploadId: string): Promise<ApiResult<ReadonlySet<number>>> {
  const upload = await readBefore(() => getBackgroundCheckUpload(uploadId));
  return upload.error === undefined ? { ...upload, data: new Set(upload.data.submitted_row_nos) } : upload;
}

/** Finds the prospects whose checks have started, in any window or by a submission whose response was lost. */
export async function readStartedProspects(
  prospects: StoreApi<CustomerContextValue>,
  ids: readonly number[],
): Promise<ApiResult<ReadonlySet<number>>> {
  const responses = await Promise.all(ids.map((id) => readBefore(() => getProspectCompanyDetail(id))));
  const started = new Set<number>();
  for (const response of responses) {
    // 404: the company was deleted.
    if (response.error !== undefined && response.status !== 404) return response;
    if (response.error !== undefined || classifyProspectBackground(response.data) === 'unchecked') continue;
    const { id, background_check_in_progress, has_background_check } = response.data;
    prospects.getState().patchCompany(id, { background_check_in_progress, has_background_check });
    started.add(id);
  }
  return { data: started, status: 200 };
}

/** Whether a record was created after the given time, with a tolerance for wrong clocks. */
const isSince = ({ created_at }: BackgroundCheckRecord, since: number): boolean =>
  Number(readUtc(created_at)) >= since - CLOCK_TOLERANCE_MS;

/** Loads all records since then, regardless of the page's search and filter. */
async function readRecordsSince(since: number): Promise<ApiResult<BackgroundCheckRecord[]>> {
  const found: BackgroundCheckRecord[] = [];
  for (let page = 1; ; page += 1) {
    const query = { page, page_size: PAGE_SIZE };
    const response = await readBefore(() => listBackgroundCheckCompanies(query));
    if (response.error !== undefined) return response;
    const { items, total } = response.data;
    const recent = items.filter((record) => isSince(record, since));
    found.push(...recent);
    if (recent.length < items.length || !items.length || page * PAGE_SIZE >= total)
      return { data: found, status: 200 };
  }
}

/**
 * Finds typed companies whose checks have started although the response was lost. Includes all companies of submissions that
 * contain one of `names`.
 */
export async function readStartedTyped(names: readonly string[]): Promise<ApiResult<ReadonlySet<string>>> {
  const unconfirmed = pendingSubmissions.withAnyOf(names);
  if (!unconfirmed.length) return { data: new Set(), status: 200 };
  const records = await readRecordsSince(Math.min(...unconfirmed.map(({ since }) => since)));
  if (records.error !== undefined) return records;
  const started = unconfirmed.flatMap((submission) =>
    submission.typed.filter((name) =>
      records.data.some((record) => record.company_name === name && isSince(record, submission.since)),
    ),
  );
  return { ...records, data: new Set(started) };
}
