import { act, renderHook, waitFor } from '@testing-library/react';
import { beforeEach, expect, test, vi } from 'vitest';
import { useAuthStore } from '@/core/auth';
import { emitCrossPlatformEvent } from '@/platform/events';
import { ClientStores } from '@/testing/client-stores';
import { ACCOUNTS, type AccountName } from '../../../../service/account/seed';
import { companiesOfMany } from '../../../../service/prospects/companies-of-many';
import { companies as companyRecords, companiesOf } from '../../../../service/prospects/seed';
import { testService } from '../../../../service/testing';
import { replaceProspectCompanyTags, updateProspectLifecycle } from '../data/calls/companies';
import { createProspectTag } from '../data/calls/tags';
import type { ProspectCompany } from '../data/company';
import type { ProspectTag } from '../data/tag';
import { upsertTag } from './change-tags';
import { useCustomerStore } from './store';

const service = testService();
beforeEach(() => void vi.spyOn(console, 'error').mockReturnValue());

const pageRequests = (query = '') =>
  service.requests.filter(
    (request) => request.path === '/prospect/companies' && request.query.includes(query),
  ).length;
const idsOf = (companies: readonly ProspectCompany[]) => companies.map(({ id }) => id);

/** Signs in and returns the store during its first load. */
async function loading(name: AccountName) {
  service.signIn(name);
  // Enough for many pages. Reading all 10,000 takes minutes on a busy machine.
  if (name === 'many') companiesOfMany(service.world).length = 3000;
  const { result } = renderHook(() => ({ store: useCustomerStore(), auth: useAuthStore() }), {
    wrapper: ClientStores,
  });
  const { store, auth } = result.current;
  await waitFor(() => expect(store.getState().companies.length).toBeGreaterThan(0));
  const isDone = () => waitFor(() => expect(store.getState().companiesLoadingMore).toBe(false));
  return { store, auth, isDone };
}

/** The ids in the service’s current order. */
const stored = (name: AccountName) =>
  companiesOf(service.world, ACCOUNTS[name].user_id)
    .filter(({ deleted_at }) => !deleted_at)
    .toSorted((a, b) => (b.created_at ?? '').localeCompare(a.created_at ?? '') || b.id - a.id)
    .map(({ id }) => id);

test('keeps changes made while a long list loads and ends with the service’s list', async () => {
  const { store, isDone } = await loading('many');
  await waitFor(() => expect(store.getState().companies.length).toBeGreaterThan(500));
  const [trashed, tagged] = idsOf(store.getState().companies) as [number, number];
  /** For each state of the list, whether it lacks one of the changes. */
  const lacksChange: boolean[] = [];
  await updateProspectLifecycle('trash', [trashed]);
  await replaceProspectCompanyTags(tagged, { company_tag_ids: [3] });
  act(() => {
    store.getState().changeLists((companies) => companies.filter(({ id }) => id !== trashed));
    store.getState().patchCompany(tagged, { tags: [{ id: 3, name: '已成交' }] });
  });
  const stop = store.subscribe(({ companies }) =>
    lacksChange.push(
      companies.some(({ id }) => id === trashed) ||
        companies.find(({ id }) => id === tagged)?.tags?.[0]?.id !== 3,
    ),
  );
  await isDone();
  stop();
  expect(lacksChange).not.toContain(true);
  expect(idsOf(store.getState().companies)).toEqual(stored('many'));
});

test('cancels the load when the user signs out', async () => {
  const { store, auth } = await loading('many');
  await act(() => auth.getState().clearAuthData());
  await act(() => new Promise((done) => setTimeout(done, 20)));
  const [requests, companies] = [pageRequests(), store.getState().companies];
  await act(() => new Promise((done) => setTimeout(done, 50)));
  expect(pageRequests()).toBe(requests);
  expect(store.getState().companies).toBe(companies);
});

