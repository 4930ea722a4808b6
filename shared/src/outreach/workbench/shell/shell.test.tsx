import { render, renderHook, screen, waitFor, within } from '@testing-library/react';
import { act } from 'react';
import { beforeEach, expect, it, test } from 'vitest';
import { getGlobalAuthTokenStorage } from '@/core/session';
import { emitCrossPlatformEvent } from '@/platform/events';
import { pause } from '@/platform/pause';
import { Toast, type ToastMessage } from '@/platform/toast';
import { navigation } from '@/routing/navigation';
import { ClientStores } from '@/testing/client-stores';
import { startRouter } from '@/testing/start-router';
import { press, user } from '@/testing/user';
import { ACCOUNTS } from '../../../../../service/account/seed';
import { agents } from '../../../../../service/agents/seed';
import { DAY } from '../../../../../service/core/clock';
import { packageOf } from '../../../../../service/credit/packages';
import { grantMembership } from '../../../../../service/credit/purchase';
import { testService } from '../../../../../service/testing';
import { companies } from '../../../../../service/prospects/seed';
import { removeFromPool, poolOf } from '../../../../../service/outreach/pool/members';
import { addReview, handoffReview, reviewsOf } from '../../../../../service/outreach/pool/reviews';
import { acceptOutreachPoolBatch, listOutreachPoolBatches } from '../../calls/batches';
import { getOutreachWorkbench } from '../../calls/workbench';
import { OUTREACH_POOL_REFRESH_EVENT } from '../../events';
import { useOutreachContext } from '../../store';
import { OutreachNav } from '../../navigation/OutreachNav';
import type { OutreachPoolBatchRequest } from '../../model/pool-batch';
import { BatchRunProvider, useBatchRunStore } from '../board/BatchRunProvider';
import { resolveOutreachLandingSurface } from './landing-surface';
import { readUrlState } from './url-state';
import OutreachPage from './OutreachPage';
import { useWorkbenchLocation } from './use-location';
// Lazy components: loaded here so that loading does not count towards a test's timeout.
import '../../config/OutreachConfigSidebar';
import '../../config/OutreachCoreFieldsV2';
import '../../config/OutreachTaskConfigForm';
import '../../results/overview/OutreachProspectOverview';
import './OutreachProspectSidebar';

const service = testService({ as: 'complete' });
const open = (address: string) => {
  startRouter(address);
  return render(<OutreachPage />, { wrapper: ClientStores });
};
/** The requests for the companies on the board. Those for counts only have a page size of 1. */
const listRequests = () =>
  service.requests.filter(
    ({ path, query }) => path === '/outreach/workbench' && !query.includes('page_size=1&'),
  );

/**
 * The notices that were shown during the current test: on a busy machine one can end between two checks. One that
 * disappears is not counted, since it may be from the test before.
 */
const notices: (ToastMessage | null)[] = [];
beforeEach(() => void notices.splice(0));
Toast.subscribe(({ message, visible }) => visible && notices.push(message));
const expectNotice = (text: RegExp) =>
  expect(notices.map((notice) => notice?.text1)).toContainEqual(expect.stringMatching(text));
/** Lets the service's time pass until a batch has ended with this notice. */
const finishBatch = (notice: RegExp) =>
  waitFor(
    () => {
      service.clock.advance(DAY / 24);
      expectNotice(notice);
    },
    { interval: 500 },
  );

const findNameField = () => screen.findByRole<HTMLInputElement>('textbox', { name: '助手名称' });
/** The companies that the client has asked the service to approve for an assistant; undefined before the request. */
const approvedCompanies = (agentId: number) =>
  (service.sent(`POST /agents/${agentId}/outreach-pool/batch`) as OutreachPoolBatchRequest[]).find(
    ({ action }) => action === 'approve',
  )?.company_basic_ids;
const expectHandoffFilter = () => expect(listRequests().at(-1)?.query).toContain('advice_states=handoff');

