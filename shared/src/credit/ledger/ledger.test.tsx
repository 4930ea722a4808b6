import { fireEvent, render, screen, waitFor, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it } from 'vitest';
import { ClientStores } from '@/testing/client-stores';
import { accountOf } from '../../../../service/account/seed';
import { contractOf } from '../../../../service/credit/contracts';
import { spendPoints } from '../../../../service/credit/ledger';
import { testService } from '../../../../service/testing';
import CreditDetailPage from './CreditDetailPage';
import { formatPointsDelta, resolveCreditDetailTitle } from './entry-texts';

const service = testService({ as: 'complete' });

it.each([
  [{ title: ' 海关数据 ', points_details: [] }, '海关数据'],
  [{ title: 'Bosch', points_details: [{ points: 1, biz_group: '20' }] }, '公司背调'],
  [{ title: ' ', points_details: [{ title: ' 批量导入 a.xlsx', points: 1 }] }, '批量导入潜客'],
  [{ title: null, points_details: null }, ''],
])('titles %o as "%s"', (flow, title) => expect(resolveCreditDetailTitle(flow)).toBe(title));

it('formats changes with their sign', () =>
  expect(['1200', -3500, null, 'x'].map(formatPointsDelta)).toEqual(['+1,200', '-3,500', '0', '0']));

it('loads the whole ledger page by page, and retries a failed page', async () => {
  const removeFault = service.faults.add({ path: '/users/:id/points/flows', status: 500 });
  render(<CreditDetailPage />, { wrapper: ClientStores });
  // The arriving balance triggers another attempt.
  await screen.findByText('8,295');
  const again = await screen.findByText('重试');
  removeFault();
  await userEvent.click(again);
  const ledger = screen.getByRole('region', { name: '积分明细' });
  await waitFor(() => expect(within(ledger).getAllByRole('listitem')).toHaveLength(250));
  spendPoints(service.world, { user_id: 'u-complete', operation: '海关数据', points: 295 });
  fireEvent.focus(window);
  await screen.findByText('8,000');
  await screen.findByText('-295');
  const [discounted] = within(ledger).getAllByText('市场报告');
  expect(discounted!.closest('li')!.textContent).toContain('-50-35');
  await userEvent.click(within(discounted!.closest('li')!).getByLabelText('积分扣除明细'));
  await screen.findByText(/流水号：LC/);
});

it('shows unlimited memberships no balance', async () => {
  service.signIn('unlimited');
  render(<CreditDetailPage />, { wrapper: ClientStores });
  await screen.findByText('不限量');
});

it('asks a guest to sign in', async () => {
  localStorage.clear();
  render(<CreditDetailPage />, { wrapper: ClientStores });
  await screen.findByText('登录后查看你的小鱼干');
});

it('lets members of an organisation cancel their own monthly subscription', async () => {
  Object.assign(accountOf(service.world, 'u-complete'), {
    org_id: 501,
    org_status: 'active',
    org_role: 'member',
  });
  render(<CreditDetailPage />, { wrapper: ClientStores });
  await userEvent.click(await screen.findByRole('button', { name: '订阅管理' }));
  await userEvent.click(await screen.findByRole('button', { name: '取消订阅' }));
  await userEvent.click(await screen.findByRole('button', { name: '确认取消' }));
  await waitFor(() => expect(screen.queryByRole('button', { name: '订阅管理' })).toBeNull());
  expect(contractOf(service.world, 'u-complete')?.status).toBe('TERMINATED');
});
