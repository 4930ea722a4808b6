import { act, render, screen, waitFor, within } from '@testing-library/react';
import type { ReactNode } from 'react';
import { beforeEach, expect, it, vi } from 'vitest';
import { useAuthContext, useAuthStore } from '@/core/auth';
import { emitCrossPlatformEvent } from '@/platform/events';
import { Toast, type ToastMessage } from '@/platform/toast';
import { navigation } from '@/routing/navigation';
import { ClientStores } from '@/testing/client-stores';
import { startRouter } from '@/testing/start-router';
import { pressText, user } from '@/testing/user';
import { DAY, MINUTE } from '../../../../../service/core/clock';
import { poolOf } from '../../../../../service/outreach/pool/members';
import { addReview, companyNameOf, handoffReview } from '../../../../../service/outreach/pool/reviews';
import { memberStatusOf } from '../../../../../service/outreach/pool/status';
import type { PoolMember } from '../../../../../service/outreach/records';
import { testService } from '../../../../../service/testing';
import { acceptOutreachPoolBatch, listOutreachPoolBatches } from '../../calls/batches';
import { getOutreachWorkbench } from '../../calls/workbench';
import { OUTREACH_POOL_REFRESH_EVENT } from '../../events';
import { POLL_INTERVAL_MS } from '../../jobs/follow-batch';
import type { OutreachPoolBatchRequest } from '../../model/pool-batch';
import { BatchRunProvider, useBatchRunStore } from '../board/BatchRunProvider';
import { openOutreach, reopen } from './testing/open-outreach';

const service = testService({ as: 'complete' });

/** The notices of the current test. Collected, because one can disappear between two checks. */
const notices: ToastMessage[] = [];
beforeEach(() => void notices.splice(0));
// Also called when a notice of the test before disappears.
Toast.subscribe(({ message, visible }) => visible && message && notices.push(message));
const expectNotice = (text: RegExp) =>
  expect(notices.map(({ text1 }) => text1)).toContainEqual(expect.stringMatching(text));

/** The client reads a batch's progress more often than for users. */
beforeEach(() => {
  const { setTimeout } = globalThis;
  vi.stubGlobal('setTimeout', (callback: () => void, delay?: number) =>
    setTimeout(callback, delay === POLL_INTERVAL_MS ? 50 : delay),
  );
});
/** Lets the service's time pass until the check succeeds. */
const passTimeUntil = (check: () => void) =>
  waitFor(() => {
    service.clock.advance(MINUTE);
    check();
  });
/** Waits for the end of a batch, which would otherwise continue during the next tests. */
const finishBatch = (notice: RegExp) => passTimeUntil(() => expectNotice(notice));

const sentBatches = (agentId: number) =>
  service.sent(`POST /agents/${agentId}/outreach-pool/batch`) as OutreachPoolBatchRequest[];
/** The companies that the client has asked the service to approve for an assistant; undefined before the request. */
const approvedCompanies = (agentId: number) =>
  sentBatches(agentId).find(({ action }) => action === 'approve')?.company_basic_ids;

const awaitsApproval = ({ plan }: PoolMember) =>
  plan?.steps.some(({ status }) => status === 'AWAITING_APPROVAL');
const isInProgress = (member: PoolMember) => memberStatusOf(service.world, member) === 'in_progress';
const isFirstMailAwaiting = ({ plan }: PoolMember) => plan?.steps[0]?.status === 'AWAITING_APPROVAL';
/** Now the next mail awaits approval, which the user has not read here. */
function sendFirstMailOnPhone({ plan }: PoolMember) {
  Object.assign(plan!.steps[0]!, { status: 'COMPLETED' });
  Object.assign(plan!.steps[1]!, { status: 'AWAITING_APPROVAL' });
}

/** Presses "批量批准" for all companies that await approval. */
async function approveAll(address: string) {
  const page = openOutreach(address);
  await user.click(await screen.findByRole('tab', { name: /^待审批/ }));
  await user.click(await screen.findByRole('checkbox', { name: /^全选/ }));
  await pressText('批量批准');
  return page;
}
/** Approves the companies of both assistants. Those of 22 are requested, those of 21 follow later. */
async function startApproval() {
  const page = await approveAll('/outreach');
  await user.click(await screen.findByText('确认批量批准'));
  await waitFor(() => expect(approvedCompanies(22)).toBeTruthy());
  expect(approvedCompanies(21)).toBeUndefined();
  return page;
}
const awaitSecondRequest = () =>
  passTimeUntil(() => expect(approvedCompanies(21)?.length).toBeGreaterThan(1));

it('"批量批准" shows how many companies would leave their pool', async () => {
  await approveAll('/outreach?agentId=21');
  expect(await screen.findByText(/3 家转人工接管、2 家退回公海/)).toBeTruthy();
});

