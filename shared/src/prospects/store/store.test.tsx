import { act, render, renderHook, screen, waitFor } from '@testing-library/react';
import { beforeEach, expect, test, vi } from 'vitest';
import { ClientStores } from '@/testing/client-stores';
import { testService } from '../../../../service/testing';
import type { ProspectCompany } from '../data/company';
import { CustomerProvider, useCustomerStore } from './store';
import { useCompany, useIsSelected, useTabLabels } from './use-company';

const service = testService({ as: 'complete' });
beforeEach(() => void vi.spyOn(console, 'error').mockReturnValue());

async function signedIn() {
  const { result } = renderHook(() => useCustomerStore(), { wrapper: ClientStores });
  const store = result.current;
  await waitFor(() => expect(store.getState().companies.length).toBeGreaterThan(0));
  await waitFor(() => expect(store.getState().companiesLoadingMore).toBe(false));
  return store;
}

test('loads companies and tags at sign-in; a failed load keeps them and is reported', async () => {
  const store = await signedIn();
  const before = store.getState().companies;
  expect(before.length).toBeGreaterThan(50);
  expect(store.getState().tags.some(({ name }) => name === '去年的名单')).toBe(false);
  expect(store.getState().companiesComplete).toBe(true);
  service.faults.add({ path: '/prospect/companies', status: 500, times: 1 });
  expect(await store.getState().refreshCompanies()).toBe(before);
  expect(store.getState().companiesFailed).toBe(true);
  // Nothing changed at the service, so no row renders again.
  expect(await store.getState().refreshCompanies()).toBe(before);
  expect(store.getState().companiesFailed).toBe(false);
});

test('a list that failed to load is shown as loading, not as empty, during a retry', async () => {
  const store = await signedIn();
  service.faults.add({ path: '/prospect/companies', status: 500, times: 1 });
  expect(await store.getState().refreshCompanies({}, { reset: true })).toEqual([]);
  expect(store.getState()).toMatchObject({ companiesFailed: true, companiesBootstrapping: false });
  const finishLoading = service.hold('GET /prospect/companies');
  const retry = store.getState().refreshCompanies();
  await waitFor(() => expect(store.getState().companiesBootstrapping).toBe(true));
  finishLoading();
  expect((await retry).length).toBeGreaterThan(0);
});

test('patches and selections render only the row of their company', async () => {
  const store = await signedIn();
  await store.getState().refreshCompanies({ chat_card_id: 103, lifecycle: 'all' });
  const [first, second] = store.getState().chatCardCompanies as [ProspectCompany, ProspectCompany];
  const rendered: number[] = [];
  const Row = ({ company }: { company: ProspectCompany }) => {
    const { sea_groups } = useCompany(company.id, company);
    const isSelected = useIsSelected(company.id);
    rendered.push(company.id);
    return <p>{`${company.id} ${sea_groups?.length} ${isSelected}`}</p>;
  };
  render(
    <CustomerProvider store={store}>
      <Row company={first} />
      <Row company={second} />
    </CustomerProvider>,
  );
  rendered.length = 0;
  act(() => store.getState().patchCompany(first.id, { sea_groups: [{ id: 1, name: '欧洲' }] }));
  act(() => store.getState().toggleCompanySelected(second.id));
  expect(rendered).toEqual([first.id, second.id]);
  expect(screen.getByText(`${first.id} 1 false`)).toBeTruthy();
  expect(screen.getByText(`${second.id} ${second.sea_groups?.length} true`)).toBeTruthy();
  const { companies, chatCardCompanies } = store.getState();
  for (const list of [companies, chatCardCompanies])
    expect(list.find(({ id }) => id === first.id)?.sea_groups).toEqual([{ id: 1, name: '欧洲' }]);
});

test('updates a company’s tab when its name changes', async () => {
  const tabs = [
    { kind: 'company', label: 'Old Name', companyId: 101 },
    { kind: 'company', label: 'Somebody Else', companyId: -1 },
    { kind: 'report', label: 'Old Report', companyId: 101 },
  ];
  const { result } = renderHook(() => ({ store: useCustomerStore(), labels: useTabLabels(tabs) }), {
    wrapper: ClientStores,
  });
  act(() => result.current.store.getState().setCompanies([{ id: 101, display_name: 'New Name' }]));
  expect(result.current.labels).toEqual(['New Name', 'Somebody Else', 'Old Report']);
});

test.each([
  ['room for one of five', [3, 4, 5, 6, 7], [1, 2], 3, [1, 2, 3], false],
  ['no room', [3], [1, 2], 2, [1, 2], false],
  ['no limit', [2, 3], [1, 2], null, [1, 2, 3], true],
  ['all selected', [1, 2], [9, 1, 2], 3, [9], true],
  ['nothing selectable', [], [1], null, [1], true],
])('selects all with %s', (_, candidates, selected, limit, ids, isWithinLimit) => {
  const { result } = renderHook(() => useCustomerStore(), { wrapper: ClientStores });
  const { setSelectedCompanyIds, toggleSelectAll } = result.current.getState();
  act(() => setSelectedCompanyIds(selected));
  act(() => expect(toggleSelectAll(candidates, limit)).toBe(isWithinLimit));
  expect(result.current.getState().selectedCompanyIds).toEqual(ids);
});