test.each([
  ['/outreach', 'workbench', null, null],
  ['/outreach?agentId=abc&tab=dashboard', 'dashboard', null, null],
  ['/outreach/detail?agentId=7', 'workbench', 7, 7],
  ['/outreach/detail?agentId=7&tab=prospect_pool', 'workbench', 7, null],
  ['/outreach/detail?agentId=7&tab=dashboard&focus=schedule', 'dashboard', 7, 7],
  ['/outreach/detail?agentId=7x', 'workbench', null, null],
])('%s opens %s of %s with the settings of %s', (address, tab, agentId, configOf) => {
  startRouter(address);
  expect(readUrlState(navigation.getCurrentRoute())).toMatchObject({ tab, agentId, configOf });
});

const SIGNED_IN = {
  isSessionLoading: false,
  isUserKnown: true,
  isSignedIn: true,
  isLoaded: false,
  hasFailed: false,
  agentCount: 0,
};
const LOST = { isSignedIn: false };
const GUEST = { isSignedIn: false, isUserKnown: false };
test.each([
  ['a guest', 'quick_start', GUEST],
  ['a guest whose session is loading', 'loading', { ...GUEST, isSessionLoading: true }],
  ['a user whose assistants are loading', 'loading', {}],
  ['a user whose assistants could not be loaded', 'failed', { hasFailed: true }],
  ['a user without assistants', 'quick_start', { isLoaded: true }],
  ['a user with assistants', 'workbench', { agentCount: 1 }],
  ['a user with assistants whose session is renewed', 'workbench', { agentCount: 1, isSessionLoading: true }],
  ['a user with assistants who lost the session', 'workbench', { ...LOST, agentCount: 1 }],
  ['a user without assistants who lost the session', 'quick_start', { ...LOST, isLoaded: true }],
  ['a user who lost the session before assistants were loaded', 'signed_out', LOST],
])('the page of %s starts with %s', (_, surface, changes) =>
  expect(resolveOutreachLandingSurface({ ...SIGNED_IN, ...changes })).toBe(surface),
);

it('asks about unsaved settings before a chat replaces them', async () => {
  open('/outreach/detail?agentId=21');
  await user.type(await findNameField(), ' 2');
  await press('问小助手');
  const question = await screen.findByRole('dialog', { name: '有未保存的修改' });
  await user.click(within(question).getByRole('button', { name: '继续编辑' }));
  expect((await findNameField()).value).toBe('Luna 2');
  await press('问小助手');
  const again = await screen.findByRole('dialog', { name: '有未保存的修改' });
  await user.click(within(again).getByRole('button', { name: '放弃修改' }));
  expect(await screen.findByRole('tab', { name: /Luna/ })).toBeTruthy();
});

it('keeps the workbench mounted while the user signs in again', async () => {
  open('/outreach/detail?agentId=21');
  const field = await findNameField();
  await user.type(field, ' 2');
  const session = getGlobalAuthTokenStorage();
  const token = await session.getAccessToken();
  await act(() => session.endLostSession(token));
  expect(field.isConnected).toBe(true);
});

it('raises the pool limit after an upgrade during the setup of the first assistant', async () => {
  service.signIn('nopoints');
  const tiers: (number | undefined)[] = [];
  const Tier = () => void tiers.push(useOutreachContext((state) => state.poolTier?.limit));
  startRouter('/outreach/new');
  render([<OutreachPage key="page" />, <Tier key="tier" />], { wrapper: ClientStores });
  await waitFor(() => expect(tiers.at(-1)).toBe(20));
  grantMembership(service.world, 'u-nopoints', packageOf('standard_monthly')!);
  emitCrossPlatformEvent('credit_done');
  await waitFor(() => expect(tiers.at(-1)).toBe(50));
});

