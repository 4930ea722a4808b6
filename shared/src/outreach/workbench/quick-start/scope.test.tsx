import { act, render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, test, vi } from 'vitest';
import { useCustomerStore } from '@/prospects/store/store';
import { ClientStores } from '@/testing/client-stores';
import { testService } from '../../../../../service/testing';
import { OutreachQuickStartScopeModal } from './OutreachQuickStartScopeModal';

testService({ as: 'complete' });

test('keeps the selection if all selected customers have joined another pool', async () => {
  let customers: ReturnType<typeof useCustomerStore> | undefined;
  const Stores = () => void (customers = useCustomerStore());
  const onConfirm = vi.fn();
  render(
    <>
      <Stores />
      <OutreachQuickStartScopeModal
        seaGroups={[]}
        initialSeaGroupIds={[]}
        initialCompanyIds={[]}
        onClose={() => {}}
        onConfirm={onConfirm}
        onManageSeaGroups={() => {}}
      />
    </>,
    { wrapper: ClientStores },
  );
  const free = await waitFor(() => {
    const found = customers?.getState().companies.find((company) => !company.outreach_agent);
    expect(found).toBeTruthy();
    return found!;
  });
  act(() => {
    customers?.getState().setSelectedCompanyIds([free.id]);
    customers?.getState().patchCompany(free.id, { outreach_agent: { id: 21, name: 'Kai' } });
  });
  await userEvent.click(await screen.findByRole('button', { name: '确认选择（1 家）' }));
  expect(onConfirm).toHaveBeenCalledWith({ seaGroupIds: [], companyBasicIds: [free.id] });
});
