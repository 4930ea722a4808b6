import { act, render, screen, waitFor } from '@testing-library/react';
import { expect, test } from 'vitest';
import { testService } from '../../../../service/testing';
import { ClientStores } from '@/testing/client-stores';
import { startRouter } from '@/testing/start-router';
import { navigation } from '@/routing/navigation';
import { openKb } from '../view/navigate';
import KnowledgeBasePage from './KnowledgeBasePage';

const service = testService();
const TERMS = `/knowledge-base/wiki?path=${encodeURIComponent('/wiki/交付与服务/起订量与交期.md')}`;
const address = () => decodeURIComponent(window.location.hash);

test('opens a copied address without changing it, and adds history entries only for some views', async () => {
  service.signIn('complete');
  startRouter(`${TERMS}&sId=abc`);
  const copied = address();
  render(<KnowledgeBasePage />, { wrapper: ClientStores });
  await screen.findByText(/最小起订量（MOQ）/);
  expect(address()).toBe(copied);

  const entries = window.history.length;
  act(() => openKb({ view: 'wiki', pagePath: '/wiki/常见问题.md' }));
  await screen.findByText('可以贴牌吗？');
  expect([address().includes('sId=abc'), window.history.length]).toEqual([true, entries]);
  act(() => openKb({ view: 'search', searchQuery: 'MOQ' }));
  expect(window.history.length).toBe(entries + 1);
  act(() => openKb({ view: 'deliverables' }, 'push'));
  await waitFor(() => expect(address()).toContain('slug=company-profile'));
});

test('does not navigate back while the next screen is loading', async () => {
  service.signIn('complete');
  startRouter(TERMS);
  render(<KnowledgeBasePage />, { wrapper: ClientStores });
  await screen.findByText(/最小起订量（MOQ）/);
  act(() => navigation.navigate('/chat'));
  expect(address()).toBe('#/chat');
});

test('redirects to the overview without a knowledge base, but only after the overview has loaded', async () => {
  service.signIn('newcomer');
  startRouter(TERMS);
  service.faults.add({ path: '/kb/overview', offline: true, times: 1 });
  render(<KnowledgeBasePage />, { wrapper: ClientStores });
  const again = await screen.findByRole('button', { name: '重试' });
  expect(address()).toContain('起订量与交期');
  act(() => again.click());
  await waitFor(() => expect(address()).toMatch(/^#\/knowledge-base($|\?)/));
});

test('all views are open during the first build', async () => {
  service.signIn('newcomer');
  startRouter('/knowledge-base/builds');
  const latestTask = { taskId: '1', status: 'running', stage: 'collect', mode: 'enrich' };
  service.faults.add({ path: '/kb/overview', body: { data: { latestTask } } });
  render(<KnowledgeBasePage />, { wrapper: ClientStores });
  await screen.findByRole('button', { name: /^正在整理 ·/ });
  expect(address()).toBe('#/knowledge-base/builds');
});
