import { act, renderHook, waitFor } from '@testing-library/react';
import { expect, test } from 'vitest';
import { emitCrossPlatformEvent } from '@/platform/events';
import { ClientStores } from '@/testing/client-stores';
import { testService } from '../../../service/testing';
import { useCreditStore } from './store';

const service = testService({ as: 'complete' });

test('refreshes survey records when the user returns to the window', async () => {
  service.signIn('newcomer');
  const records = { data: [], questionnaire_records: [{ id: 1 }] };
  const { result } = renderHook(() => useCreditStore(), { wrapper: ClientStores });
  const current = () => result.current.getState();
  await waitFor(() => expect(current().questionnaireRecords).toEqual([]));
  service.faults.add({ path: '/notify-messages', body: records });
  act(() => void window.dispatchEvent(new Event('focus')));
  await waitFor(() => expect(current().questionnaireRecords).toHaveLength(1));
});

test('shows bought points even if the first refresh after the purchase fails', async () => {
  const { result } = renderHook(() => useCreditStore(), { wrapper: ClientStores });
  const current = () => result.current.getState();
  await waitFor(() => expect(current().creditLoaded).toBe(true));
  const before = current().credit;
  service.faults.add({ path: '/users/:id/points', status: 500, times: 1 });
  service.faults.add({ path: '/users/:id/points', body: { data: { available_points: before + 500 } } });
  act(() => emitCrossPlatformEvent('credit_done'));
  await waitFor(() => expect(current().credit).toBe(before + 500));
});

test('loads the points again if only they fail to load at the start', async () => {
  service.faults.add({ path: '/users/:id/points', status: 500, times: 1 });
  const { result } = renderHook(() => useCreditStore(), { wrapper: ClientStores });
  await waitFor(() => expect(result.current.getState().credit).toBeGreaterThan(0));
});

test('a notice that was read during a refresh does not appear again', async () => {
  service.signIn('newcomer');
  const { result } = renderHook(() => useCreditStore(), { wrapper: ClientStores });
  const current = () => result.current.getState();
  await waitFor(() => expect(current().notifyMessages).toHaveLength(1));
  const { notifyMessages: data } = current();
  const body = { data, questionnaire_records: [] };
  service.faults.add({ path: '/notify-messages', method: 'GET', slow: 200, body, times: 1 });
  await act(async () => {
    const refreshed = current().refreshNotifyMessages();
    expect(await current().readNotifyMessage(data[0]!.id)).toBe(true);
    await refreshed;
  });
  expect(current().notifyMessages).toEqual([]);
});
