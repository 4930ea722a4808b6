import { act, render, renderHook, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, test, vi } from 'vitest';
import { useSeaGroups } from '@/prospects/grouping/use-sea-groups';
import { useCustomerStore } from '@/prospects/store/store';
import { ClientStores } from '@/testing/client-stores';
import { testService } from '../../../../../service/testing';
import { OutreachQuickStartScopeModal } from './OutreachQuickStartScopeModal';

const service = testService({ as: 'complete' });

const Picker = ({ onConfirm }: { onConfirm: () => void }) => (
  <OutreachQuickStartScopeModal
    seaGroups={useSeaGroups()}
    initialSeaGroupIds={[]}
    initialCompanyIds={[]}
    onClose={() => {}}
    onConfirm={onConfirm}
    onManageSeaGroups={() => {}}
  />
);
/** Returns the customers' store and a customer who is in no pool. */
async function openPicker() {
  const onConfirm = vi.fn();
  // The picker belongs to the wrapper, so that it uses the store that the hook returns.
  const { result } = renderHook(useCustomerStore, {
    wrapper: ({ children }) => (
      <ClientStores>
        {children}
        <Picker onConfirm={onConfirm} />
      </ClientStores>
    ),
  });
  const customers = result.current;
  const free = await waitFor(() => {
    const found = customers.getState().companies.find((company) => !company.outreach_agent);
    expect(found).toBeTruthy();
    return found!;
  });
  return { free, customers, onConfirm };
}

test('keeps the selection if all selected customers have joined another pool', async () => {
  const { free, customers, onConfirm } = await openPicker();
  act(() => {
    customers.getState().setSelectedCompanyIds([free.id]);
    customers.getState().patchCompany(free.id, { outreach_agent: { id: 21, name: 'Kai' } });
  });
  await userEvent.click(await screen.findByRole('button', { name: '确认选择（1 家）' }));
  expect(onConfirm).toHaveBeenCalledWith({ seaGroupIds: [], companyBasicIds: [free.id] });
});

test('offers none of the other customers while a search runs or after it has failed', async () => {
  const name = (await openPicker()).free.display_name ?? '';
  expect((await screen.findAllByText(name)).length).toBeTruthy();
  service.faults.add({ path: '/prospect/companies', status: 500 });
  await userEvent.type(screen.getByPlaceholderText(/搜索/), '没有这家');
  expect(screen.queryAllByText(name)).toEqual([]);
  expect(await screen.findByText('搜索潜客失败')).toBeTruthy();
  expect(screen.queryAllByText(name)).toEqual([]);
  // An empty result does not mean that the user has no customers.
  expect(screen.queryByText(/全部潜客分析（共 0 家）/)).toBeNull();
});

test("reads a group's customers again after a failure, and offers no others", async () => {
  const name = (await openPicker()).free.display_name ?? '';
  const group = await screen.findByRole('button', { name: /^欧洲照明 \d/ });
  service.faults.add({ path: '/prospect/companies', status: 500, times: 1 });
  await userEvent.click(group);
  await screen.findByText('公海分组潜客加载失败');
  expect(screen.queryAllByText(name)).toEqual([]);
  await userEvent.click(screen.getByRole('button', { name: '重试' }));
  await waitFor(() => expect(screen.queryByText('公海分组潜客加载失败')).toBeNull());
});

test('shows that the customers could not be loaded, not that there are none', async () => {
  const endFault = service.faults.add({ path: '/prospect/companies', status: 500 });
  render(<Picker onConfirm={vi.fn()} />, { wrapper: ClientStores });
  await screen.findByText('潜客加载失败');
  expect(screen.queryByText(/0 家|没有可选新潜客/)).toBeNull();
  endFault();
  await userEvent.click(screen.getByRole('button', { name: '重试' }));
  expect((await screen.findAllByRole('checkbox')).length).toBeGreaterThan(1);
});
