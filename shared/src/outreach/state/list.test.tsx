import { act, render, renderHook, screen, waitFor } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { sendChange } from '@/core/http';
import { subscribeCrossPlatformEvent } from '@/platform/events';
import { Toast, ToastComponent } from '@/platform/toast';
import { useCustomerStore } from '@/prospects/store/store';
import { ClientStores } from '@/testing/client-stores';
import { resolveOutreachScheduleEnabled } from '../model/work-state';
import { useOutreachContext } from '../store';
import { testOutreachStore } from './testing/test-outreach-store';

const { service, open, storedAgent } = testOutreachStore();

test('a pause during a save is not reverted', async () => {
  const store = await open();
  await waitFor(() => expect(store().agentsLoaded).toBe(true));
  act(() => store().updateForm({ description: '新的说明' }));
  service.faults.add({ path: '/agents/21', method: 'PUT', slow: 50, times: 1 });
  const { scheduleSettings } = store().editor!.values;
  await act(() => Promise.all([store().saveForm(), store().setAgentScheduleEnabled(21, false)]));
  expect(storedAgent()).toMatchObject({ schedule_enabled: false });
  expect(store().editor?.values).toMatchObject({
    form: { description: '新的说明', prompt_slots: { schedule: { enabled: false } } },
    scheduleSettings,
  });
});

test('shows an assistant as paused although the response to an earlier save arrives later', async () => {
  const store = await open();
  await waitFor(() => expect(store().agentsLoaded).toBe(true));
  act(() => store().updateForm({ description: '新的说明' }));
  service.faults.add({ path: '/agents/21', method: 'PUT', afterwards: true, slow: 500, times: 1 });
  const saving = store().saveForm();
  await waitFor(() => expect(storedAgent().description).toBe('新的说明'));
  await act(() => store().setAgentScheduleEnabled(21, false));
  service.faults.add({ path: '/agents', method: 'GET', status: 500 });
  await act(() => saving);
  expect(resolveOutreachScheduleEnabled(store().agents.find(({ id }) => id === 21)!)).toBe(false);
});

test('shows an assistant as paused even if the response was lost, but not if the change was refused', async () => {
  const store = await open();
  service.faults.add({ path: '/agents/21', method: 'PUT', status: 403, times: 1 });
  await act(async () => expect(await store().setAgentScheduleEnabled(21, false)).toBe(false));
  expect(Toast.getState().message?.type).toBe('error');
  service.faults.add({ path: '/agents/21', method: 'PUT', cutAfter: 0 });
  await act(async () => expect(await store().setAgentScheduleEnabled(21, false)).toBe(true));
  expect(Toast.getState().message?.text1).toBe('已暂停工作');
  expect(store().editor).toMatchObject({
    recordId: 21,
    values: { form: { prompt_slots: { schedule: { enabled: false } } } },
  });
});

test('shows an assistant as paused even if the response does not say so', async () => {
  const store = await open();
  await waitFor(() => expect(store().agentsLoaded).toBe(true));
  const body = { data: { ...storedAgent(), prompt_slots: {} } };
  service.faults.add({ path: '/agents/21', method: 'PUT', afterwards: true, body });
  await act(async () => expect(await store().setAgentScheduleEnabled(21, false)).toBe(true));
  expect(resolveOutreachScheduleEnabled(store().agents.find(({ id }) => id === 21)!)).toBe(false);
});

test('updates the list after copying, saving and deleting even if it cannot be reloaded', async () => {
  const store = await open();
  render(<ToastComponent />);
  await act(() => store().refreshAgents());
  const count = store().agents.length;
  const loseNextList = () => service.faults.add({ path: '/agents', method: 'GET', status: 500, times: 1 });
  // Copying also reads the list first. This "fault" lets that reading succeed, so that the next ones fail.
  service.faults.add({ path: '/agents', method: 'GET', slow: 0, times: 1 });
  const mend = service.faults.add({ path: '/agents', method: 'GET', status: 500 });
  // A double click creates only one copy.
  await act(() => Promise.all([store().copyAgent(21), store().copyAgent(21)]));
  expect(store().agents).toHaveLength(count + 1);
  mend();

  await act(() => store().loadAgentForEdit(21));
  act(() => store().updateForm({ name: 'Luna 2' }));
  loseNextList();
  await act(() => store().saveForm());
  expect(store().agents.find(({ id }) => id === 21)?.name).toBe('Luna 2');

  // The response to the second copy is lost.
  Toast.hide();
  service.faults.add({ path: '/agents/21/copy', cutAfter: 0, times: 1 });
  await act(() => store().copyAgent(21));
  expect(await screen.findByText('智能体已复制')).toBeTruthy();
  expect(store().agents).toHaveLength(count + 2);

  service.faults.add({ path: '/agents/21', method: 'DELETE', status: 403, times: 1 });
  await act(() => store().deleteAgent(21));
  expect(Toast.getState().message?.type).toBe('error');
  expect(store().agents).toHaveLength(count + 2);
  service.faults.add({ path: '/agents', method: 'GET', status: 500 });
  const deletedIds: number[] = [];
  const assistants = subscribeCrossPlatformEvent('outreach:assistantDeleted', ({ agentId }) =>
    deletedIds.push(agentId),
  );
  const onCompaniesFreed = vi.fn();
  const companies = subscribeCrossPlatformEvent('customer:refreshCompanies', onCompaniesFreed);
  await act(() => store().deleteAgent(21));
  for (const subscription of [assistants, companies]) subscription.remove();
  expect(deletedIds).toEqual([21]);
  expect(onCompaniesFreed).toHaveBeenCalledOnce();
  expect(store().agents.some(({ id }) => id === 21)).toBe(false);
  expect(store().editor?.recordId).not.toBe(21);
  expect(store()).toMatchObject({ isLoadingAgents: false, agentsFailure: { status: 500 } });
});

test('does not mistake a copy from another device for one that failed here', async () => {
  const store = await open();
  render(<ToastComponent />);
  await act(() => store().refreshAgents());
  await sendChange('POST', '/agents/21/copy', {}, 'bestEffort');
  service.faults.add({ path: '/agents/21/copy', offline: true });
  await act(() => store().copyAgent(21));
  expect(await screen.findByText(/复制失败|网络/)).toBeTruthy();
  expect(screen.queryByText('智能体已复制')).toBeNull();
});

test("updates the assistant's name on its companies", async () => {
  const { result } = renderHook(() => ({ now: useOutreachContext(), companies: useCustomerStore() }), {
    wrapper: ClientStores,
  });
  const names = () =>
    result.current.companies.getState().companies.flatMap(({ outreach_agent: agent }) => agent?.name ?? []);
  await waitFor(() => expect(names()).toContain('Luna'));
  await act(() => result.current.now.loadAgentForEdit(21));
  act(() => result.current.now.updateForm({ name: 'Luna 2' }));
  await act(() => result.current.now.saveForm());
  await waitFor(() => expect(new Set(names())).not.toContain('Luna'));
  expect(names()).toContain('Luna 2');
});
