import { act, renderHook } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { betweenSessions } from '@/core/session/current-session';
import { subscribeCrossPlatformEvents } from '@/platform/events';
import { Toast } from '@/platform/toast';
import { ClientStores } from '@/testing/client-stores';
import { testService } from '../../../../service/testing';
import { OUTREACH_POOL_REFRESH_EVENT } from '../events';
import { useOutreachContext } from '../store';

const service = testService({ as: 'complete' });
const DONE = { data: { status: 'done', recommended_count: 3 } };
const refreshed = vi.fn();
subscribeCrossPlatformEvents({ [OUTREACH_POOL_REFRESH_EVENT]: refreshed });
afterEach(() => void refreshed.mockClear());

test('saves the form first and runs one search at a time; an invalid form stops it', async () => {
  service.faults.add({ path: '/agents/:id/reviews/generate', body: DONE });
  const { result } = renderHook(() => useOutreachContext(), { wrapper: ClientStores });
  await act(() => result.current.loadAgentForEdit(21));
  act(() => result.current.updateForm({ name: 'Luna 2' }));
  const submit = () => result.current.fillPool(21, { saveFirst: true });
  await act(() => Promise.all([submit(), submit()]));
  expect(service.sent('PUT /agents/21')).toMatchObject([{ name: 'Luna 2' }]);
  expect(service.sent('POST /agents/21/reviews/generate')).toHaveLength(1);
  expect(refreshed.mock.calls).toEqual([[{ agentId: 21 }]]);
  expect(Toast.getState().message?.text1).toBe('已生成补池推荐 3 家（待确认）');
  act(() => result.current.updateForm({ name: '' }));
  await act(submit);
  expect(service.sent('POST /agents/21/reviews/generate')).toHaveLength(1);
  expect(result.current.poolFillAgentIds).toEqual([]);
});

test('starts a search if the user clicks during the status check', async () => {
  service.faults.add({ path: '/agents/:id/reviews/generate/status', body: DONE, slow: 50 });
  service.faults.add({ path: '/agents/:id/reviews/generate', body: DONE });
  const { result } = renderHook(() => useOutreachContext(), { wrapper: ClientStores });
  await act(() => Promise.all([result.current.followPoolFill(21), result.current.fillPool(21)]));
  expect(service.sent('POST /agents/21/reviews/generate')).toHaveLength(1);
});

test('does not report a search that has already ended', async () => {
  service.faults.add({ path: '/agents/:id/reviews/generate/status', body: DONE });
  const { result } = renderHook(() => useOutreachContext(), { wrapper: ClientStores });
  await act(() => result.current.followPoolFill(21));
  expect(refreshed).not.toHaveBeenCalled();
});

test('does not report a search to the next user', async () => {
  service.faults.add({ path: '/agents/:id/reviews/generate', body: DONE, slow: 50 });
  const { result } = renderHook(() => useOutreachContext(), { wrapper: ClientStores });
  await act(async () => {
    const search = result.current.fillPool(21);
    await vi.waitFor(() => expect(service.sent('POST /agents/21/reviews/generate')).toHaveLength(1));
    await betweenSessions(async () => undefined);
    await search;
  });
  expect(refreshed).not.toHaveBeenCalled();
});
