import type { StoreApi } from 'zustand';
import type { ApiResult } from '@/core/http';
import { GATEWAY_TIMEOUT, isResponseLost, LATE_CHECK_MS, LATE_MS, TOO_BUSY } from '@/core/http/lost-response';
import { unansweredRequests, type RequestPart } from '@/core/http/unanswered-requests';
import { pauseInSession } from '@/core/session/current-session';
import type { CustomerContextValue } from '@/prospects/store/store';
import { createBackgroundCheckTask } from '../api';
import { isCheckedSince } from '../records/checked-since';
import type { BackgroundCheckCompanyInput, NewBackgroundCheckTask } from '../types';
import { announceStarted } from './announce-started';
import { readNewestIds, readStartedProspects, readSubmittedRows } from './started-elsewhere';
import type { NewChecks } from './types';

export const namesOf = (companies: readonly BackgroundCheckCompanyInput[]): string[] =>
  companies.map(({ company_name: name }) => name);

type Prospects = StoreApi<CustomerContextValue>;

/** Whether some of these checks were started elsewhere since the confirmation was opened. */
async function isStartedElsewhere(checks: NewChecks, prospects: Prospects): Promise<ApiResult<boolean>> {
  switch (checks.kind) {
    case 'typed':
      return { data: false, status: 200 };
    case 'repeated':
      return isCheckedSince(checks.failed);
    case 'prospects': {
      const ids = checks.companies.flatMap(({ prospect_company_basic_id: id }) => id ?? []);
      const started = await readStartedProspects(prospects, ids);
      return started.error === undefined ? { ...started, data: started.data.size > 0 } : started;
    }
    case 'sheet': {
      const submitted = await readSubmittedRows(checks.uploadId);
      if (submitted.error !== undefined) return submitted;
      const isSubmitted = ({ source_row: row }: BackgroundCheckCompanyInput) => submitted.data.has(row!);
      return { ...submitted, data: checks.companies.some(isSubmitted) };
    }
  }
}

/**
 * Returns whether the checks can be sent, because none was started elsewhere. Stores the newest records, which tell after a
 * lost response whether the checks have started.
 */
export async function prepareChecks(
  checks: NewChecks,
  parts: readonly RequestPart[],
  prospects: Prospects,
): Promise<ApiResult<boolean>> {
  // The others were sent before, so the service recognizes their tokens.
  const newParts = parts.filter(({ known }) => !known);
  if (!newParts.length) return { data: true, status: 200 };
  const started = await isStartedElsewhere(checks, prospects);
  if (started.error !== undefined) return started;
  if (started.data) return { ...started, data: false };
  const newest = await readNewestIds();
  if (newest.error !== undefined) return newest;
  for (const { token } of newParts) unansweredRequests.keep(token, 0, { known: newest.data });
  return { ...newest, data: true };
}

/** How often a request is sent while its responses are lost: twice at once, then every `LATE_CHECK_MS`. */
function maxAttemptsAfter({ status }: ApiResult): number {
  // The service may still be at work.
  if (status === GATEWAY_TIMEOUT) return 2 + LATE_MS / LATE_CHECK_MS;
  // A broken connection is usually back after two pauses. Without a network, waiting does not help.
  return navigator.onLine ? 4 : 2;
}

/**
 * Creates a task. While responses are lost, the request is sent again: its token makes that safe, and the response tells whether the
 * task exists.
 */
async function createTask(request: NewBackgroundCheckTask) {
  let response = await createBackgroundCheckTask(request);
  let attempts = 1;
  while (isResponseLost(response) && attempts < maxAttemptsAfter(response)) {
    if (attempts > 1) await pauseInSession(LATE_CHECK_MS);
    attempts += 1;
    const again = await createBackgroundCheckTask(request);
    // A lost session or a busy service says nothing about the attempts before.
    if (again.status !== 401 && !TOO_BUSY.includes(again.status)) response = again;
  }
  return { response, attempts };
}

const SOURCES = { typed: 'info', repeated: 'info', prospects: 'prospect', sheet: 'sheet' } as const;

/** The companies that a task contains. Another window may have created it with the same token, but with other companies. */
function companiesIn(
  taskNames: readonly string[],
  companies: readonly BackgroundCheckCompanyInput[],
): readonly BackgroundCheckCompanyInput[] {
  // Compared by name only if some are missing, since the service may spell names differently.
  if (taskNames.length >= companies.length) return companies;
  return companies.filter(({ company_name: name }) => taskNames.includes(name));
}

/** Sends one part of a submission. Returns its task and the companies that the task contains. */
export async function sendPart(checks: NewChecks, { token, items }: RequestPart, typedNote: string) {
  const note = typedNote.trim();
  const companies = checks.companies.filter(({ company_name: name }) => items.includes(name));
  const request: NewBackgroundCheckTask = {
    client_token: token,
    source: SOURCES[checks.kind],
    confirmed: true,
    companies,
    // The note applies only to uploaded files.
    ...(checks.kind === 'sheet' && { upload_id: checks.uploadId, ...(note && { extra_note: note }) }),
  };
  const { response, attempts } = await createTask(request);
  // Another page may have found the checks in the records. Announcing them again would remove companies typed since.
  const isAnnounced = !unansweredRequests.get(token);
  unansweredRequests.settle(token, response, attempts);
  if (response.error !== undefined) return response;
  const taskNames = response.data.items.map(({ company_name: name }) => name);
  const started = companiesIn(taskNames, companies);
  if (checks.kind === 'typed' && !isAnnounced) announceStarted([...namesOf(started), ...taskNames]);
  return { ...response, data: { task: response.data, started } };
}
