import { readUtc } from '@/platform/time';
import type { KbTask } from '../api/records';
import { isKbTaskInProgress } from '../api/task-state';
import { buildModeLabel, buildStageLabel, taskLastChangedAt } from '../build/words';
import { revisionSummaryText } from '../history/revision-texts';
import { fmtMonthDayTime } from '../kit/text-formats';
import { siteSkipReasonText } from '../sites/messages';

/** How the list of builds tells of one. */

const isNewSite = ({ rebuild }: KbTask): boolean => rebuild?.mode === 'new_site';
export const rebuildTargetHost = (task: KbTask): string | null =>
  (isNewSite(task) && (task.rebuild?.targetHost || task.rebuild?.targetUrl)?.trim()) || null;

export function taskTitleText(task: KbTask): string {
  const host = rebuildTargetHost(task);
  return host ? `整理新站点 ${host}` : buildModeLabel(task.mode);
}
export function bannerTitle(task: KbTask): string {
  if (!rebuildTargetHost(task)) return `企业档案整理 · ${buildModeLabel(task.mode)}`;
  return isKbTaskInProgress(task.status) ? `正在${taskTitleText(task)}` : taskTitleText(task);
}

export const rebuildFailureNote = (task: KbTask): string | null =>
  task.status === 'failed' && isNewSite(task) ? '新站点没有建成，已保留原企业档案' : null;

/** What came of it, or why nothing did: in the service's words, else in those of the first site that failed. */
export function taskOutcome({ message, status, sites }: KbTask): string | null {
  const told = revisionSummaryText(message);
  if (told || status !== 'failed') return told;
  const failed = sites?.find((site) => site.status === 'failed');
  return failed?.message || siteSkipReasonText(failed?.reason);
}

const A_DAY = 24 * 60 * 60 * 1000;
/** For who finds everything as it was before, or empty. Where there is something to read, a failure is news for a day. */
export function taskFailure(task: KbTask, isEmpty: boolean): string | null {
  const endedAt = readUtc(taskLastChangedAt(task))?.getTime() ?? 0;
  if (task.status !== 'failed' || !(isEmpty || Date.now() - endedAt < A_DAY)) return null;
  return [rebuildFailureNote(task) ?? '上一次整理没有成功', taskOutcome(task)].filter(Boolean).join('：');
}

export const clockOf = (time: string): string => fmtMonthDayTime(time).slice(-5);
function timeSpan({ startedAt, updatedAt, finishedAt }: KbTask): string {
  const start = fmtMonthDayTime(startedAt || updatedAt);
  return finishedAt ? `${start} – ${clockOf(finishedAt)}` : start;
}

function doingNow({ status, mode }: KbTask): string {
  if (status === 'created') return '正在准备整理…';
  if (status === 'pending') return '等待开始整理…';
  return mode === 'enrich' ? '正在整理上传资料…' : '正在整理官网内容…';
}
export function bannerMeta(task: KbTask): string {
  const isGoingOn = !task.finishedAt && isKbTaskInProgress(task.status);
  return [timeSpan(task), isGoingOn && doingNow(task), taskOutcome(task)].filter(Boolean).join(' · ');
}
export function historyMeta(task: KbTask): string {
  const { stage, status } = task;
  return stage && isKbTaskInProgress(status)
    ? `${timeSpan(task)} · ${buildStageLabel(stage)}`
    : timeSpan(task);
}
