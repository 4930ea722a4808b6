import { reasonOf } from '@/core/errors';
import { isResponseLost, isOutcomeUnknown, readWithRetries } from '@/core/http/lost-response';
import { CHANGE_TIMEOUT_MS, startTimeout } from '@/core/timeouts';
import { addOutreachPoolMembers, removeOutreachPoolMembers } from '../calls/pool';
import { toValidIds } from './valid-ids';
import {
  enrollCompanyIdsToStart,
  newlyEnrolledCompanyIds,
  rejectionNote,
  rollbackCompanyIds,
} from './pool-rows';
import { readUnstarted, startOutreachForCompanies, type OutreachStartResult } from './start';
import {
  removeUnfinished,
  readUnfinished,
  addUnfinished,
  runIfNotStartingElsewhere,
  trackStart,
  type Unfinished,
} from './unfinished';
import type { OutreachEnrollResult } from './types';

/** Joins two sentences and adds a missing full stop. */
export const joinSentences = (first: string, second: string | undefined): string =>
  second ? `${first}${first.endsWith('。') ? '' : '。'}${second}` : first;

/** Removes companies whose outreach could not be started; returns the error if that fails. */
async function rollbackFailedPoolEnrollments(
  agentId: number,
  ids: readonly number[],
): Promise<string | undefined> {
  if (!ids.length) return undefined;
  const response = await removeOutreachPoolMembers(agentId, ids);
  if (response.error === undefined) return undefined;
  // `resumeUnfinishedEnrolments` tries again.
  if (isOutcomeUnknown(response)) addUnfinished(agentId, 'unremoved', ids);
  return reasonOf(response, '移出触达池失败');
}

function describeResult(
  { startedCompanyIds, warning, error }: OutreachStartResult,
  removalError: string | undefined,
): Pick<OutreachEnrollResult, 'message' | 'tone'> {
  if (error !== undefined) {
    const message = removalError
      ? `启动失败：${error}。已尝试移出触达池，但移出失败：${removalError}`
      : `启动失败，未加入触达池：${error}`;
    return { message, tone: 'error' };
  }
  if (warning !== undefined) {
    const after = removalError ? `失败公司移出触达池时出错：${removalError}` : '启动失败的公司已移出触达池。';
    return { message: joinSentences(warning, after), tone: 'warning' };
  }
  const count = startedCompanyIds.length;
  return { message: `已加入触达池并启动${count === 1 ? '' : `（${count}）`}`, tone: 'success' };
}

async function startEnrolled(agentId: number, ids: readonly number[], newlyEnrolled: ReadonlySet<number>) {
  const started = await startOutreachForCompanies(agentId, ids);
  const { startedCompanyIds, failedCompanyIds } = started;
  const removalError = await rollbackFailedPoolEnrollments(
    agentId,
    rollbackCompanyIds(failedCompanyIds, newlyEnrolled),
  );
  return { startedCompanyIds, failedCompanyIds, ...describeResult(started, removalError) };
}

/** Adds companies to a pool. After a lost response they may be in it, so the request is repeated to learn which to start. */
async function addToPool(agentId: number, ids: readonly number[]) {
  // For all attempts together, since a dialog waits for them.
  const timeout = startTimeout(CHANGE_TIMEOUT_MS);
  const add = () => addOutreachPoolMembers(agentId, ids, 'reject', timeout.signal);
  const first = await add();
  const wasRepeated = isResponseLost(first);
  const added = wasRepeated ? await readWithRetries(add) : first;
  timeout.stop();
  // They may be in the pool, but the user is told that they were not added.
  if (wasRepeated && isOutcomeUnknown(added)) addUnfinished(agentId, 'unremoved', ids);
  return { added, wasRepeated };
}

async function enrollAndStart(agentId: number, ids: readonly number[]): Promise<OutreachEnrollResult> {
  const refused = (message: string): OutreachEnrollResult => ({
    isAnyStarted: false,
    hasChangedPool: false,
    startedCompanyIds: [],
    failedCompanyIds: [...ids],
    message,
    tone: 'error',
  });
  if (!ids.length) return refused('没有可加入的潜客');
  // The user wants them in the pool again.
  removeUnfinished(agentId, 'unremoved', ids);
  const { added, wasRepeated } = await addToPool(agentId, ids);
  if (added.error !== undefined) return refused(reasonOf(added, '加入触达池失败'));
  const note = rejectionNote(added.data, ids);
  const toStart = enrollCompanyIdsToStart(added.data);
  if (!toStart.length) return refused(note ?? '没有可加入的潜客');

  // A repeated request reports companies added by the first one as existing members.
  const unstartedIds = wasRepeated ? await readUnstarted(agentId) : null;
  const newlyEnrolled = unstartedIds ? new Set(unstartedIds) : newlyEnrolledCompanyIds(added.data);
  const result = await startEnrolled(agentId, toStart, newlyEnrolled);
  return {
    ...result,
    isAnyStarted: result.startedCompanyIds.length > 0,
    hasChangedPool: true,
    message: joinSentences(result.message, note),
  };
}

/**
 * Adds companies to an assistant's pool and starts their outreach. Companies that fail to start are removed again, unless
 * they were in the pool before.
 */
export function enrollAndStartOutreach(
  agentId: number,
  companyIds: readonly unknown[],
): Promise<OutreachEnrollResult> {
  const ids = toValidIds(companyIds);
  // Recorded before the request, since the client may be closed before the response arrives.
  return trackStart(agentId, ids, () => enrollAndStart(agentId, ids));
}

/**
 * Starts companies whose enrolment was interrupted when the client was closed, and returns the result, or null if it
 * tried none. Companies whose start was reported as failed are removed instead.
 */
export const resumeUnfinishedEnrolments = (
  agentId: number,
): Promise<Pick<OutreachEnrollResult, 'message' | 'tone'> | null> =>
  runIfNotStartingElsewhere(agentId, () => resumeUnfinished(agentId));

async function resumeUnfinished(agentId: number) {
  const hasUnfinished = (task: Unfinished) => readUnfinished(agentId, task).length > 0;
  if (!hasUnfinished('unstarted') && !hasUnfinished('unremoved')) return null;
  const unstartedIds = await readUnstarted(agentId);
  if (!unstartedIds) return null;
  /** Clears the record of a task. Returns its companies, except those that were started or removed in the meantime. */
  const takeUnfinished = (task: Unfinished): number[] => {
    const ids = readUnfinished(agentId, task);
    removeUnfinished(agentId, task, ids);
    return ids.filter((id) => unstartedIds.includes(id));
  };
  await rollbackFailedPoolEnrollments(agentId, takeUnfinished('unremoved'));
  // Taken only now, so that they stay recorded if the client is closed during the removal.
  const ids = takeUnfinished('unstarted');
  return ids.length ? trackStart(agentId, ids, () => startEnrolled(agentId, ids, new Set(ids))) : null;
}
