import { beforeEach, expect, test, vi } from 'vitest';
import { ACCOUNTS } from '../../../../../service/account/seed';
import { testService } from '../../../../../service/testing';
import { markOnboardingFirstAccessed } from './first-access';

const service = testService({ as: 'newcomer' });
const { user_id } = ACCOUNTS.newcomer;
const path = `/user-info/${user_id}`;
const mark = () => markOnboardingFirstAccessed(user_id, '');

beforeEach(() => void vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] }));

test('marks the tour as seen after up to four attempts, and only once', async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  vi.spyOn(console, 'error').mockReturnValue();
  service.faults.add({ path: '/user-info/:id', method: 'PATCH', status: 500, times: 7 });
  const first = mark();
  expect(mark()).toBe(first);
  await vi.advanceTimersByTimeAsync(4000);
  await expect(first).resolves.toBe('failed');

  const second = mark();
  await vi.advanceTimersByTimeAsync(4000);
  await expect(second).resolves.toBe('confirmed');
  await expect(mark()).resolves.toBe('skipped');
  expect(service.sent(`PATCH ${path}`)).toHaveLength(8);
});
