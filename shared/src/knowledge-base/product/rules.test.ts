import { expect, test } from 'vitest';
import type { KbTask } from '../api/records';
import { buildErrorMessage } from './build-refusal';
import { nextPollDelay, reconcileOptimisticKbTask, type Submission } from './reconcile';
import { quotaAfterFailure, rebuildBlocked, rebuildErrorMessage, rebuildWindowLines } from './rebuild-rules';

const NOW = Date.parse('2026-05-01T12:00:00Z');
const in3Hours = '2026-05-01T15:00:00Z';
const task = (taskId: string, status: KbTask['status']): KbTask => ({ taskId, status });
const local: Submission = { task: task('a', 'pending'), isSending: false, keepUntil: NOW + 1 };

test('keeps a submitted task until the service lists it or its time is over', () => {
  const after = (latest: KbTask | null, now = NOW, submission: Submission | null = local) =>
    reconcileOptimisticKbTask(submission, latest, now)?.task.taskId;
  expect(after(task('a', 'running'))).toBe('a');
  expect(after(task('a', 'succeeded'))).toBeUndefined();
  expect(after(task('b', 'running'))).toBe('b');
  expect(after(task('b', 'succeeded'))).toBe('a');
  expect(after(null, NOW + 1)).toBeUndefined();
  expect(after(null, NOW + 1, { ...local, isSending: true })).toBe('a');
  expect([
    nextPollDelay(true, 0, NOW),
    nextPollDelay(false, NOW + 1, NOW),
    nextPollDelay(false, NOW, NOW),
  ]).toEqual([4000, 1500, null]);
});

test('blocks rebuilds at the smaller of two limits', () => {
  const quota = { window24h: { limit: 1, used: 1 }, window90d: { limit: 3, used: 1 } };
  expect(rebuildBlocked(quota)).toBe(true);
  expect(rebuildWindowLines(quota)).toEqual(['24 小时内已用完', '90 天内还可重新构建 2 次']);
  expect(rebuildBlocked({ ...quota, unlimited: true })).toBe(false);
  expect(rebuildBlocked(undefined)).toBe(false);
  expect(quotaAfterFailure(quota, { resetsAt: in3Hours })).toMatchObject({ ...quota, resetsAt: in3Hours });
});

test.each([
  [{ status: 409 }, '正在构建中，请稍后再试'],
  [{ status: 0, networkError: true }, '网络不太好，这次没提交成功，再试一次'],
  [
    { status: 429, errorCode: 52146, details: { resetsAt: in3Hours } },
    '重新构建次数已用完，距下次可用还有 3 小时',
  ],
  [{ status: 429, errorCode: 52146 }, '重新构建次数已用完，稍后再试'],
  [
    { status: 429, reason: 'site_cooldown', details: { retryAfterSeconds: 44.2 } },
    '这个网址刚刚没抓成功，等 45 秒再试',
  ],
  [{ status: 400, errorCode: 52131 }, '这个网址不能用，检查一下是不是填完整了'],
  [{ status: 500 }, '重新构建没有提交成功，请稍后重试'],
])('finds the text for a rebuild refused with %o', (failure, text) =>
  expect(rebuildErrorMessage(failure, NOW)).toBe(text),
);

test.each([
  ['正在整理中，请稍后再试', '正在整理中，请稍后再试'],
  ['请求失败', '企业档案正在建立中'],
])('finds the text for a build refused with "%s" during another build', (error, text) => {
  const failure = { status: 409, errorCode: 52132, error, conflict: true, networkError: false } as const;
  expect(buildErrorMessage({ success: false, ...failure }, '')).toBe(text);
});