it('offers countries that the current filter hides', async () => {
  open('/outreach');
  await user.click(await screen.findByRole('tab', { name: /^暂停/ }));
  await waitFor(() => expect(listRequests().at(-1)?.query).toContain('paused'));
  await press(/^筛选/);
  await user.click(await screen.findByText('选择国家/地区，可多选'));
  expect((await screen.findAllByRole('option')).length).toBeGreaterThan(5);
});

it('applies the filter of a link each time it is opened', async () => {
  const link = '/outreach/detail?agentId=21&tab=prospect_pool&advice_states=handoff';
  open(link);
  await waitFor(expectHandoffFilter);
  await user.click(await screen.findByRole('tab', { name: /^暂停/ }));
  await waitFor(() => expect(listRequests().at(-1)?.query).toContain('pool_status=paused'));
  act(() => navigation.navigate(link));
  await waitFor(() => expect(listRequests().at(-1)?.query).not.toContain('pool_status'));
  expectHandoffFilter();
});

it('opens the detail panel for a link to a company that has left its pool', async () => {
  const [member] = poolOf(service.world, 21);
  const { display_name } = service.world.get(companies).find(({ id }) => id === member!.company_basic_id)!;
  removeFromPool(service.world, member!, 'awaiting_human');
  open(`/outreach/detail?agentId=21&tab=prospect_pool&company_name=${encodeURIComponent(display_name)}`);
  expect(await screen.findByRole('tab', { name: new RegExp(display_name) })).toBeTruthy();
});

it("closes a company's panel to show its mails", async () => {
  open('/outreach?agentId=21');
  await user.click((await screen.findAllByText(/S\.L\.$/))[0]!);
  await press(/^查看发信记录/);
  expect(await screen.findByRole('region', { name: '发信记录' })).toBeTruthy();
  await waitFor(() => expect(screen.queryByRole('tab', { name: '触达概览' })).toBeNull());
});

test("a second click on a company's mails applies the filter again", () => {
  startRouter('/outreach?agentId=21');
  const { result } = renderHook(() => useWorkbenchLocation(() => {}), { wrapper: ClientStores });
  const goThere = () =>
    act(() => result.current.navigateTo({ tab: 'email_records', agentId: 21, companyBasicId: 7 }));
  goThere();
  const { records } = result.current.location;
  goThere();
  expect(result.current.location.records).toEqual(records);
  expect(result.current.location.records).not.toBe(records);
});

it('"批量批准" shows how many companies would leave their pool', async () => {
  open('/outreach?agentId=21');
  await user.click(await screen.findByRole('tab', { name: /^待审批/ }));
  await user.click(await screen.findByRole('checkbox', { name: /^全选/ }));
  await press('批量批准');
  expect(await screen.findByText(/3 家转人工接管、2 家退回公海/)).toBeTruthy();
});

it('"批量立即发送" skips a company whose first mail was sent during the confirmation', async () => {
  open('/outreach?agentId=21');
  await user.click(await screen.findByRole('tab', { name: /^已审批/ }));
  await user.click((await screen.findAllByRole('checkbox', { name: /^选择/ }))[0]!);
  await press('批量立即发送 (1)');
  const confirm = await screen.findByRole('button', { name: /^确认立即发送/ });
  const { length } = listRequests();
  service.clock.advance(7 * DAY);
  act(() => emitCrossPlatformEvent(OUTREACH_POOL_REFRESH_EVENT, {}));
  await waitFor(() => expect(listRequests().length).toBeGreaterThan(length));
  await waitFor(() => expect(screen.queryByText('批量立即发送 (1)')).toBeNull());
  await user.click(confirm);
  await waitFor(() => expectNotice(/^已跳过 1 家/));
  expect(service.sent('POST /agents/21/outreach-pool/batch')).toEqual([]);
});

