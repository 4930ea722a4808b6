import { act, renderHook, waitFor } from '@testing-library/react';
import { beforeEach, expect, test, vi } from 'vitest';
import { useAuthStore } from '@/core/auth';
import { emitCrossPlatformEvent } from '@/platform/events';
import { ClientStores } from '@/testing/client-stores';
import { ACCOUNTS, type AccountName } from '../../../../service/account/seed';
import { companiesOf } from '../../../../service/prospects/seed';
import { testService } from '../../../../service/testing';
import { replaceProspectCompanyTags, trashProspectCompanies } from '../data/calls/companies';
import type { ProspectCompany } from '../data/company';
import { useCustomerStore } from './store';

// The service invents 10,000 companies: slow on a busy machine.
vi.setConfig({ testTimeout: 90_000 });
const service = testService();
beforeEach(() => void vi.spyOn(console, 'error').mockReturnValue());

const pagesAsked = (query = '') =>
  service.requests.filter((asked) => asked.path === '/prospect/companies' && asked.query.includes(query))
    .length;
const idsOf = (companies: readonly ProspectCompany[]) => companies.map(({ id }) => id);

/** Signs in and gives the store while its first load is under way. */
async function loading(name: AccountName) {
  service.signIn(name);
  const { result } = renderHook(() => ({ store: useCustomerStore(), auth: useAuthStore() }), {
    wrapper: ClientStores,
  });
  const { store, auth } = result.current;
  await waitFor(() => expect(store.getState().companies.length).toBeGreaterThan(0));
  const isDone = () =>
    waitFor(() => expect(store.getState().companiesLoadingMore).toBe(false), { timeout: 60_000 });
  return { store, auth, isDone };
}

/** As the service lists them now. */
const stored = (name: AccountName) =>
  companiesOf(service.world, ACCOUNTS[name].user_id)
    .filter(({ deleted_at }) => !deleted_at)
    .toSorted((a, b) => (b.created_at ?? '').localeCompare(a.created_at ?? '') || b.id - a.id)
    .map(({ id }) => id);

test('what is trashed and tagged while 10,000 companies load stays so, and the list ends as the service has it', async () => {
  const { store, isDone } = await loading('many');
  await waitFor(() => expect(store.getState().companies.length).toBeGreaterThan(500));
  const [trashed, tagged] = idsOf(store.getState().companies) as [number, number];
  const seen: boolean[] = [];
  await trashProspectCompanies([trashed]);
  await replaceProspectCompanyTags(tagged, { company_tag_ids: [3] });
  act(() => {
    store.getState().setCompanies((companies) => companies.filter(({ id }) => id !== trashed));
    store.getState().patchCompany(tagged, { tags: [{ id: 3, name: '已成交' }] });
  });
  const stop = store.subscribe(({ companies }) =>
    seen.push(
      companies.some(({ id }) => id === trashed) ||
        companies.find(({ id }) => id === tagged)?.tags?.[0]?.id !== 3,
    ),
  );
  await isDone();
  stop();
  expect(seen).not.toContain(true);
  expect(idsOf(store.getState().companies)).toEqual(stored('many'));
});

test('signing out ends the load: no further request, and nothing comes back', async () => {
  const { store, auth } = await loading('many');
  await act(() => auth.getState().clearAuthData());
  await act(() => new Promise((done) => setTimeout(done, 20)));
  const [asked, companies] = [pagesAsked(), store.getState().companies];
  await act(() => new Promise((done) => setTimeout(done, 50)));
  expect(pagesAsked()).toBe(asked);
  expect(store.getState().companies).toBe(companies);
});

test('customers that are found while the list loads are in it at the end, and beside the chat as well', async () => {
  const { store, isDone } = await loading('complete');
  await isDone();
  await act(() => store.getState().refreshCompanies({ chat_card_id: 103, lifecycle: 'all' }));
  const [before, cards] = [pagesAsked('page=1&'), pagesAsked('chat_card_id=103')];
  const [pattern] = companiesOf(service.world, ACCOUNTS.complete.user_id);
  const { companies } = await import('../../../../service/prospects/seed');
  const found = { ...pattern, id: 77_777, created_at: service.world.time(), chat_card_ids: [103] };
  await act(async () => {
    const load = store.getState().refreshCompanies();
    service.world.get(companies).push(found as never);
    // Told three times, read once more.
    for (let times = 0; times < 3; times += 1) emitCrossPlatformEvent('customer:refreshCompanies', {});
    await load;
  });
  await isDone();
  expect(idsOf(store.getState().companies)).toEqual(stored('complete'));
  await waitFor(() => expect(idsOf(store.getState().chatCardCompanies)).toContain(77_777));
  expect(pagesAsked('chat_card_id=103')).toBeGreaterThan(cards);
  expect(pagesAsked('page=1&') - before).toBeLessThanOrEqual(5);
});

test('an answer that is older than a change here is asked for again', async () => {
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

test('tags that were added show at once, also on a company that cannot be read again', async () => {
  const { store, isDone } = await loading('complete');
  await isDone();
  const ids = idsOf(store.getState().companies).slice(0, 3);
  service.faults.add({ path: '/prospect/companies/:id', method: 'GET', times: 2 });
  await act(() => store.getState().batchAddTagsToCompanies(ids, [3]));
  const carrying = store.getState().companies.filter(({ tags }) => tags?.some(({ id }) => id === 3));
  expect(idsOf(carrying)).toEqual(ids);
});
