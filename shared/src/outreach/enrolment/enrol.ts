import { reasonOf } from '@/core/errors';
import { isResponseLost, isOutcomeUnknown, readWithRetries } from '@/core/http/lost-response';
import { addOutreachPoolMembers, removeOutreachPoolMembers } from '../calls/pool';
import { companyIds } from './company-ids';
import {
  enrollCompanyIdsToStart,
  newlyEnrolledCompanyIds,
  rejectionNote,
  rollbackCompanyIds,
} from './pool-rows';
import { readWaiting, startOutreachForCompanies } from './start';
import { START_FAILED } from './start-failures';
import {
  forgetUnfinished,
  leftUnfinished,
  noteUnfinished,
  unlessAtWorkElsewhere,
  whileStarting,
} from './unfinished';
import type { OutreachEnrollResult, OutreachStartResult } from './types';

/** Two sentences, whether or not the first one has its full stop. */
export const joinSentences = (first: string, second: string | undefined): string =>
  second ? `${first}${first.endsWith('。') ? '' : '。'}${second}` : first;

/** Takes companies out again whose outreach has not begun; gives why that failed. */
async function rollbackFailedPoolEnrollments(
  agentId: number,
  ids: readonly number[],
): Promise<string | undefined> {
  if (!ids.length) return undefined;
  const answer = await removeOutreachPoolMembers(agentId, ids);
  if (answer.error === undefined) return undefined;
  // The service was away, or the user has signed out meanwhile.
  if (isOutcomeUnknown(answer)) noteUnfinished(agentId, 'unremoved', ids);
  return reasonOf(answer, '移出触达池失败');
}

function whatHappened(
  { startedCompanyIds, failedCompanyIds, warning, error = START_FAILED }: OutreachStartResult,
  rollBackError: string | undefined,
): Pick<OutreachEnrollResult, 'message' | 'tone'> {
  if (!startedCompanyIds.length) {
    const message = rollBackError
      ? `启动失败：${error}。已尝试移出触达池，但移出失败：${rollBackError}`
      : `启动失败，未加入触达池：${error}`;
    return { message, tone: 'error' };
  }
  if (failedCompanyIds.length) {
    const after = rollBackError
      ? `失败公司移出触达池时出错：${rollBackError}`
      : '启动失败的公司已移出触达池。';
    return { message: joinSentences(warning ?? '部分启动成功', after), tone: 'warning' };
  }
  const count = startedCompanyIds.length;
  return { message: `已加入触达池并启动${count === 1 ? '' : `（${count}）`}`, tone: 'success' };
}

async function startEnrolled(agentId: number, ids: readonly number[], newlyEnrolled: ReadonlySet<number>) {
  const started = await startOutreachForCompanies(agentId, ids);
  const { startedCompanyIds, failedCompanyIds } = started;
  const rollBackError = await rollbackFailedPoolEnrollments(
    agentId,
    rollbackCompanyIds(failedCompanyIds, newlyEnrolled),
  );
  return { startedCompanyIds, failedCompanyIds, ...whatHappened(started, rollBackError) };
}

/**
 * Goes on where the client was closed between joining and starting; gives what happened, if there was anything to do. Those of
 * which the user was told that they had failed leave the pool instead.
 */
export const finishLeftBehind = (
  agentId: number,
): Promise<Pick<OutreachEnrollResult, 'message' | 'tone'> | null> =>
  unlessAtWorkElsewhere(agentId, () => finish(agentId));

async function finish(agentId: number) {
  const left = () => ({
    unstarted: leftUnfinished(agentId, 'unstarted'),
    unremoved: leftUnfinished(agentId, 'unremoved'),
  });
  if (!Object.values(left()).flat().length) return null;
  const waiting = await readWaiting(agentId);
  if (!waiting) return null;
  // The others were started before the end came, or somebody has decided about them since.
  const stillWaiting = (id: number) => waiting.includes(id);
  const { unstarted, unremoved } = left();
  forgetUnfinished(agentId, 'unstarted', unstarted);
  forgetUnfinished(agentId, 'unremoved', unremoved);
  await rollbackFailedPoolEnrollments(agentId, unremoved.filter(stillWaiting));
  const ids = unstarted.filter(stillWaiting);
  return ids.length ? whileStarting(agentId, ids, () => startEnrolled(agentId, ids, new Set(ids))) : null;
}

/**
 * Puts companies into an assistant's pool and has it begin with them. One whose outreach cannot begin does not stay
 * there, unless it was there before.
 */
export function enrollAndStartOutreach(
  agentId: number,
  given: readonly unknown[],
): Promise<OutreachEnrollResult> {
  const ids = companyIds(given);
  // From here on: the client may be closed before it hears that they have joined.
  return whileStarting(agentId, ids, () => enrollAndStart(agentId, ids));
}

async function enrollAndStart(agentId: number, ids: readonly number[]): Promise<OutreachEnrollResult> {
  const refused = (message: string): OutreachEnrollResult => ({
    ok: false,
    enrolled: false,
    startedCompanyIds: [],
    failedCompanyIds: [...ids],
    message,
    tone: 'error',
  });
  if (!ids.length) return refused('没有可加入的潜客');
  forgetUnfinished(agentId, 'unremoved', ids);
  const add = () => addOutreachPoolMembers(agentId, ids);
  const first = await add();
  // They may have joined although the answer was lost, and nobody would start them. Asked again, the service says so.
  const isUnheard = isResponseLost(first);
  const added = isUnheard ? await readWithRetries(add) : first;
  if (isUnheard && isOutcomeUnknown(added)) noteUnfinished(agentId, 'unremoved', ids);
  if (added.error !== undefined) return refused(reasonOf(added, '加入触达池失败'));
  const note = rejectionNote(added.data, ids);
  const toStart = enrollCompanyIdsToStart(added.data);
  if (!toStart.length) return refused(note ?? '没有可加入的潜客');

  // The second answer calls those members that the first request has let in.
  const waiting = isUnheard ? await readWaiting(agentId) : null;
  const newlyEnrolled = waiting ? new Set(waiting) : newlyEnrolledCompanyIds(added.data);
  const result = await startEnrolled(agentId, toStart, newlyEnrolled);
  return {
    ...result,
    ok: result.startedCompanyIds.length > 0,
    enrolled: true,
    message: joinSentences(result.message, note),
  };
}
