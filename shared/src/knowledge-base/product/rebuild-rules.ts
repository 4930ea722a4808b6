import { number } from '@/core/http/read-record';
import { readUtc } from '@/platform/time';
import {
  KB_CODE_ACCESS_DENIED,
  KB_CODE_INVALID_URL,
  KB_CODE_NO_TENANT,
  KB_CODE_REBUILD_COOLDOWN,
  KB_CODE_REBUILD_LIMIT,
  KB_CODE_UNAVAILABLE,
} from '../api/error-codes';
import type { KbRebuildQuota } from '../api/records';
import { recordOrUndefined, type KbFailure } from '../api/result';
import { KB_SITE_NETWORK_TEXT, KB_URL_INVALID_TEXT } from '../sites/messages';

/** Limits for rebuilds, and error texts for refused ones. */

const HOUR = 60 * 60 * 1000;
type Quota = KbRebuildQuota | null | undefined;
type Times = Pick<KbRebuildQuota, 'resetsAt' | 'nextAvailableAt'>;

function windowsOf(quota: Quota): { name: string; left: number }[] {
  const windows = [
    { name: '24 小时内', window: quota?.window24h },
    { name: '90 天内', window: quota?.window90d },
  ];
  return windows.flatMap(({ name, window }) => {
    const [limit, used] = [number(window?.limit), number(window?.used)];
    return limit === null ? [] : [{ name, left: Math.max(0, limit - (used ?? 0)) }];
  });
}

/** Null if there is no limit. */
function remainingRebuilds(quota: Quota): number | null {
  const left = windowsOf(quota).map((window) => window.left);
  return left.length ? Math.min(...left) : null;
}
export const rebuildBlocked = (quota: Quota): boolean => !quota?.unlimited && remainingRebuilds(quota) === 0;

const leftText = (left: number): string => `还可重新构建 ${left} 次`;
export function rebuildQuotaLine(quota: Quota): string | null {
  const left = remainingRebuilds(quota);
  if (quota?.unlimited || left === null) return null;
  return left > 0 ? leftText(left) : '重新构建次数已用完';
}
export const rebuildWindowLines = (quota: Quota): string[] =>
  quota?.unlimited
    ? []
    : windowsOf(quota).map(({ name, left }) => name + (left > 0 ? leftText(left) : '已用完'));

/** The time of the next possible rebuild. */
export function rebuildTime(times: Partial<Times> | null | undefined): number | null {
  return (readUtc(times?.resetsAt) ?? readUtc(times?.nextAvailableAt))?.getTime() ?? null;
}
export function rebuildWaitMessage(
  times: Partial<Times> | null | undefined,
  now = Date.now(),
): string | null {
  const time = rebuildTime(times);
  return time === null ? null : `距下次可用还有 ${Math.max(1, Math.ceil((time - now) / HOUR))} 小时`;
}

function rebuildCooldownMessage(seconds: unknown): string {
  const wait = Number(seconds);
  const when = Number.isFinite(wait) && wait > 0 ? `等 ${Math.ceil(wait)} 秒再试` : '过一会儿再试';
  return `这个网址刚刚没抓成功，${when}`;
}

type KbRebuildFailure = Pick<KbFailure, 'status'> &
  Partial<Pick<KbFailure, 'errorCode' | 'reason' | 'details' | 'networkError'>>;

export function rebuildErrorMessage(failure: KbRebuildFailure, now = Date.now()): string {
  const { status, errorCode: code, reason, details, networkError } = failure;
  if (reason === 'kb_no_binding') return '还没有企业档案，请先建立企业档案';
  if (reason === 'kb_not_ready') return '这个企业档案还没准备好，稍后再试一次；一直这样请告诉管理员';
  if (reason === 'rebuild_limit' || code === KB_CODE_REBUILD_LIMIT)
    return `重新构建次数已用完，${rebuildWaitMessage(details, now) ?? '稍后再试'}`;
  if (reason === 'site_cooldown' || code === KB_CODE_REBUILD_COOLDOWN)
    return rebuildCooldownMessage(details?.['retryAfterSeconds']);
  if (reason === 'build_in_progress' || status === 409) return '正在构建中，请稍后再试';
  if (code === KB_CODE_UNAVAILABLE || status === 503) return '这次没提交成功，稍后再试一次';
  if (status === 403 || code === KB_CODE_ACCESS_DENIED) return '当前账号没有权限操作这个企业档案';
  if (code === KB_CODE_INVALID_URL) return KB_URL_INVALID_TEXT;
  if (code === KB_CODE_NO_TENANT) return '企业档案还没准备好，稍后再试';
  if (status === 400) return '网址看起来不太对，请填写完整官网地址再试';
  if (networkError) return KB_SITE_NETWORK_TEXT;
  if (status === 429) return '现在有点忙，这次没提交成功，稍后再试一次';
  return '重新构建没有提交成功，请稍后重试';
}

/** Error text for a rebuild from files, where a status of 400 is not about the address. */
export const rebuildFilesErrorMessage = (failure: KbRebuildFailure): string =>
  (failure.status === 400 && !failure.reason) || failure.status === 413
    ? '这些文件没能提交，请检查文件内容和大小后再试'
    : rebuildErrorMessage(failure);

const KNOWN_REASONS = [
  'kb_no_binding',
  'kb_not_ready',
  'rebuild_limit',
  'site_cooldown',
  'build_in_progress',
];
const KNOWN_CODES: readonly unknown[] = [
  KB_CODE_REBUILD_LIMIT,
  KB_CODE_REBUILD_COOLDOWN,
  KB_CODE_INVALID_URL,
  KB_CODE_ACCESS_DENIED,
  KB_CODE_UNAVAILABLE,
  KB_CODE_NO_TENANT,
];
/** Whether the failure has a specific text; others are logged. */
export const isKnownRebuildFailure = ({ status, errorCode, reason }: KbRebuildFailure): boolean =>
  KNOWN_REASONS.includes(reason ?? '') ||
  KNOWN_CODES.includes(errorCode) ||
  [400, 403, 409, 429, 503].includes(status);

/** Updates the limits with the details of a refused rebuild. */
export function quotaAfterFailure(quota: KbRebuildQuota, details: KbFailure['details']): KbRebuildQuota {
  const newQuota = recordOrUndefined(details?.['quota']) as KbRebuildQuota | undefined;
  const { resetsAt, nextAvailableAt } = (details ?? {}) as Partial<Times>;
  const base = newQuota ?? quota;
  return {
    ...base,
    resetsAt: resetsAt ?? base.resetsAt ?? null,
    nextAvailableAt: nextAvailableAt ?? base.nextAvailableAt ?? null,
  };
}