test('adds customers found during a load to the main list and the chat’s list', async () => {
  const { store, isDone } = await loading('complete');
  await isDone();
  await act(() => store.getState().refreshCompanies({ chat_card_id: 103, lifecycle: 'all' }));
  const [before, cards] = [pageRequests('page=1&'), pageRequests('chat_card_id=103')];
  const [pattern] = companiesOf(service.world, ACCOUNTS.complete.user_id);
  const found = { ...pattern, id: 77_777, created_at: service.world.time(), chat_card_ids: [103] };
  await act(async () => {
    const load = store.getState().refreshCompanies();
    service.world.get(companyRecords).push(found as never);
    // Three events cause one more load.
    for (let times = 0; times < 3; times += 1) emitCrossPlatformEvent('customer:refreshCompanies', {});
    await load;
  });
  await isDone();
  expect(idsOf(store.getState().companies)).toEqual(stored('complete'));
  await waitFor(() => expect(idsOf(store.getState().chatCardCompanies)).toContain(77_777));
  expect(pageRequests('chat_card_id=103')).toBeGreaterThan(cards);
  expect(pageRequests('page=1&') - before).toBeLessThanOrEqual(5);
});

test('repeats a request whose response is older than a local change', async () => {
  const { store, isDone } = await loading('complete');
  await isDone();
  const [company] = store.getState().companies as [ProspectCompany];
  const path = `/prospect/companies/${company.id}`;
  await replaceProspectCompanyTags(company.id, { company_tag_ids: [2] });
  service.faults.add({ path, body: { data: company }, slow: 1000, times: 1 });
  const late = store.getState().refreshSpecificCompany(company.id);
  await waitFor(() => expect(service.sent(`GET ${path}`)).toHaveLength(1));
  act(() => store.getState().patchCompany(company.id, { tags: [{ id: 2, name: '已寄样' }] }));
  await act(() => late);
  expect(service.sent(`GET ${path}`)).toHaveLength(2);
  expect(store.getState().companies[0]?.tags?.map(({ id }) => id)).toEqual([2]);
});

test('shows added tags immediately, even if a company cannot be read again', async () => {
  const { store, isDone } = await loading('complete');
  await isDone();
  const ids = idsOf(store.getState().companies).slice(0, 3);
  service.faults.add({ path: '/prospect/companies/:id', method: 'GET', times: 2 });
  await act(() => store.getState().batchAddTagsToCompanies(ids, [3]));
  const carrying = store.getState().companies.filter(({ tags }) => tags?.some(({ id }) => id === 3));
  expect(idsOf(carrying)).toEqual(ids);
});

test('a new tag stays when an older list of tags arrives', async () => {
  const { store, isDone } = await loading('complete');
  await isDone();
  const old = { data: store.getState().tags };
  service.faults.add({ path: '/prospect/tags', method: 'GET', body: old, slow: 300, times: 1 });
  const refreshed = store.getState().refreshTags();
  await waitFor(() => expect(service.faults.list).toEqual([]));
  const created = await createProspectTag({ name: '展会', sort_order: 99 });
  const names: boolean[] = [];
  const stop = store.subscribe(({ tags }) => names.push(tags.some(({ name }) => name === '展会')));
  await act(() => upsertTag(store, created.data as ProspectTag));
  await act(() => refreshed);
  stop();
  expect(names).not.toContain(false);
});

test('adds found companies at once, and reads a long list again only when a screen shows it', async () => {
  const { store, isDone } = await loading('many');
  await isDone();
  const found = companiesOf(service.world, ACCOUNTS.many.user_id).at(-1)!;
  Object.assign(found, { chat_card_ids: [4711], display_name: '刚找到的' });
  const before = pageRequests();
  emitCrossPlatformEvent('customer:refreshCompanies', { chatCardId: 4711 });
  await waitFor(() => expect(store.getState().cardCounts[4711]).toBe(1));
  expect(store.getState().companies.find(({ id }) => id === found.id)?.display_name).toBe('刚找到的');
  emitCrossPlatformEvent('customer:refreshCompanies', {});
  await act(() => store.getState().refreshTags());
  expect(pageRequests() - before).toBe(1);
  const endWatch = store.getState().watchCompanies();
  await waitFor(() => expect(pageRequests() - before).toBeGreaterThan(2));
  await isDone();
  endWatch();
});