it('a batch "退回公海" skips a customer who replied while the dialog was open', async () => {
  open('/outreach?agentId=21');
  await user.click(await screen.findByRole('tab', { name: /^全部/ }));
  await user.click(await screen.findByRole('checkbox', { name: /^全选/ }));
  await user.click(within(screen.getByRole('group', { name: '批量操作' })).getByText('退回公海'));
  await user.type(await screen.findByRole('textbox', { name: '退回原因' }), '没有需求');
  const member = poolOf(service.world, 21).find(
    (one) =>
      one.plan?.steps.some(({ is_approved, status }) => is_approved && status === 'PENDING') &&
      !one.paused_at &&
      !reviewsOf(service.world, one).length,
  );
  addReview(service.world, handoffReview(service.world, member!));
  await press('确认退回');
  await waitFor(() => expect(service.sent('POST /agents/21/outreach-pool/batch')).toHaveLength(1));
  const [batch] = service.sent('POST /agents/21/outreach-pool/batch') as { company_basic_ids: number[] }[];
  expect(batch?.company_basic_ids.length).toBeGreaterThan(1);
  expect(batch?.company_basic_ids).not.toContain(member!.company_basic_id);
  // Finishes the batch, which would otherwise continue during the next tests.
  await finishBatch(/^已退回公海/);
});

it('a batch approval skips companies that changed since their selection or are in another batch', async () => {
  open('/outreach?agentId=21');
  await user.click(await screen.findByRole('tab', { name: /^待审批/ }));
  await user.click(await screen.findByRole('checkbox', { name: /^全选/ }));
  await press('批量批准');
  const confirm = await screen.findByText('确认批量批准');
  const other = poolOf(service.world, 21).find(
    ({ company_basic_id: id, plan }) =>
      plan?.steps.some(({ status }) => status === 'AWAITING_APPROVAL') &&
      !screen.queryByText(service.world.get(companies).find((company) => company.id === id)!.display_name),
  )!;
  const [inWork, rewritten] = poolOf(service.world, 21).filter(
    (member) => member !== other && member.plan?.steps.some(({ status }) => status === 'AWAITING_APPROVAL'),
  );
  await acceptOutreachPoolBatch(21, { action: 'approve', company_basic_ids: [inWork!.company_basic_id] });
  // Another device has sent its first mail, so the next one awaits approval.
  const [first, second] = other.plan!.steps;
  Object.assign(first!, { status: 'COMPLETED' });
  Object.assign(second!, { status: 'AWAITING_APPROVAL' });
  for (const step of rewritten!.plan!.steps) step.full_text = '<p>Shall I call you?</p>';
  await user.click(confirm);
  // One notice for all, since a later one would replace it.
  await finishBatch(/^(完成|已处理).*；已跳过 3 家：计划有变动$/);
});

it("a batch skips companies that change before their assistant's request", async () => {
  open('/outreach');
  await screen.findByRole('tab', { name: /^待审批/ });
  await user.click(await screen.findByRole('checkbox', { name: /^全选/ }));
  await press('批量批准');
  await user.click(await screen.findByText('确认批量批准'));
  await waitFor(() => expect(approvedCompanies(22)).toBeTruthy());
  // Its first mail is sent on a phone: now the next one, which the user has not read, awaits approval.
  const other = poolOf(service.world, 21).find(({ plan }) => plan?.steps[0]?.status === 'AWAITING_APPROVAL')!;
  Object.assign(other.plan!.steps[0]!, { status: 'COMPLETED' });
  Object.assign(other.plan!.steps[1]!, { status: 'AWAITING_APPROVAL' });
  await waitFor(
    () => {
      service.clock.advance(DAY / 24);
      expect(approvedCompanies(21)?.length).toBeGreaterThan(1);
    },
    { interval: 500 },
  );
  expect(approvedCompanies(21)).not.toContain(other.company_basic_id);
  await finishBatch(/^完成 \d+ 家，失败/);
});

