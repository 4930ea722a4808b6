import { renderHook } from '@testing-library/react';
import { beforeEach, expect, test, vi } from 'vitest';
import { ClientStores } from '@/testing/client-stores';
import { testService } from '../../../../service/testing';
import { prospectTags } from '../../../../service/prospects/seed';
import { useAllTags } from './use-all-tags';

const service = testService({ as: 'complete' });
beforeEach(() => void vi.spyOn(console, 'error').mockReturnValue());

test('reads tags until that succeeds, also if there are none', async () => {
  vi.useFakeTimers({ shouldAdvanceTime: true });
  service.faults.add({ path: '/prospect/tags', method: 'GET', status: 500, times: 2 });
  service.world.set(prospectTags, []);
  renderHook(useAllTags, { wrapper: ClientStores });
  const readings = () => service.sent('GET /prospect/tags').length;
  await vi.waitFor(() => expect(readings()).toBe(3));
  await vi.advanceTimersByTimeAsync(30_000);
  expect(readings()).toBe(3);
});
