import { render, screen, waitFor, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it } from 'vitest';
import { ClientStores } from '@/testing/client-stores';
import { testService } from '../../../../service/testing';
import CreditDetailPage from './CreditDetailPage';
import { formatPointsDelta, resolveCreditDetailTitle } from './entry-texts';

const service = testService({ as: 'complete' });

it.each([
  [{ title: ' 海关数据 ', points_details: [] }, '海关数据'],
  [{ title: 'Bosch', points_details: [{ points: 1, biz_group: '20' }] }, '公司背调'],
  [{ title: ' ', points_details: [{ title: ' 批量导入 a.xlsx', points: 1 }] }, '批量导入潜客'],
  [{ title: null, points_details: null }, ''],
])('%o is called "%s"', (flow, title) => expect(resolveCreditDetailTitle(flow)).toBe(title));

it('changes have their sign', () =>
  expect(['1200', -3500, null, 'x'].map(formatPointsDelta)).toEqual(['+1,200', '-3,500', '0', '0']));

it('the whole ledger is read page by page, and again where it failed', async () => {
  service.faults.add({ path: '/users/:id/points/flows', status: 500, times: 1 });
  render(<CreditDetailPage />, { wrapper: ClientStores });
  await userEvent.click(await screen.findByText('重试'));
  const ledger = screen.getByRole('region', { name: '积分明细' });
  await waitFor(() => expect(within(ledger).getAllByRole('listitem')).toHaveLength(250), { timeout: 10_000 });
  screen.getByText('8,295');
  const [discounted] = within(ledger).getAllByText('市场报告');
  expect(discounted!.closest('li')!.textContent).toContain('-50-35');
  await userEvent.click(within(discounted!.closest('li')!).getByLabelText('积分扣除明细'));
  await screen.findByText(/流水号：LC/);
});
