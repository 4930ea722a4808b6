/*
 * Turns one task record into the Chinese texts under which a build appears: titles, outcome,
 * failure notice and the line of times. Most of the choices hang on whether the task rebuilds the
 * knowledge base for a new site and on its status. Lines made of several parts are built as arrays
 * whose empty entries are filtered out before joining, so a missing part leaves no stray
 * separator. Nothing is stored here, but the failure notice reads the clock, so its result can
 * change while the task stays the same.
 */
import { readUtc } from '@/platform/time';
import type { KbTask } from '../api/records';
import { isKbTaskInProgress } from '../api/task-state';
import { buildModeLabel, buildStageLabel, taskLastChangedAt } from '../build/labels';
import { revisionSummaryText } from '../history/revision-texts';
import { fmtMonthDayTime } from '../kit/text-formats';
import { siteSkipReasonText } from '../sites/messages';

/** Texts for the builds in the list. */

const isNewSite = ({ rebuild }: KbTask): boolean => rebuild?.mode === 'new_site';
/**
 * Null unless the mode is new_site and a target remains after trimming. An empty targetHost falls
 * through to targetUrl, so the title may show a whole URL.
 */
const rebuildTargetHost = (task: KbTask): string | null =>
  (isNewSite(task) && (task.rebuild?.targetHost || task.rebuild?.targetUrl)?.trim()) || null;

export function taskTitleText(task: KbTask): string {
  const host = rebuildTargetHost(task);
  return host ? `整理新站点 ${host}` : buildModeLabel(task.mode);
}
export function latestTaskTitle(task: KbTask): string {
  if (!rebuildTargetHost(task)) return `企业档案整理 · ${buildModeLabel(task.mode)}`;
  return isKbTaskInProgress(task.status) ? `正在${taskTitleText(task)}` : taskTitleText(task);
}

export const rebuildFailureNote = (task: KbTask): string | null =>
  task.status === 'failed' && isNewSite(task) ? '新站点没有建成，已保留原企业档案' : null;

/** The result of a build or the reason of its failure: the service's text, else that of the first failed site. */
export function taskOutcome({ message, status, sites }: KbTask): string | null {
  const summary = revisionSummaryText(message);
  // A summary wins whatever the status; a task that has not failed stops here even without one, so
  // its sites are not searched for errors.
  if (summary || status !== 'failed') return summary;
  const failed = sites?.find((site) => site.status === 'failed');
  // `||` lets an empty site message fall through to the text for the skip reason.
  return failed?.message || siteSkipReasonText(failed?.reason);
}

const DAY_MS = 24 * 60 * 60 * 1000;
/** The overview's notice about a failed build. Shown for a day, or as long as the knowledge base is empty. */
export function taskFailure(task: KbTask, isEmpty: boolean): string | null {
  // A missing or unreadable time becomes 0, the year 1970, which is far more than a day ago: such
  // a failure is shown only while the knowledge base is empty.
  const endedAt = readUtc(taskLastChangedAt(task))?.getTime() ?? 0;
  if (task.status !== 'failed' || !(isEmpty || Date.now() - endedAt < DAY_MS)) return null;
  return [rebuildFailureNote(task) ?? '上一次整理没有成功', taskOutcome(task)].filter(Boolean).join('：');
}

/** "09:05" */
export const clockOf = (time: string): string => fmtMonthDayTime(time).slice(-5);
/**
 * The end shows its clock time without the day, also when the build ran past midnight. Without
 * finishedAt the start stands alone.
 */
function timeSpan({ startedAt, updatedAt, finishedAt }: KbTask): string {
  const start = fmtMonthDayTime(startedAt || updatedAt);
  return finishedAt ? `${start} – ${clockOf(finishedAt)}` : start;
}

function runningText({ status, mode }: KbTask): string {
  if (status === 'created') return '正在准备整理…';
  if (status === 'pending') return '等待开始整理…';
  return mode === 'enrich' ? '正在整理上传资料…' : '正在整理官网内容…';
}
export function bannerMeta(task: KbTask): string {
  // Both tests are needed: a task that already has an end time gets no running text, even if its
  // status still says it is in progress.
  const isRunning = !task.finishedAt && isKbTaskInProgress(task.status);
  return [timeSpan(task), isRunning && runningText(task), taskOutcome(task)].filter(Boolean).join(' · ');
}
export function historyMeta(task: KbTask): string {
  const { stage, status } = task;
  return stage && isKbTaskInProgress(status)
    ? `${timeSpan(task)} · ${buildStageLabel(stage)}`
    : timeSpan(task);
}
