import type { StoreApi } from 'zustand';
import type { ApiResult } from '@/core/http';
import { readBeforeAction } from '@/core/http/read-before-action';
import { unansweredRequests, type UnansweredRequest } from '@/core/http/unanswered-requests';
import { getProspectCompanyDetail } from '@/prospects/data/calls/companies';
import type { CustomerContextValue } from '@/prospects/store/store';
import { getBackgroundCheckUpload, listBackgroundCheckCompanies } from '../api';
import { classifyProspectBackground } from '../rules/prospects';
import type { BackgroundCheckRecord } from '../types';

const PAGE_SIZE = 20;
/** A submission whose companies are not among this many newer records was never received. */
const MAX_NEWER = 100;
const idOf = ({ record_id }: BackgroundCheckRecord): string => String(record_id);

/** Loads the submitted rows of an upload, including those from other windows and devices. */
export async function readSubmittedRows(uploadId: string): Promise<ApiResult<ReadonlySet<number>>> {
  const upload = await readBeforeAction(() => getBackgroundCheckUpload(uploadId));
  return upload.error === undefined ? { ...upload, data: new Set(upload.data.submitted_row_nos) } : upload;
}

/**
 * Finds the prospects whose checks have started, in any window or by a submission whose response was lost, and updates
 * them in the store.
 */
export async function readStartedProspects(
  prospects: StoreApi<CustomerContextValue>,
  ids: readonly number[],
): Promise<ApiResult<ReadonlySet<number>>> {
  const responses = await Promise.all(ids.map((id) => readBeforeAction(() => getProspectCompanyDetail(id))));
  const started = new Set<number>();
  for (const response of responses) {
    const isDeleted = response.status === 404;
    if (isDeleted) continue;
    if (response.error !== undefined) return response;
    if (classifyProspectBackground(response.data) === 'unchecked') continue;
    const { id, background_check_in_progress, has_background_check } = response.data;
    prospects.getState().patchCompany(id, { background_check_in_progress, has_background_check });
    started.add(id);
  }
  return { data: started, status: 200 };
}

const readRecords = (page: number) =>
  readBeforeAction(() => listBackgroundCheckCompanies({ page, page_size: PAGE_SIZE }));

/** Loads the records that are newer than these, regardless of the page's search and filter. */
async function readNewerRecords(known: readonly string[]): Promise<ApiResult<BackgroundCheckRecord[]>> {
  const newer: BackgroundCheckRecord[] = [];
  for (let page = 1; ; page += 1) {
    const response = await readRecords(page);
    if (response.error !== undefined) return response;
    const { items, total } = response.data;
    const end = items.findIndex((record) => known.includes(idOf(record)));
    newer.push(...items.slice(0, end < 0 ? undefined : end));
    if (end >= 0 || !items.length || page * PAGE_SIZE >= total) return { data: newer, status: 200 };
  }
}

/** Loads the ids of the newest records before a submission. Records above them are new. */
export async function readNewestIds(): Promise<ApiResult<string[]>> {
  const newest = await readRecords(1);
  return newest.error === undefined ? { ...newest, data: newest.data.items.map(idOf) } : newest;
}

/**
 * Finds the submissions whose checks have started although the response was lost: newer records contain all of their companies. If
 * they contain only some, another device may have checked these.
 */
export async function readStartedSubmissions(scope: string): Promise<ApiResult<UnansweredRequest[]>> {
  const started: UnansweredRequest[] = [];
  for (const submission of unansweredRequests.of(scope)) {
    const { items, known, token } = submission;
    if (!known) continue;
    const newer = await readNewerRecords(known);
    if (newer.error !== undefined) return newer;
    const names = new Set(newer.data.map(({ company_name: name }) => name));
    if (items.every((name) => names.has(name))) started.push(submission);
    else if (newer.data.length > MAX_NEWER) unansweredRequests.forget(token);
  }
  return { data: started, status: 200 };
}
