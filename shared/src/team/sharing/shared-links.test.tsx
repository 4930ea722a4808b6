import { act, render, renderHook, screen, waitFor, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { beforeEach, expect, test, vi } from 'vitest';
import { Toast } from '@/platform/toast';
import { ClientStores } from '@/testing/client-stores';
import { messagesOf } from '../../../../service/chat/message-store';
import { chats } from '../../../../service/chat/seed';
import { ACCOUNTS } from '../../../../service/account/seed';
import { companies as companyRecords } from '../../../../service/prospects/seed';
import { shares } from '../../../../service/sharing/seed';
import { testService } from '../../../../service/testing';
import { createMessageSharing } from './api';
import { SharingModal } from './SharingModal';
import { useSharingContext } from './store';

const service = testService({ as: 'complete' });
beforeEach(() => {
  vi.restoreAllMocks();
  vi.spyOn(console, 'error').mockReturnValue();
});

const renderDialog = () => render(<SharingModal isOpen onClose={() => {}} />, { wrapper: ClientStores });
const expectToast = (text: string) => waitFor(() => expect(Toast.getState().message?.text1).toBe(text));
const row = async (name: string) => {
  const found = (await screen.findByText(name)).closest('li');
  return within(found!);
};

test('copies, opens and deletes a link, and keeps it after a failed deletion', async () => {
  const user = userEvent.setup();
  const open = vi.spyOn(window, 'open').mockReturnValue(null);
  renderDialog();
  const link = await row('德国 LED 灯具进口商');
  await user.click(link.getByRole('button', { name: '复制链接' }));
  const copied = new URL(await navigator.clipboard.readText());
  expect(copied.searchParams.get('sharing_hash')).toBe('own+1/lance');
  await user.click(link.getByRole('button', { name: /德国 LED/ }));
  expect(open).toHaveBeenCalledWith(copied.href, '_blank', 'noopener,noreferrer');

  service.faults.add({ path: '/sharing/:id', method: 'DELETE', status: 500, times: 1 });
  await user.click(link.getByRole('button', { name: '删除链接' }));
  const question = within(screen.getByRole('dialog', { name: '永久删除共享链接' }));
  await user.click(question.getByRole('button', { name: '确认' }));
  await expectToast('删除失败');
  expect(screen.getByText('德国 LED 灯具进口商')).toBeTruthy();
  await user.click(question.getByRole('button', { name: '确认' }));
  await waitFor(() => expect(screen.queryByText('德国 LED 灯具进口商')).toBeNull());
  expect(screen.queryByText('永久删除共享链接')).toBeNull();
  expect(screen.getByText('Untitled sharing')).toBeTruthy();
});

test('a cancelled deletion that still completes does not close the dialog for another link', async () => {
  const user = userEvent.setup();
  renderDialog();
  const openDeletion = async (name: string) => {
    await user.click((await row(name)).getByRole('button', { name: '删除链接' }));
    return within(screen.getByRole('dialog', { name: '永久删除共享链接' }));
  };
  const first = await openDeletion('德国 LED 灯具进口商');
  const finishDeleting = service.hold('DELETE /sharing/:id');
  await user.click(first.getByRole('button', { name: '确认' }));
  await user.click(first.getByRole('button', { name: '取消' }));
  await openDeletion('Untitled sharing');
  finishDeleting();
  await waitFor(() => expect(screen.queryByText('德国 LED 灯具进口商')).toBeNull());
  expect(screen.getByRole('dialog', { name: '永久删除共享链接' })).toBeTruthy();
});

test('shows an error if links fail to load, and does not open a link without an address', async () => {
  const open = vi.spyOn(window, 'open');
  service.faults.add({ path: '/sharing/batch', status: 500, times: 1 });
  for (const { meta } of service.world.get(shares)) meta.hash = '';
  renderDialog();
  await userEvent.click(await screen.findByRole('button', { name: '重试' }));
  await userEvent.click(await screen.findByText('Untitled sharing'));
  await expectToast('分享链接无效');
  expect(open).not.toHaveBeenCalled();
});

test('returns the created link after a lost response, but not an older link to other messages', async () => {
  const own = service.world.get(chats).filter(({ user_id }) => user_id === ACCOUNTS.complete.user_id);
  const chat = own.find(({ id }) => messagesOf(service.world, id).length > 1)?.id ?? 0;
  const [first, second] = messagesOf(service.world, chat).map(({ id }) => id);
  const share = (...ids: (number | undefined)[]) => createMessageSharing('询价', ids.map(Number), chat);
  await share(first);
  service.clock.advance(1000);
  service.faults.add({ path: '/sharing/messages', offline: true, times: 1 });
  expect((await share(first, second)).error).toBeTruthy();
  service.faults.add({ path: '/sharing/messages', cutAfter: 0, times: 1 });
  const made = await share(first, second);
  expect(made).toMatchObject({ data: { group: { id: service.world.get(shares).at(-1)?.id } } });
});

test('keeps the shared companies when they cannot be refreshed', async () => {
  const { result } = renderHook(() => useSharingContext(), { wrapper: ClientStores });
  await act(() => result.current.refreshByHash(service.world.get(shares)[0]!.meta.hash));
  const companies = result.current.sharingCompanies;
  expect(companies.length).toBeGreaterThan(0);
  service.faults.add({ path: '/sharing/prospect-companies', times: 1 });
  await act(() => result.current.refreshSharingCompanies());
  expect(result.current).toMatchObject({ sharingCompanies: companies, sharingCompaniesFailed: true });
  const { id } = companies.at(-1)!;
  service.world.byId(companyRecords, id)!.display_name = '新名称';
  await act(() => result.current.refreshSharingSpecificCompany(id));
  expect(result.current.sharingCompanies).toEqual(
    companies.map((one) => (one.id === id ? expect.objectContaining({ display_name: '新名称' }) : one)),
  );
});

test('shows the link opened last, although the one before is still loading', async () => {
  const { result } = renderHook(() => useSharingContext(), { wrapper: ClientStores });
  const [second, first] = service.world
    .get(shares)
    .map(({ meta }) => meta.hash)
    .toReversed();
  const release = service.hold('GET /sharing/prospect-companies');
  const earlier = result.current.refreshByHash(first!);
  await waitFor(() => expect(service.sent('GET /sharing')).toHaveLength(1));
  const latest = result.current.refreshByHash(second!);
  release();
  await act(async () => expect(await earlier).toBeNull());
  await act(() => latest);
  expect(result.current.group?.meta.hash).toBe(second);
});

const share = (message: string) => createMessageSharing('报价', [message], 101);
test('sharing messages again after a failure returns their own link, not that of others shared meanwhile', async () => {
  service.faults.add({ path: '/sharing/messages', status: 503, times: 1 });
  expect((await share('101')).error).toBeDefined();
  const other = await share('102');
  expect(other.error).toBeUndefined();
  expect((await share('101')).data).not.toEqual(other.data);
});
