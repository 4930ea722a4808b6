import { act, render, screen, waitFor, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useEffect } from 'react';
import { expect, test, vi } from 'vitest';
import { STILL_ANSWERING } from '@/agents/model/run-chat';
import { ChatContext } from '@/conversation/chat-context';
import { navigationContext } from '@/navigation/navigation-context';
import { emitCrossPlatformEvent } from '@/platform/events';
import { pause } from '@/platform/pause';
// Lazily loaded components, imported here so that loading does not count towards the test's time.
import '@/prospects/list/CompanyCardList';
import '../dialogs';
import { ToastComponent } from '@/platform/toast';
import { ClientStores } from '@/testing/client-stores';
import { startRouter } from '@/testing/start-router';
import { ACCOUNTS } from '../../../../service/account/seed';
import { agentRuns, newRun } from '../../../../service/agents/run-records';
import { testService } from '../../../../service/testing';
import { AudienceWorkspace } from './AudienceWorkspace';

// In the local service, chat 103 contains the runs of audience 7.
const service = testService({ as: 'complete' });

interface PageProps {
  id?: number;
  member?: string | null;
  firstRun?: number | null;
}
let chatStore: ReturnType<typeof ChatContext.useStoreApi>;
function Page({ id = 7, member = null, firstRun = null }: PageProps) {
  const navigation = navigationContext.useStoreApi();
  const chat = ChatContext.useStoreApi();
  useEffect(() => navigation.setState({ selectedOrgMemberUserId: member }), [navigation, member]);
  useEffect(() => void (chatStore = chat), [chat]);
  return (
    <>
      <AudienceWorkspace agentId={id} agentName="欧洲灯具买家" autoOpenChatId={firstRun} />
      <ToastComponent />
    </>
  );
}

async function open() {
  const user = userEvent.setup();
  startRouter('/agent?task=7');
  render(<Page />, { wrapper: ClientStores });
  const choose = async (name: string) => user.click(await screen.findByRole('radio', { name }));
  await screen.findByRole('radio', { name: '查看全部 12' });
  return { user, choose };
}
const companies = () => screen.findAllByRole('article');
/** Waits until all cards are rendered; those in the viewport come first. */
const shows = (count: number) => waitFor(() => expect(screen.getAllByRole('article')).toHaveLength(count));

test('keeps the list when a reload fails; offers a retry when the first load fails', async () => {
  const { user, choose } = await open();
  await shows(12);
  const heal = service.faults.add({ path: '/agents/7/results', status: 503 });
  act(() => emitCrossPlatformEvent('chat:streamDone', { chatId: 103 }));
  expect(await screen.findByText('未能更新，显示的是上次的内容')).toBeTruthy();
  await shows(12);

  await choose('查看往期 7');
  expect(await screen.findByText('客户加载失败')).toBeTruthy();
  expect(screen.queryByText('想再找一批新客户？')).toBeNull();
  heal();
  await user.click(screen.getByRole('button', { name: '重试' }));
  await shows(7);
});

test('asks about companies in the chat of the runs', async () => {
  const { user } = await open();
  await waitFor(() =>
    expect(screen.getByRole('button', { name: '打开对话' })).toHaveProperty('disabled', false),
  );
  await user.click(within((await companies())[0]!).getByRole('button', { name: '追问' }));
  expect(await screen.findByRole('tab', { name: 'AI对话' })).toBeTruthy();
  expect(chatStore.getState().consumePendingComposerIntent()).toMatchObject({
    quotes: [{ display_name: expect.anything() }],
    targetConversationId: 103,
    forceNewChat: false,
  });
});

test('asks about companies in a new chat if the chat of the runs was deleted', async () => {
  service.faults.add({ path: '/chats/103', status: 404 });
  const { user } = await open();
  await waitFor(() =>
    expect(screen.getByRole('button', { name: '打开对话' })).toHaveProperty('disabled', true),
  );
  await user.click(within((await companies())[0]!).getByRole('button', { name: '追问' }));
  expect(window.location.hash).toBe('#/chat');
  expect(screen.queryByRole('tab', { name: 'AI对话' })).toBeNull();
});

test('the deleted chat of a colleague’s audience cannot be opened', async () => {
  service.signIn('admin');
  const { user_id } = ACCOUNTS.quota;
  const deletedChat = 9999;
  const run = newRun(900, { id: 9, user_id }, deletedChat, service.world.time());
  service.world.get(agentRuns).push({ ...run, finished_at: run.started_at });
  startRouter('/agent?task=9');
  render(<Page id={9} member={user_id} />, { wrapper: ClientStores });
  expect(await screen.findByText('同事的客群')).toBeTruthy();
  await waitFor(() => expect(service.sent(`GET /chats/${deletedChat}`)).not.toEqual([]));
  await act(() => pause(100));
  expect(screen.getByRole('button', { name: '打开对话' })).toHaveProperty('disabled', true);
});

