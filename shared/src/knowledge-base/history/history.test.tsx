import { act, render, renderHook, screen, waitFor, within } from '@testing-library/react';
import { expect, onTestFinished, test, vi } from 'vitest';
import { ACCOUNTS } from '../../../../service/account/seed';
import { commit } from '../../../../service/knowledge-base/commit';
import { testService } from '../../../../service/testing';
import { ClientStores } from '@/testing/client-stores';
import { failRequests } from '@/testing/simulation/failing-requests';
import { startRouter } from '@/testing/start-router';
import { press, user } from '@/testing/user';
import { getKnowledgeBasePage, getKnowledgeBaseVersions } from '../api/client';
import KnowledgeBasePage from '../page/KnowledgeBasePage';
import { useRevisions } from './use-revisions';

const service = testService();
const ABOUT = '/wiki/公司介绍.md';
const address = `/knowledge-base/wiki?path=${encodeURIComponent(ABOUT)}`;

function open(at: string) {
  service.signIn('complete');
  startRouter(at);
  render(<KnowledgeBasePage />, { wrapper: ClientStores });
}
const version = (no: number) => screen.findByRole('listitem', { name: `版本 ${no}` });
const article = () => document.querySelector('#article-body')?.textContent;
const waitForText = (words: string) => waitFor(() => expect(article()).toContain(words));

test('compares and restores an earlier version of a page, and the later one again', async () => {
  open(address);
  await waitForText('140 名');
  await press('版本历史');
  await press('查看内容变化', within(await version(1)));
  const comparison = await screen.findByRole('dialog', { name: '回退到版本 1 后会发生什么？' });
  await within(comparison).findByText('「公司介绍」这一节的内容会变');
  within(comparison).getByText(/120 名/);
  await press('回退到此版本');
  await press('确认恢复');
  within(await version(5)).getAllByText('当前版本');
  await waitForText('120 名');

  await press('回退到此版本', within(await version(4)));
  // The restore succeeds, but its response is lost.
  service.faults.add({ path: '/kb/file-versions/restore', cutAfter: 0, times: 1 });
  await press('确认恢复');
  await version(6);
  await waitForText('140 名');
  await press('关闭');
  expect(screen.queryByRole('dialog')).toBeNull();
});

test('a refused restore shows the reason and keeps the page; a response without text does not replace it', async () => {
  open(address);
  await waitForText('140 名');
  await press('版本历史');
  service.faults.add({ path: '/kb/file-versions/restore', offline: true, times: 1 });
  await press('回退到此版本', within(await version(1)));
  await press('确认恢复');
  expect((await screen.findByRole('alert')).textContent).toMatch(/网络/);
  expect(article()).toContain('140 名');

  service.faults.add({ path: '/kb/read', body: { data: { content: null } }, times: 1 });
  await press('回退到此版本', within(await version(1)));
  await press('确认恢复');
  await screen.findByText('未能更新，显示的是上次的内容');
  expect(article()).toContain('140 名');
  await press('重试');
  await waitForText('120 名');
  expect(screen.queryByText(/网络/)).toBeNull();
});

const saved: Parameters<typeof commit>[2] = {
  kind: 'file_update',
  summary: '更新',
  changes: [{ path: ABOUT, content: '# 公司介绍\n\n150 名' }],
};
const chooseVersion = async (at: string, row: () => Promise<HTMLElement>) => {
  open(at);
  await press('版本历史');
  const [button] = await within(await row()).findAllByRole('button', { name: '回退到此版本' });
  await user.click(button!);
};
const restores = [
  ['a page', address, '/kb/file-versions/restore', () => version(1)],
  [
    'the whole knowledge base',
    '/knowledge-base/builds',
    '/kb/versions/:id/restore',
    async () => document.body,
  ],
] as const;
test.each(restores)(
  'a failed restore of %s does not count as done after a change by another user',
  async (_, at, path, row) => {
    await chooseVersion(at, row);
    commit(service.world, ACCOUNTS.complete.user_id, saved);
    service.faults.add({ path, offline: true, times: 1 });
    await press('确认恢复');
    expect((await screen.findByRole('alert')).textContent).toMatch(/网络/);
  },
);

test.each(restores)(
  'a restore of %s that the service carries out ten seconds after a 504 counts as done',
  async (_, at, _path, row) => {
    await chooseVersion(at, row);
    const requests = failRequests((method) => method !== 'GET');
    onTestFinished(requests.stop);
    requests.failNext('doneAfter504');
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true });
    onTestFinished(() => void vi.useRealTimers());
    await press('确认恢复');
    await act(() => vi.advanceTimersByTimeAsync(15_000));
    await waitFor(() => expect(screen.queryByText('确认恢复')).toBeNull());
    expect(screen.queryByRole('alert')).toBeNull();
  },
);

test('offers no restore if the comparison cannot be loaded', async () => {
  open(address);
  await press('版本历史');
  const mend = service.faults.add({ path: '/kb/file-versions/content', body: { data: {} } });
  await press('查看内容变化', within(await version(1)));
  await screen.findByText(/^读取当前版本正文失败/);
  expect(screen.queryByRole('button', { name: '回退到此版本' })).toBeNull();
  mend();
  await press('重试');
  await screen.findByRole('button', { name: '回退到此版本' });
});

test('lists all revisions, although it was read again while more were loading', async () => {
  service.signIn('complete');
  const { result } = renderHook(() => useRevisions(true), { wrapper: ClientStores });
  const loadMore = () => act(() => result.current.loadMore());
  await waitFor(() => expect(result.current.items).toHaveLength(20));
  await loadMore();
  service.faults.add({ path: '/kb/versions', slow: 300, times: 1 });
  const loading = loadMore();
  await act(() => result.current.retry());
  await loading;
  for (let page = 0; page < 4 && result.current.hasMore; page++) await loadMore();
  const all = await getKnowledgeBaseVersions(200, 0);
  expect(result.current.items.map(({ id }) => id)).toEqual(all.success && all.data.items.map(({ id }) => id));
});

const staff = async () => {
  const page = await getKnowledgeBasePage(ABOUT);
  return /\d+ 名/.exec((page.success && page.data.markdown) || '')?.[0];
};
const restore = async (title: string) => {
  await press('版本历史');
  const dialog = within(await screen.findByRole('dialog', { name: '档案版本历史' }));
  const card = (await dialog.findAllByRole('listitem')).find((one) => one.textContent?.includes(title));
  await press('回退到此版本', within(card!));
};
test('restores an earlier revision of the whole knowledge base, and the later one again', async () => {
  open('/knowledge-base/builds');
  await restore('恢复到较早的版本');
  const building = { error: '正在整理中，完成后再恢复' };
  service.faults.add({ path: '/kb/versions/:id/restore', status: 409, body: building, times: 1 });
  await press('确认恢复');
  await screen.findByText(building.error);
  // An earlier restore is not mistaken for this one.
  service.faults.add({ path: '/kb/versions/:id/restore', offline: true, times: 1 });
  await press('确认恢复');
  await screen.findByText(/网络/);
  expect(await staff()).toBe('140 名');
  await press('确认恢复');
  await screen.findByText('恢复到第 60 版');
  expect(await staff()).toBe('120 名');
  await restore('重新读取官网');
  service.faults.add({ path: '/kb/versions/:id/restore', cutAfter: 0, times: 1 });
  await press('确认恢复');
  await screen.findByText('恢复到第 62 版');
  expect(await staff()).toBe('140 名');
});
