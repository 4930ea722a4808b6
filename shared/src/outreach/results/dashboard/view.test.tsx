import { render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import { ClientStores } from '@/testing/client-stores';
import { testService } from '../../../../../service/testing';
import type { OutreachDashboardDrill } from '../../model/dashboard';
import { OutreachDashboardV2View } from './OutreachDashboardV2View';

const service = testService({ as: 'complete' });

async function open() {
  const onDrill = vi.fn<(drill: OutreachDashboardDrill) => void>();
  const view = (agentIds: readonly number[]) => (
    <OutreachDashboardV2View
      agentIds={agentIds}
      onAgentIdsChange={() => {}}
      onOpenProspectDetail={() => {}}
      onBackToWorkbench={() => {}}
      onScrollToY={() => {}}
      onDrill={onDrill}
    />
  );
  const { rerender } = render(view([]), { wrapper: ClientStores });
  await screen.findByText('需要我处理');
  return { user: userEvent.setup(), onDrill, show: (ids: readonly number[]) => rerender(view(ids)) };
}

it('figures link to their mails or to the companies below', async () => {
  const { user, onDrill } = await open();
  await user.click(screen.getByRole('button', { name: /^第 2 封打开/ }));
  expect(onDrill.mock.calls).toEqual([
    [{ tab: 'email_records', period: 'all', sequence_no: 2, status: 'opened' }],
  ]);
  await user.click(screen.getByRole('button', { name: /^建联客户/ }));
  expect(await screen.findByText('显示 1 - 3 / 共 3 家')).toBeTruthy();
});

it('"查看全部" shows all companies with that status and resets the other filters', async () => {
  const { user } = await open();
  await user.type(screen.getByRole('textbox', { name: /搜索/ }), 'no such company');
  await screen.findAllByText(/共 0 家/);
  await user.click(screen.getByRole('button', { name: /^查看全部/ }));
  expect(await screen.findByText('显示 1 - 3 / 共 3 家')).toBeTruthy();
});

it('selecting another assistant returns to the first page', async () => {
  const { user, show } = await open();
  await user.click(screen.getByRole('button', { name: '下一页' }));
  await screen.findByText(/^显示 9 - 16/);
  show([23]);
  expect(await screen.findByText(/^显示 1 - 4 \/ 共 4 家/)).toBeTruthy();
});

it('changing the order returns to the first page', async () => {
  const { user } = await open();
  await user.click(screen.getByRole('button', { name: '下一页' }));
  await screen.findByText(/^显示 9 - 16/);
  await user.click(screen.getByRole('combobox', { name: /排序/ }));
  await user.click(await screen.findByRole('option', { name: '按回复' }));
  expect(await screen.findByText(/^显示 1 - 8/)).toBeTruthy();
});

it('exports the mails that the menu counts, for the selected assistant and period', async () => {
  const files: Blob[] = [];
  Object.assign(URL, { createObjectURL: (file: Blob) => files.push(file), revokeObjectURL: () => {} });
  vi.spyOn(HTMLAnchorElement.prototype, 'click').mockReturnValue();
  const { user, show } = await open();
  show([21]);
  await user.click(await screen.findByRole('button', { name: '选择发信记录周期' }));
  await user.click(await screen.findByRole('radio', { name: '近 7 天' }));
  await screen.findAllByText(/^较上期/);
  await user.click(screen.getByRole('button', { name: '导出' }));
  const choice = screen.getByRole('button', { name: /^当前筛选结果/ });
  await user.click(choice);
  const saved = await waitFor(() => files.find(({ type }) => type.includes('csv')) ?? expect.fail());
  const [count] = /\d+/.exec(choice.textContent) ?? [];
  const reader = new FileReader();
  reader.readAsText(saved);
  await waitFor(() => expect(reader.readyState).toBe(reader.DONE));
  expect((reader.result as string).split('\r\n')).toHaveLength(Number(count) + 1);
});

it('never shows the figures of one assistant as those of another', async () => {
  const { user, show } = await open();
  service.faults.add({ path: '/outreach/dashboard', status: 500, times: 1 });
  show([23]);
  const retry = await screen.findByRole('button', { name: '重试' });
  expect(screen.queryByText('需要我处理')).toBeNull();
  await user.click(screen.getByRole('button', { name: '导出' }));
  expect(await screen.findByText('当前筛选结果（0 封） CSV')).toBeTruthy();
  await user.click(retry);
  expect(await screen.findByText(/^显示 1 - 4 \/ 共 4 家/)).toBeTruthy();
});

it("shows a chart point's value when selected by keyboard", async () => {
  const { user } = await open();
  const chart = screen.getByRole('slider', { name: /^首次打开时长分布/ });
  chart.focus();
  await user.keyboard('{Home}');
  expect(chart.getAttribute('aria-valuetext')).toMatch(/^0–1天：打开 \d+ 封 · 回复 \d+ 封$/);
  expect(screen.getByText(chart.getAttribute('aria-valuetext') ?? '')).toBeTruthy();
});

it('keeps the figures and shows an error when loading fails', async () => {
  const { user } = await open();
  service.faults.add({ path: '/outreach/dashboard', status: 500, times: 1 });
  await user.click(screen.getByRole('button', { name: '下一页' }));
  expect(await screen.findByText('服务暂时不可用，请稍后重试')).toBeTruthy();
  expect(screen.getByText('需要我处理')).toBeTruthy();
  // Still shows the first page of companies.
  expect(screen.queryByText(/^显示 9 - /)).toBeNull();
  await user.click(screen.getByRole('button', { name: '重试' }));
  expect(await screen.findByText(/^显示 9 - /)).toBeTruthy();
  expect(screen.queryByRole('alert')).toBeNull();
});