it.each(['same', 'reopened'])(
  "a batch skips a company whose mail is edited on the %s page before its assistant's request",
  async (where) => {
    const page = open('/outreach');
    await screen.findByRole('tab', { name: /^待审批/ });
    await user.click(await screen.findByRole('checkbox', { name: /^全选/ }));
    await press('批量批准');
    await user.click(await screen.findByText('确认批量批准'));
    await waitFor(() => expect(approvedCompanies(22)).toBeTruthy());
    if (where === 'reopened') {
      page.rerender(<i />);
      page.rerender(<OutreachPage />);
      await screen.findByRole('checkbox', { name: /^全选/ });
    }
    const card = poolOf(service.world, 21)
      .filter(({ plan }) => plan?.steps[0]?.status === 'AWAITING_APPROVAL')
      .map(({ company_basic_id }) =>
        document.querySelector<HTMLElement>(`[data-anchor-key="21:${company_basic_id}"]`),
      )
      .find((shown) => shown !== null)!;
    await user.click(within(card).getAllByRole('button', { name: /展开详情$/ })[0]!);
    const subject = await within(card).findByRole('textbox', { name: '邮件主题' });
    expect(subject.closest('[inert]')).toBeNull();
    await user.type(subject, '！');
    await waitFor(
      () => {
        service.clock.advance(DAY / 24);
        expect(approvedCompanies(21)?.length).toBeGreaterThan(1);
      },
      { interval: 500 },
    );
    expect(approvedCompanies(21)).not.toContain(Number(card.dataset['anchorKey']?.split(':')[1]));
    await finishBatch(/^(完成|已处理)/);
  },
);

it.each(['window', 'page'])(
  'removes an assistant that was deleted elsewhere on return to the %s',
  async (to) => {
    const page = open('/outreach?agentId=21');
    await screen.findByRole('tab', { name: /^暂停/ });
    const stored = service.world.get(agents);
    stored.splice(
      stored.findIndex(({ id }) => id === 21),
      1,
    );
    if (to === 'page') {
      page.rerender(<i />);
      page.rerender(<OutreachPage />);
    } else act(() => void window.dispatchEvent(new Event('focus')));
    await waitFor(() => expect(location.href).not.toContain('agentId'));
  },
);

it('opens a link to an assistant created elsewhere since the list was loaded', async () => {
  open('/outreach');
  await screen.findByRole('tab', { name: /^暂停/ });
  const made = service.world.get(agents).find(({ id }) => id === 21)!;
  service.world.get(agents).push({ ...made, id: 99, name: '手机上建的' });
  act(() => navigation.navigate('/outreach?agentId=99'));
  expect(await screen.findAllByText('手机上建的')).toBeTruthy();
  expect(location.href).toContain('agentId=99');
});

it.each([false, true])(
  'shows a first assistant created elsewhere on return, unless one is being set up here: %s',
  async (isWriting) => {
    service.signIn('newcomer');
    open('/outreach');
    const manual = await screen.findByRole('button', { name: /手动填写栏/ });
    if (isWriting) await user.click(manual);
    const made = service.world.get(agents).find(({ id }) => id === 21)!;
    service.world.get(agents).push({ ...made, id: 99, user_id: ACCOUNTS.newcomer.user_id });
    act(() => void window.dispatchEvent(new Event('focus')));
    if (isWriting) await act(() => pause(500));
    else await screen.findByRole('button', { name: '新建触达助手' });
    expect(screen.queryAllByRole('button', { name: '新建触达助手' })).toHaveLength(isWriting ? 0 : 1);
  },
);

it("removes an assistant's mark in the sidebar when nothing awaits approval any more", async () => {
  open('/outreach?agentId=22').rerender(
    <>
      <OutreachNav />
      <OutreachPage />
    </>,
  );
  const entry = within(await screen.findByRole('group', { name: '触达助手' }));
  const marks = () => entry.queryAllByText('待审批').length;
  await waitFor(() => expect(marks()).toBeGreaterThan(1));
  const before = marks();
  await screen.findByRole('tab', { name: /^待审批/ });
  for (const member of poolOf(service.world, 22))
    member.paused_at = new Date(service.clock.now()).toISOString();
  act(() => emitCrossPlatformEvent(OUTREACH_POOL_REFRESH_EVENT, {}));
  await waitFor(() => expect(marks()).toBe(before - 1));
});