it('deselects the companies that a batch has completed, so that the next one does not include them', async () => {
  openOutreach('/outreach?agentId=21');
  await user.click(await screen.findByRole('tab', { name: /^全部/ }));
  await user.click((await screen.findAllByRole('checkbox', { name: /^选择/ })).at(-1)!);
  await user.click(within(screen.getByRole('group', { name: '批量操作' })).getByText('暂停触达'));
  await finishBatch(/^已暂停触达/);
  await waitFor(() => expect(screen.queryByRole('group', { name: '批量操作' })).toBeNull());
});

const searchBox = () => screen.getByPlaceholderText<HTMLInputElement>(/^搜索公司/);
it('a search ends when a batch has moved all found companies out of their pools', async () => {
  openOutreach('/outreach');
  await user.type(await waitFor(searchBox), 'Puertoluz Suministros');
  await waitFor(() => expect(document.querySelectorAll('[data-anchor-key]')).toHaveLength(1));
  await user.click(await screen.findByRole('checkbox', { name: /^全选/ }));
  await user.click(within(screen.getByRole('group', { name: '批量操作' })).getByText('人工接管'));
  await pressText('确认移动');
  await finishBatch(/^已人工接管/);
  await waitFor(() => expect(searchBox().value).toBe(''));
});

it('"批量立即发送" skips a company whose first mail was sent during the confirmation', async () => {
  openOutreach('/outreach?agentId=21');
  await user.click(await screen.findByRole('tab', { name: /^已审批/ }));
  await user.click((await screen.findAllByRole('checkbox', { name: /^选择/ }))[0]!);
  await pressText('批量立即发送 (1)');
  const confirm = await screen.findByText(/^确认立即发送/);
  service.clock.advance(7 * DAY);
  act(() => emitCrossPlatformEvent(OUTREACH_POOL_REFRESH_EVENT, {}));
  await waitFor(() => expect(screen.queryByText('批量立即发送 (1)')).toBeNull());
  await user.click(confirm);
  await waitFor(() => expectNotice(/^已跳过 1 家/));
  expect(sentBatches(21)).toEqual([]);
});

it('"退回公海" skips a customer who replied while the dialog was open', async () => {
  openOutreach('/outreach?agentId=21');
  await user.click(await screen.findByRole('tab', { name: /^全部/ }));
  await user.click(await screen.findByRole('checkbox', { name: /^全选/ }));
  await user.click(within(screen.getByRole('group', { name: '批量操作' })).getByText('退回公海'));
  await user.type(await screen.findByRole('textbox', { name: '退回原因' }), '没有需求');
  const replied = poolOf(service.world, 21).find(isInProgress)!;
  addReview(service.world, handoffReview(service.world, replied));
  await pressText('确认退回');
  await waitFor(() => expect(sentBatches(21)).toHaveLength(1));
  const returned = sentBatches(21)[0]?.company_basic_ids;
  expect(returned?.length).toBeGreaterThan(1);
  expect(returned).not.toContain(replied.company_basic_id);
  await finishBatch(/^已退回公海/);
});

it('an approval skips companies that changed since their selection or are in another batch', async () => {
  await approveAll('/outreach?agentId=21');
  const confirm = await screen.findByText('确认批量批准');
  const awaiting = poolOf(service.world, 21).filter(awaitsApproval);
  // The selection includes companies that the list does not show yet.
  const sent = awaiting.find((member) => !screen.queryByText(companyNameOf(service.world, member)))!;
  const rewritten = awaiting.find((member) => member !== sent);
  // Companies without a plan are approved first, while the other batch still runs.
  const inOtherBatch = poolOf(service.world, 21).find(({ plan }) => !plan);
  sendFirstMailOnPhone(sent);
  // The service needs a second per company, so the last one is still pending.
  const others = poolOf(service.world, 21).filter(isInProgress);
  const company_basic_ids = [...others, inOtherBatch!].map((member) => member.company_basic_id);
  await acceptOutreachPoolBatch(21, { action: 'approve', company_basic_ids }, 'token');
  for (const step of rewritten!.plan!.steps) step.full_text = '<p>Shall I call you?</p>';
  await user.click(confirm);
  await waitFor(() => expect(sentBatches(21)).toHaveLength(2));
  expect(sentBatches(21)[1]?.company_basic_ids).not.toContain(inOtherBatch!.company_basic_id);
  // One notice for all, since a later one would replace it.
  await finishBatch(/^(完成|已处理).*；已跳过 3 家：计划有变动$/);
});

it("an approval skips companies that change before their assistant's request", async () => {
  await startApproval();
  const sent = poolOf(service.world, 21).find(isFirstMailAwaiting)!;
  sendFirstMailOnPhone(sent);
  await awaitSecondRequest();
  expect(approvedCompanies(21)).not.toContain(sent.company_basic_id);
  await finishBatch(/；已跳过 1 家：计划有变动$/);
});

