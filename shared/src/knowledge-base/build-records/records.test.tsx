import { act, render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useEffect } from 'react';
import { expect, test, vi } from 'vitest';
import { testService } from '../../../../service/testing';
import { Toast } from '@/platform/toast';
import { ClientStores } from '@/testing/client-stores';
import type { KbTask } from '../api/records';
import { recordSubmittedKbTask } from '../build/submitted-task';
import { useKnowledgeBaseStore } from '../store';
import { BuildsView } from './BuildsView';
import { bannerMeta, latestTaskTitle, historyMeta, taskOutcome } from './task-texts';

const service = testService();
const opened = vi.fn<(what: string) => void>();
const open = (as: Parameters<typeof service.signIn>[0]) => {
  service.signIn(as);
  render(<BuildsView onOpenPage={opened} onOpenDeliverable={opened} />, { wrapper: ClientStores });
};

test('polls a running build until it has finished', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true });
  open('invited');
  await screen.findByText(/正在整理官网内容…/);
  service.clock.advance(60 * 60_000);
  await act(() => vi.advanceTimersByTimeAsync(3000));
  await waitFor(() => expect(screen.getAllByText('已完成').length).toBeGreaterThan(1));
  const requests = service.sent('GET /kb/tasks').length;
  await act(() => vi.advanceTimersByTimeAsync(10_000));
  expect(service.sent('GET /kb/tasks')).toHaveLength(requests);
});

const Submitted = ({ taskId = 'new' }) => {
  const store = useKnowledgeBaseStore();
  useEffect(() => recordSubmittedKbTask(store, { taskId, status: 'running' }), [store, taskId]);
  return <BuildsView onOpenPage={opened} onOpenDeliverable={opened} />;
};

test('shows a submitted build that is not listed until its status is final', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true });
  const respondWith = (status: string) =>
    service.faults.add({ path: '/kb/status', body: { data: { taskId: 'new', status } } });
  const removeFault = respondWith('running');
  service.signIn('complete');
  render(<Submitted />, { wrapper: ClientStores });
  await screen.findByText(/正在整理官网内容…/);
  await act(() => vi.advanceTimersByTimeAsync(3000));
  removeFault();
  respondWith('failed');
  await act(() => vi.advanceTimersByTimeAsync(3000));
  await waitFor(() => expect(screen.queryByText(/正在整理官网内容…/)).toBeNull());
});

test('keeps showing a new build that the service does not know yet, even after a long previous one', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true });
  const removeFault = service.faults.add({
    path: '/kb/status',
    body: { data: { taskId: 'old', status: 'running' } },
  });
  service.signIn('complete');
  const { rerender } = render(<Submitted taskId="old" />, { wrapper: ClientStores });
  await screen.findByText(/正在整理官网内容…/);
  for (let poll = 0; poll < 12; poll += 1) await act(() => vi.advanceTimersByTimeAsync(3100));
  removeFault();
  const requests = service.sent('GET /kb/status').length;
  rerender(<Submitted />);
  await waitFor(() => expect(service.sent('GET /kb/status').length).toBeGreaterThan(requests));
  await act(() => vi.advanceTimersByTimeAsync(1000));
  expect(screen.queryByText(/正在整理官网内容…/)).toBeTruthy();
});

test('opens changed files, shows why a build failed, and keeps the list after a failed reload', async () => {
  open('complete');
  await screen.findByText('官网暂时打不开，请稍后重试');
  const [newest] = screen.getAllByRole('button', { name: /个文件变更/ });
  await userEvent.click(newest as HTMLElement);
  await userEvent.click(screen.getByRole('button', { name: '公司画像' }));
  expect(opened).toHaveBeenCalledWith('company-profile');
  service.faults.add({ path: '/kb/tasks', status: 409, body: { success: false, error: '档案正在搬家' } });
  await userEvent.click(screen.getByRole('button', { name: '刷新' }));
  await screen.findByText('档案正在搬家');
  await waitFor(() => expect(Toast.getState().message?.text1).toBe('档案正在搬家'));
  screen.getByText('官网暂时打不开，请稍后重试');
});

const at = (time: string) => new Date(`2025-05-12T${time}`).toISOString();
const task = (more: Partial<KbTask>): KbTask => ({ taskId: '1', startedAt: at('09:05:00'), ...more });
test('formats titles and details of builds', () => {
  const moving = { mode: 'new_site', targetHost: 'new.example' };
  expect([
    bannerMeta(task({ status: 'running', mode: 'enrich' })),
    bannerMeta(task({ status: 'succeeded', finishedAt: at('18:07:00'), message: '完成' })),
    historyMeta(task({ status: 'running', stage: 'publish' })),
    latestTaskTitle(task({ status: 'running', rebuild: moving })),
    latestTaskTitle(task({ status: 'failed', rebuild: moving })),
    taskOutcome(task({ status: 'failed', sites: [{ url: 'a', status: 'failed', reason: 'unreachable' }] })),
  ]).toEqual([
    '5 月 12 日 09:05 · 正在整理上传资料…',
    '5 月 12 日 09:05 – 18:07 · 完成',
    '5 月 12 日 09:05 · 整理资料',
    '正在整理新站点 new.example',
    '整理新站点 new.example',
    '打不开或没有可用内容',
  ]);
});
