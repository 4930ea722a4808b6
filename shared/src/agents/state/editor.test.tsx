import { act, renderHook } from '@testing-library/react';
import { expect, test } from 'vitest';
import { ClientStores } from '@/testing/client-stores';
import { testService } from '../../../../service/testing';
import { useAgentContext } from '../store';

const service = testService({ as: 'complete' });
const schedule = { path: '/agents/7/schedule', method: 'GET', status: 500, times: 1 } as const;

async function openFinder() {
  const view = renderHook(() => useAgentContext(), { wrapper: ClientStores });
  await act(() => view.result.current.editAgent(7));
  return () => view.result.current;
}

test('a timetable that could not be read is not overwritten, and can be read again', async () => {
  service.faults.add(schedule);
  const now = await openFinder();
  expect(now().editor?.schedule.state).toBe('failed');
  act(() => now().updateCreateForm({ name: '南欧灯具买家' }));
  expect(await act(() => now().updateAgent())).toBe(7);
  expect(now().agents[0]?.name).toBe('南欧灯具买家');
  expect(service.sent('PUT /agents/7/schedule')).toEqual([]);
  await act(() => now().retrySchedule());
  expect(now().editor?.schedule).toMatchObject({ state: 'ready', value: { schedule_cron: '0 9 * * *' } });
});

test('of two agents opened in quick turn the later one stays; a save keeps to the agent that it was pressed for', async () => {
  const now = await openFinder();
  act(() => now().updateCreateForm({ description: '新的说明' }));
  const saving = now().updateAgent();
  await act(() => Promise.all([now().editAgent(7), now().editAgent(8)]));
  await act(() => saving);
  expect(now().editor).toMatchObject({ editingAgentId: 8, createForm: { name: '北美户外渠道' } });
  expect(service.sent('PUT /agents/7')).toMatchObject([{ description: '新的说明' }]);
});