test('a failed load is not shown as "no companies" or "automatic runs off"', async () => {
  service.faults.add({ path: '/agents/7/*', status: 503 });
  startRouter('/agent?task=7');
  render(<Page />, { wrapper: ClientStores });
  await screen.findByRole('radio', { name: '查看全部' });
  expect(screen.getByRole('switch', { name: '自动找客已开启' })).toHaveProperty('checked', true);
});

test('turns automatic runs off even if the workspace cannot be reloaded', async () => {
  const { user } = await open();
  const reload = 'GET /agents/7/workspace-summary';
  service.faults.add({ path: '/agents/7/workspace-summary', status: 503 });
  const loads = service.sent(reload).length;
  await user.click(screen.getByRole('switch', { name: '自动找客已开启' }));
  await waitFor(() => expect(service.sent(reload).length).toBeGreaterThan(loads));
  await act(() => pause(100));
  expect(screen.getByRole('switch', { name: '自动找客未开启' })).toHaveProperty('checked', false);
});

test('members with unlimited points never run out of them', async () => {
  const account = { member_type: 3, member_expired: false };
  service.faults.add({ path: '/users/:id/points', body: { data: { account, available_points: 0 } } });
  await open();
  await act(() => pause(300));
  expect(screen.queryByText(/小鱼干不足/)).toBeNull();
});

test('a failed start restores the previous view and can be retried', async () => {
  const { user } = await open();
  service.faults.add({ path: '/agents/7', method: 'PUT', status: 400, error: '现在不能开始', times: 1 });
  const [start] = screen.getAllByRole('button', { name: '开始找客' });
  await user.click(start as HTMLElement);
  const dialog = within(await screen.findByRole('dialog'));
  const answer = service.hold('PUT /agents/7');
  await user.click(await dialog.findByRole('button', { name: '确认找客' }));
  expect(screen.getByRole('button', { name: '找客中…', hidden: true })).toBeTruthy();
  answer();
  expect(await screen.findByText('现在不能开始')).toBeTruthy();
  expect(await screen.findByRole('radio', { name: '查看全部 12', hidden: true, checked: true })).toBeTruthy();
  await user.click(dialog.getByRole('button', { name: '确认找客' }));
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
  expect(await screen.findByRole('tab', { name: 'AI对话' })).toBeTruthy();
  await waitFor(() => expect(service.sent('POST /chats/103/messages')).toHaveLength(1));
});

test('opens a new audience with its first run, which another can follow even if the service never reports it', async () => {
  vi.useFakeTimers({ shouldAdvanceTime: true, toFake: ['setTimeout', 'clearTimeout'] });
  service.faults.add({ path: '/agents/8/*', status: 503 });
  startRouter('/agent?task=8');
  render(<Page id={8} firstRun={104} />, { wrapper: ClientStores });
  expect(await screen.findByRole('tab', { name: 'AI对话' })).toBeTruthy();
  expect(screen.getByRole('button', { name: '找客中…' })).toHaveProperty('disabled', true);
  await act(() => vi.advanceTimersByTimeAsync(90_000));
  expect((await screen.findAllByRole('button', { name: '开始找客' }))[0]).toHaveProperty('disabled', false);
});

test('no run can start while the chat of the runs answers a question', async () => {
  const { user } = await open();
  await user.click(screen.getAllByRole('button', { name: '开始找客' })[0]!);
  const confirm = await screen.findByRole('button', { name: '确认找客' });
  service.hold('POST /chats/:id/messages');
  act(() => chatStore.getState().startSSEStream({ chatId: 103, message: '哪家最大？', accessToken: '' }));
  expect(await screen.findByRole('button', { name: '对话中…', hidden: true })).toHaveProperty(
    'disabled',
    true,
  );
  await user.click(confirm);
  expect(await screen.findByText(STILL_ANSWERING)).toBeTruthy();
});

test('another run can start after the end of one that another device has started', async () => {
  vi.useFakeTimers({ shouldAdvanceTime: true, toFake: ['setTimeout', 'clearTimeout'] });
  const { user_id } = ACCOUNTS.complete;
  const run = newRun(900, { id: 7, user_id }, 103, service.world.time());
  service.world.get(agentRuns).push(run);
  startRouter('/agent?task=7');
  render(<Page />, { wrapper: ClientStores });
  expect(await screen.findByRole('button', { name: '找客中…' })).toHaveProperty('disabled', true);
  run.finished_at = service.world.time();
  await act(() => vi.advanceTimersByTimeAsync(5000));
  expect((await screen.findAllByRole('button', { name: '开始找客' }))[0]).toHaveProperty('disabled', false);
});

test('another run can start as soon as the service has refused one', async () => {
  const { user } = await open();
  service.faults.add({ path: '/chats/103/messages', method: 'POST', status: 400, times: 1 });
  await user.click(screen.getAllByRole('button', { name: '开始找客' })[0]!);
  await user.click(await screen.findByRole('button', { name: '确认找客' }));
  await waitFor(() => expect(service.sent('POST /chats/103/messages')).toHaveLength(1));
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
  expect((await screen.findAllByRole('button', { name: '开始找客' }))[0]).toHaveProperty('disabled', false);
});