it('a figure that opens the sent mails moves the focus to them, not to a button above', async () => {
  open('/outreach?tab=dashboard');
  await press('第 2 封的全部发信记录');
  const mails = await screen.findByRole('region', { name: '发信记录' });
  expect(document.activeElement).not.toBe(document.body);
  expect(document.activeElement?.contains(mails)).toBe(true);
});

const unreadReplies = async () =>
  Number(/\d+/.exec((await screen.findByRole('button', { name: /^发信记录.*\d/ })).textContent));
it('updates the count of unread replies on a tab left open overnight', async () => {
  open('/outreach?tab=dashboard');
  const before = await unreadReplies();
  service.clock.advance(6 * DAY);
  act(() => void window.dispatchEvent(new Event('online')));
  await waitFor(async () => expect(await unreadReplies()).toBeGreaterThan(before));
});

it('closes the open settings of a deleted assistant', async () => {
  open('/outreach/detail?agentId=21');
  await user.type(await findNameField(), ' 2');
  await press('Luna的更多操作');
  await user.click(await screen.findByRole('menuitem', { name: '删除' }));
  await press('确认删除');
  await waitFor(() => expect(screen.queryByRole('textbox', { name: '助手名称' })).toBeNull());
  expect(service.sent('DELETE /agents/21')).toHaveLength(1);
});

it('selects the first assistant in the workbench after its creation', async () => {
  service.signIn('newcomer');
  open('/outreach');
  await press(/手动填写栏/);
  await user.type(await screen.findByRole('textbox', { name: '触达目标画像' }), '批发商');
  await press('生成触达计划');
  await waitFor(() => expect(service.sent('POST /outreach/agents/quick-start')).toHaveLength(1));
  service.clock.advance(20_000);
  await waitFor(() => expect(location.href).toMatch(/agentId=\d+/));
});

test("an administrator can pause a colleague's assistant and add companies, but not configure it", async () => {
  service.signIn('admin');
  open('/outreach?agentId=32');
  await press('暂停工作');
  await press('恢复工作');
  await press('取消');
  // A search for customers would find the administrator's own.
  expect(screen.queryByRole('button', { name: /去配置邮箱|修改排班|获客/ })).toBeNull();
  await press('手动补池');
  const dialog = within(await screen.findByRole('dialog'));
  await user.click(await dialog.findByLabelText('全选当前页'));
  await user.click(dialog.getByRole('button', { name: /确认加入并启动（/ }));
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
});

test('a batch over two assistants completes although the user has left the page', async () => {
  const seen: ReturnType<typeof useBatchRunStore>[] = [];
  const Workbench = () => {
    seen.push(useBatchRunStore());
    return null;
  };
  const page = (
    <BatchRunProvider>
      <Workbench />
    </BatchRunProvider>
  );
  startRouter('/outreach');
  const { rerender } = render(page, { wrapper: ClientStores });
  const response = await getOutreachWorkbench();
  const all = response.error === undefined ? response.data.items : [];
  const members = [21, 22].flatMap((id) => all.filter(({ agent_id }) => agent_id === id).slice(0, 1));
  void seen[0]?.getState().run([{ action: 'pause', label: '暂停触达', members }]);
  rerender(<p>客户</p>);
  navigation.navigate('/customer');
  rerender(page);
  const isRunning = () => seen.at(-1)?.getState().isRunning;
  expect(isRunning()).toBe(true);
  await waitFor(
    () => {
      service.clock.advance(DAY / 24);
      expect(isRunning()).toBe(false);
    },
    { interval: 500 },
  );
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