const findCard = ({ agent_id, company_basic_id }: PoolMember) =>
  document.querySelector<HTMLElement>(`[data-anchor-key="${agent_id}:${company_basic_id}"]`);
it('companies of a later request cannot be deselected, since they will be sent', async () => {
  await startApproval();
  const waiting = poolOf(service.world, 21).find((member) => isFirstMailAwaiting(member) && findCard(member));
  const tick = within(findCard(waiting!)!).getByRole<HTMLInputElement>('checkbox', { name: /^选择/ });
  await user.click(tick);
  expect(tick.checked).toBe(true);
  screen.getByText(/^已选 (\d+)\/\1$/);
  await finishBatch(/^(完成|已处理)/);
});

it.each(['same', 'reopened'])(
  "an approval skips a company whose mail is edited on the %s page before its assistant's request",
  async (where) => {
    const page = await startApproval();
    if (where === 'reopened') {
      reopen(page);
      await screen.findByRole('checkbox', { name: /^全选/ });
    }
    const edited = poolOf(service.world, 21).find(
      (member) => isFirstMailAwaiting(member) && findCard(member),
    )!;
    const card = within(findCard(edited)!);
    await user.click(card.getAllByRole('button', { name: /展开详情$/ })[0]!);
    const subject = await card.findByRole('textbox', { name: '邮件主题' });
    expect(subject.closest('[inert]')).toBeNull();
    await user.type(subject, '！');
    await awaitSecondRequest();
    expect(approvedCompanies(21)).not.toContain(edited.company_basic_id);
    await finishBatch(/^(完成|已处理)/);
  },
);

const stores: { batch: ReturnType<typeof useBatchRunStore>; auth: ReturnType<typeof useAuthStore> }[] = [];
beforeEach(() => void stores.splice(0));
const Workbench = () => {
  stores.push({ batch: useBatchRunStore(), auth: useAuthStore() });
  return null;
};
const SignedIn = ({ children }: { children: ReactNode }) =>
  useAuthContext(({ authData }) => authData !== null) ? children : null;
const page = (
  <SignedIn>
    <BatchRunProvider>
      <Workbench />
    </BatchRunProvider>
  </SignedIn>
);
const isRunning = () => stores.at(-1)?.batch.getState().isRunning;

it('a running batch is followed after a restart, until the user signs out', async () => {
  const start = async () => {
    const count = stores.length;
    const { unmount } = render(page, { wrapper: ClientStores });
    await waitFor(() => expect(stores.length).toBeGreaterThan(count));
    return unmount;
  };
  const close = await start();
  const response = await getOutreachWorkbench({ agentIds: [21] });
  const members = response.error === undefined ? response.data.items.slice(0, 3) : [];
  const [first] = stores;
  void first?.batch.getState().run([{ action: 'pause', label: '暂停触达', members }]);
  await waitFor(() => expect(first?.batch.getState().progress).toContain('暂停触达（'));
  window.dispatchEvent(new Event('pagehide'));
  close();
  await start();
  await waitFor(() => expect(isRunning()).toBe(true));
  const { batch, auth } = stores.at(-1)!;
  expect(batch).not.toBe(first?.batch);
  await waitFor(() => expect(Object.keys(batch.getState().statuses)).toHaveLength(3));
  expect(sentBatches(21)).toHaveLength(1);
  await auth.getState().clearAuthData();
  await waitFor(() => expect(batch.getState().isRunning).toBe(false));
  await passTimeUntil(() => expect(first?.batch.getState().isRunning).toBe(false));
});

it('a batch over two assistants completes although the user has left the page', async () => {
  startRouter('/outreach');
  const { rerender } = render(page, { wrapper: ClientStores });
  await waitFor(() => expect(stores).not.toEqual([]));
  const response = await getOutreachWorkbench();
  const all = response.error === undefined ? response.data.items : [];
  const members = [21, 22].flatMap((id) => all.filter(({ agent_id }) => agent_id === id).slice(0, 1));
  void stores[0]?.batch.getState().run([{ action: 'pause', label: '暂停触达', members }]);
  rerender(<p>客户</p>);
  navigation.navigate('/customer');
  rerender(page);
  expect(isRunning()).toBe(true);
  await passTimeUntil(() => expect(isRunning()).toBe(false));
  expect(stores[0]?.batch.getState().done).toHaveLength(2);
  // Counts batches, not requests: one whose session has expired in the meantime is repeated.
  for (const id of [21, 22]) {
    const list = await listOutreachPoolBatches(id);
    const batches = list.error === undefined ? list.data.items : [];
    expect(batches.filter(({ action }) => action === 'pause')).toHaveLength(1);
  }
  expect(notices.at(-1)).toMatchObject({
    text1: '智能触达：已处理 2 家公司',
    props: { action: { label: '去看看' } },
  });
});
