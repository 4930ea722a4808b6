import { cleanup, render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { beforeEach, expect, test, vi } from 'vitest';
import { navigation } from '@/routing/navigation';
import { ClientStores } from '@/testing/client-stores';
import { startRouter } from '@/testing/start-router';
import { testService } from '../../../../service/testing';
import DocumentPage from './DocumentPage';

const service = testService();
beforeEach(() => void vi.spyOn(console, 'error').mockReturnValue());

const renderPage = () => render(<DocumentPage />, { wrapper: ClientStores });
const stopService = () => service.faults.add({ path: '/documentation', status: 503 });

test('shows the stored text while the service is down', async () => {
  startRouter('/paid-aggrement');
  renderPage();
  await screen.findByText(/本页说明付费服务协议/);
  cleanup();
  stopService();
  renderPage();
  await screen.findByText('未能更新，显示的是上次的内容');
  expect(screen.getByText(/本页说明付费服务协议/)).toBeTruthy();
});

test('offers a retry if a text was never loaded', async () => {
  service.faults.add({ path: '/documentation', status: 503, times: 1 });
  startRouter('/algo');
  renderPage();
  await userEvent.click(await screen.findByText('重试'));
  await screen.findByText(/本页说明算法公示/);
});

test.each([
  { path: '/terms', width: 1400, leadsTo: '/login' },
  { path: '/privacy', width: 1400, leadsTo: '/inbox' },
  { path: '/complaint-guidelines', width: 1400, leadsTo: '/inbox' },
  { path: '/complaint-guidelines', width: 390, leadsTo: '/mobile-about-uzo' },
])('returns from $path at $width px to $leadsTo', async ({ path, width, leadsTo }) => {
  vi.stubGlobal('matchMedia', () => ({
    matches: width <= 768,
    addEventListener: vi.fn(),
    removeEventListener: vi.fn(),
  }));
  startRouter('/inbox');
  navigation.navigate(path);
  renderPage();
  await userEvent.click(screen.getByRole('button', { name: '返回' }));
  await waitFor(() => expect(navigation.getCurrentRoute()).toBe(leadsTo));
});
