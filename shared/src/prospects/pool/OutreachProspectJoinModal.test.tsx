import { act, fireEvent, render, screen, waitFor, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { beforeEach, expect, test, vi } from 'vitest';
import { ToastComponent } from '@/platform/toast';
import { ClientStores } from '@/testing/client-stores';
import { poolOf } from '../../../../service/outreach/pool/members';
import { testService } from '../../../../service/testing';
import { useCustomerContext } from '../store/store';
import { useActiveCompanies } from '../store/use-company';
import { OutreachProspectJoinModal } from './OutreachProspectJoinModal';

const service = testService({ as: 'complete' });
const user = userEvent.setup();
beforeEach(() => void vi.spyOn(console, 'error').mockReturnValue());

function Picker({ onJoined }: { onJoined: (ids: readonly number[]) => void }) {
  const companies = useActiveCompanies();
  const loading = useCustomerContext((state) => state.companiesBootstrapping || state.companiesLoadingMore);
  return (
    <>
      <OutreachProspectJoinModal
        agentId={21}
        companies={companies}
        loading={loading || !companies.length}
        onClose={() => {}}
        onJoined={onJoined}
      />
      <ToastComponent />
    </>
  );
}

test('initially selects all companies that can join; keeps the selection after a refusal', async () => {
  const onJoined = vi.fn<(ids: readonly number[]) => void>();
  render(<Picker onJoined={onJoined} />, { wrapper: ClientStores });
  const dialog = within(await screen.findByRole('dialog'));
  const confirm = await dialog.findByRole('button', { name: /^确认加入并启动（\d+）$/ });
  const count = Number(/\d+/.exec(confirm.textContent)?.[0]);
  expect(dialog.getByText(`可加入 ${count} 家 · 已加入触达池的潜客不显示`)).toBeTruthy();
  expect(dialog.getByText(/^\d+ 家潜客已在其他触达助手的池中，不显示$/)).toBeTruthy();

  // Companies hidden by a search stay selected and are counted.
  await user.type(await dialog.findByPlaceholderText(/^搜索公司名/), '没有这样的公司');
  await dialog.findByText(/未找到匹配的潜客/);
  expect(dialog.getByText(new RegExp(`${count} 家不在当前列表中`))).toBeTruthy();
  service.faults.add({
    path: '/agents/:id/outreach-pool/members',
    status: 400,
    error: '触达池已满',
    times: 1,
  });
  await user.click(confirm);
  expect(await screen.findByText('触达池已满')).toBeTruthy();
  expect(confirm.textContent).toBe(`确认加入并启动（${count}）`);
  expect(onJoined).not.toHaveBeenCalled();

  await user.click(confirm);
  await waitFor(() => expect(onJoined).toHaveBeenCalledOnce());
  const members = poolOf(service.world, 21).map(({ company_basic_id }) => company_basic_id);
  expect(members).toEqual(expect.arrayContaining([...onJoined.mock.calls[0]![0]]));
});

test('keeps companies deselected when the pool is loaded again after a failure', async () => {
  const path = '/agents/21/outreach-pool';
  service.faults.add({ path, status: 400, error: '暂时读不到', times: 1 });
  render(<Picker onJoined={vi.fn()} />, { wrapper: ClientStores });
  const dialog = within(await screen.findByRole('dialog'));
  await dialog.findByRole('button', { name: /^确认加入并启动（\d+）$/ });
  await user.click(await dialog.findByRole('button', { name: '清空' }));
  const [, , first] = await dialog.findAllByRole('checkbox');
  await user.click(first!);
  expect(dialog.getByRole('button', { name: '确认加入并启动（1）' })).toBeTruthy();
  const requestCount = service.sent(`GET ${path}`).length;
  fireEvent.focus(window);
  await waitFor(() => expect(service.sent(`GET ${path}`).length).toBeGreaterThan(requestCount));
  await act(() => new Promise((resolve) => setTimeout(resolve, 100)));
  const confirm = await dialog.findByRole('button', { name: /^确认加入并启动/ });
  expect(confirm.textContent).toBe('确认加入并启动（1）');
});
