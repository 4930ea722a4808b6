import { act, fireEvent, render, screen, waitFor, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import { subscribeCrossPlatformEvent } from '@/platform/events';
import { pause } from '@/platform/pause';
import { Toast, ToastComponent } from '@/platform/toast';
import { ClientStores } from '@/testing/client-stores';
import { testService } from '../../../../../service/testing';
import { poolOf } from '../../../../../service/outreach/pool/members';
import { addReview, handoffReview, reviewsOf } from '../../../../../service/outreach/pool/reviews';
import { getOutreachPoolMemberDetail } from '../../calls/members';
import { OUTREACH_POOL_REFRESH_EVENT } from '../../events';
import type { OutreachPoolMember } from '../../model/member';
import { busyKeys } from '../board/busy-key';
import { StepDraftsProvider } from '../drafts/StepDraftsProvider';
import { EXAMPLE_MEMBERS, exampleMember, examplePlan, exampleReview, exampleStep } from '../example-members';
import { PoolCard } from './PoolCard';
import type { CardActions, PoolCardProps } from './props';

const service = testService({ as: 'complete' });

const CARD = {
  agentId: 21,
  readOnly: false,
  checked: false,
  highlighted: false,
  batchStatus: undefined,
  busyKey: '',
};
const createActions = () =>
  ({
    onToggleSelect: vi.fn(),
    onOpenDetail: vi.fn(),
    onHumanTakeover: vi.fn(),
    onReturnToSea: vi.fn(),
    onAdjustPlan: vi.fn(),
    onPause: vi.fn(),
    onOpenEmailRecords: vi.fn(),
    onApproveAll: vi.fn(),
    onApproveStep: vi.fn(),
    onCancelStep: vi.fn(),
    onSendStepNow: vi.fn(),
    onSendCardNow: vi.fn(),
    onResolved: vi.fn(),
  }) satisfies CardActions;
/** Renders a company's card. `poll` renders the page after a later response; null: without the company. */
function open(member: OutreachPoolMember, props: Partial<PoolCardProps> = {}) {
  const actions = createActions();
  const page = (shown: OutreachPoolMember | null, changedProps: Partial<PoolCardProps> = {}) => (
    <StepDraftsProvider>
      {shown ? <PoolCard {...CARD} actions={actions} {...props} {...changedProps} member={shown} /> : null}
      <ToastComponent />
    </StepDraftsProvider>
  );
  const { rerender } = render(page(member));
  const poll = (...next: Parameters<typeof page>) => rerender(page(...next));
  return { user: userEvent.setup(), actions, poll };
}
const button = (name: string | RegExp) => screen.getByRole('button', { name });
/** "批准" of each row, then of the card. */
const approveButtons = () => screen.getAllByRole('button', { name: '批准' });

it.each(Object.entries(EXAMPLE_MEMBERS))(
  'controls inside the card "%s" do not open it',
  async (_, member) => {
    const { user, actions } = open(member);
    const card = screen.getByRole('article');
    const controls = within(card)
      .queryAllByRole('button')
      .concat(within(card).queryAllByRole('checkbox'))
      .filter((control) => !control.ariaLabel?.includes('查看详情'));
    for (const control of controls) {
      if (control.isConnected) await user.click(control);
    }
    expect(actions.onOpenDetail).not.toHaveBeenCalled();
  },
);

it('opens by its header or details button, but not while its plan is being created', async () => {
  const { user, actions, poll } = open(EXAMPLE_MEMBERS.running);
  await user.click(screen.getByText('Bright & Co. Inc.'));
  await user.click(button('查看详情'));
  expect(actions.onOpenDetail).toHaveBeenCalledTimes(2);
  poll(EXAMPLE_MEMBERS.running, { batchStatus: 'running' });
  await user.click(screen.getByText('Bright & Co. Inc.'));
  expect(actions.onOpenDetail).toHaveBeenCalledTimes(2);
  expect(screen.queryByRole('checkbox')).toBeNull();
});

const mails = [exampleStep('one'), exampleStep('two', { contact_name: 'Jonas', subject: 'Second' })];
const plan = examplePlan(mails);
const member = exampleMember('Acme', 'pending_approval', { plan });
const withSteps = (steps: typeof mails) => ({
  ...member,
  plan: { ...plan, all_steps: steps, steps: steps.filter(({ status }) => status === 'AWAITING_APPROVAL') },
});
const subjects = () => screen.getAllByRole<HTMLInputElement>('textbox', { name: '邮件主题' });
const openMails = async (user: ReturnType<typeof userEvent.setup>) => {
  for (const row of screen.queryAllByRole('button', { name: '发送邮件 展开详情', expanded: false })) {
    await user.click(row);
  }
};

it('keeps edits, and approves them with the rest of the original mail after the assistant has rewritten it', async () => {
  const { user, actions, poll } = open(member);
  await openMails(user);
  await user.clear(subjects()[0]!);
  await user.type(subjects()[0]!, 'My own');

  // The assistant has rewritten both mails meanwhile.
  const rewritten = mails.map((step) => ({ ...step, subject: 'New', full_text: '<p>New text</p>' }));
  poll(withSteps(rewritten));
  await user.type(subjects()[0]!, ' words');
  expect(subjects().map(({ value }) => value)).toEqual(['My own words', 'New']);

  // The edits outlast another type of card, and an absence from the page.
  poll({ ...member, reviews: [exampleReview('outreach_complete', { summary: '已回复' })] });
  expect(screen.queryByRole('textbox')).toBeNull();
  poll(null);
  // A response without the mails' status does not discard the edits.
  poll(withSteps(rewritten.map(({ status: _, ...step }) => step)));
  poll(withSteps(rewritten));
  // First shows him the mail, which was collapsed.
  await user.click(button('全部批准'));
  expect(screen.getByText('小助手改写了你修改过的邮件，请看过后再批准')).toBeTruthy();
  expect(actions.onApproveAll).not.toHaveBeenCalled();
  expect(subjects().map(({ value }) => value)).toEqual(['My own words']);
  await openMails(user);

  await user.click(button('全部批准'));
  expect(actions.onApproveAll).toHaveBeenCalledWith(
    expect.anything(),
    { one: { subject: 'My own words', body: mails[0]?.full_text } },
    [],
  );
  await user.click(button('换成改写后的'));
  expect(subjects()[0]?.value).toBe('New');
  act(() => Toast.getState().message?.props?.action?.onPress());
  expect(subjects()[0]?.value).toBe('My own words');
  await user.click(button('全部批准'));
  expect(actions.onApproveAll).toHaveBeenLastCalledWith(
    expect.anything(),
    { one: { subject: 'My own words', body: mails[0]?.full_text } },
    [],
  );

  // The edits are discarded after the decision, even if the step awaits approval again.
  poll(withSteps(rewritten.map((step) => ({ ...step, status: 'PENDING' }))));
  poll(withSteps(rewritten));
  await openMails(user);
  expect(subjects()[0]?.value).toBe('New');
});

it('asks for a second confirmation if the recipient of an edited mail has changed', async () => {
  const { user, actions, poll } = open(member);
  await openMails(user);
  await user.type(subjects()[0]!, ' for Anna');
  poll(withSteps(mails.map((step) => ({ ...step, contact_id: 'c-9', contact_name: 'Jonas' }))));
  await user.click(button('全部批准'));
  expect(screen.getByText('收件人已更换，请看过你修改的邮件后再批准')).toBeTruthy();
  expect(actions.onApproveAll).not.toHaveBeenCalled();
  await user.click(button('全部批准'));
  expect(actions.onApproveAll).toHaveBeenCalledOnce();
});

it('"批准" does not return a customer to 公海 who replied after that proposal', async () => {
  const reviews = ['outreach_reject', 'outreach_complete'].map((kind) => exampleReview(kind, {}));
  const { user, actions } = open({ ...member, reviews });
  await user.click(approveButtons().at(-1)!);
  await waitFor(() => expect(actions.onResolved).toHaveBeenCalled());
  expect(service.requests.map(({ path }) => path)).toContain(`/agents/21/reviews/${reviews[1]?.id}/confirm`);
  expect(service.requests.map(({ path }) => path)).not.toContain(
    `/agents/21/reviews/${reviews[0]?.id}/confirm`,
  );
});

/** Opens a card with the proposal to return its customer to 公海. */
async function openReturnProposal() {
  const stored = poolOf(service.world, 21).find((one) =>
    reviewsOf(service.world, one).some(({ kind }) => kind === 'outreach_reject'),
  )!;
  const response = await getOutreachPoolMemberDetail(21, stored.company_basic_id);
  return { stored, ...open(response.data as OutreachPoolMember) };
}

it('"批准" returns a customer to 公海 who has not replied', async () => {
  const { stored, user } = await openReturnProposal();
  await user.click(approveButtons()[0]!);
  await waitFor(() => expect(stored.left).toBeTruthy());
});

it.each(['the row', 'the card'])(
  '"批准" on %s does not return a customer to 公海 who replied after the card was loaded',
  async (place) => {
    const { stored, user, actions } = await openReturnProposal();
    addReview(service.world, handoffReview(service.world, stored));
    await user.click(approveButtons().at(place === 'the row' ? 0 : -1)!);
    expect(await screen.findByText('客户刚刚回复，请看过后再决定')).toBeTruthy();
    expect(service.requests.some(({ path }) => path.endsWith('/confirm'))).toBe(false);
    await waitFor(() => expect(actions.onResolved).toHaveBeenCalledOnce());
    // The user has not read the reply yet.
    await act(() => pause(50));
    expect(approveButtons()[0]).toHaveProperty('disabled', true);
  },
);

it('"批准" takes over a customer who has replied twice without reporting a failure', async () => {
  const stored = poolOf(service.world, 21).find((one) => !reviewsOf(service.world, one).length)!;
  for (const _ of [1, 2]) addReview(service.world, handoffReview(service.world, stored));
  const response = await getOutreachPoolMemberDetail(21, stored.company_basic_id);
  const { user } = open(response.data as OutreachPoolMember);
  await user.click(button('批准'));
  expect(await screen.findByText('已批准 1 项待审批内容')).toBeTruthy();
});

const cardWithStoredDrafts = (
  shown: OutreachPoolMember,
  actions = createActions(),
  userId = 'u-complete',
) => (
  <StepDraftsProvider userId={userId}>
    <PoolCard {...CARD} actions={actions} member={shown} />
  </StepDraftsProvider>
);

it('restores edits after a restart until their mail is decided', async () => {
  const user = userEvent.setup();
  const start = () => render(cardWithStoredDrafts(member));
  const first = start();
  await openMails(user);
  await user.type(subjects()[1]!, ' thoughts');
  first.unmount();
  // Another user of the device has edits of his own.
  const other = render(cardWithStoredDrafts(member, createActions(), 'u-other'));
  await openMails(user);
  await user.type(subjects()[1]!, ' try');
  other.unmount();
  const second = start();
  await openMails(user);
  await waitFor(() => expect(subjects()[1]?.value).toBe('Second thoughts'));
  second.rerender(cardWithStoredDrafts(withSteps(mails.map((step) => ({ ...step, status: 'PENDING' })))));
  second.unmount();
  const third = start();
  await openMails(user);
  expect(subjects()[1]?.value).toBe('Second');

  // An emptied subject is not restored.
  await user.clear(subjects()[1]!);
  third.unmount();
  start();
  await openMails(user);
  expect(subjects()[1]?.value).toBe('Second');
});

it('does not approve a mail with an emptied subject, and expands its row', async () => {
  const { user, actions } = open(member);
  await openMails(user);
  await user.clear(subjects()[0]!);
  await user.click(screen.getAllByRole('button', { name: '发送邮件 展开详情', expanded: true })[0]!);
  expect(subjects()).toHaveLength(1);
  await user.click(button('全部批准'));
  expect(actions.onApproveAll).not.toHaveBeenCalled();
  expect(await screen.findByText(/请填写后再批准/)).toBeTruthy();
  expect(subjects()).toHaveLength(2);
  await user.click(approveButtons()[1]!);
  expect(actions.onApproveStep).toHaveBeenCalledWith(
    expect.anything(),
    'two',
    { one: { subject: '' } },
    false,
  );
});

it.each(['collapsed', 'left'])(
  'does not approve a mail during a picture upload, and inserts the picture even if the mail was %s',
  async (how) => {
    const user = userEvent.setup();
    const actions = createActions();
    const notice = vi.spyOn(Toast, 'show');
    const page = cardWithStoredDrafts(member, actions);
    const { unmount } = render(page, { wrapper: ClientStores });
    await openMails(user);
    const [text] = await screen.findAllByRole('textbox', { name: '邮件正文' });
    let continueUpload: (() => void) | undefined;
    const Upload = globalThis.XMLHttpRequest;
    globalThis.XMLHttpRequest = class extends Upload {
      override send(body: File) {
        continueUpload = () => super.send(body);
      }
    };
    const files = [new File(['x'], 'lamp.png', { type: 'image/png' })];
    fireEvent.paste(text!, { clipboardData: { files, types: ['Files'], getData: () => '' } });
    await waitFor(() => expect(continueUpload).toBeDefined());
    await user.click(approveButtons()[0]!);
    await user.click(button('全部批准'));
    expect(actions.onApproveStep).not.toHaveBeenCalled();
    expect(actions.onApproveAll).not.toHaveBeenCalled();
    if (how === 'collapsed')
      await user.click(screen.getAllByRole('button', { name: '发送邮件 展开详情', expanded: true })[0]!);
    else {
      unmount();
      render(page, { wrapper: ClientStores });
      await user.click(button('全部批准'));
      expect(actions.onApproveAll).not.toHaveBeenCalled();
    }
    continueUpload?.();
    await waitFor(() => expect(notice.mock.lastCall?.[0].text1).toBe('邮件图片已上传'));
    await user.click(button('全部批准'));
    expect(actions.onApproveAll.mock.lastCall?.[1]).toMatchObject({
      one: { body: expect.stringContaining('<img') },
    });
  },
);

it('asks before an edited mail is cancelled', async () => {
  const { user, actions } = open(member);
  const cancel = (at: number) => user.click(screen.getAllByRole('button', { name: '取消' })[at]!);
  await openMails(user);
  await user.type(subjects()[0]!, ' for Marisol');
  await cancel(0);
  await user.click(button('继续编辑'));
  expect(actions.onCancelStep).not.toHaveBeenCalled();
  await cancel(0);
  await user.click(button('取消这封邮件'));
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
  await cancel(1);
  expect(actions.onCancelStep.mock.calls.map((call) => call[1])).toEqual(['one', 'two']);
  expect(actions.onOpenDetail).not.toHaveBeenCalled();
});

it('offers an AI rewrite only for unsent mails', async () => {
  const { user } = open(withSteps([exampleStep('sent', { status: 'COMPLETED' }), mails[1]!]));
  await user.click(button(/展开全部/));
  await openMails(user);
  // One button for the second mail, one for the whole plan.
  expect(screen.getAllByRole('button', { name: 'AI修改' })).toHaveLength(2);
});

it('passes on which mails to send immediately', async () => {
  const { user, actions } = open(member);
  await user.click(screen.getAllByRole('checkbox', { name: '立即发送' })[0]!);
  await user.click(button('批准并立即发'));
  expect(actions.onApproveStep).toHaveBeenCalledWith(expect.anything(), 'one', {}, true);
  await user.click(button('全部批准'));
  expect(actions.onApproveAll).toHaveBeenCalledWith(expect.anything(), {}, ['one']);
  expect(screen.queryByText(/请看过后再批准/)).toBeNull();
});

it.each(['approval', 'paused'] as const)(
  'does not offer to send mails of a paused company: %s',
  async (name) => {
    const { plan: active, ...rest } = EXAMPLE_MEMBERS[name];
    const { user } = open({ ...rest, pool_status: 'paused', plan: { ...active, mission_status: 'PAUSED' } });
    await user.click(button(/展开全部/));
    const buttons = screen.getAllByRole<HTMLButtonElement>('button', { name: /不可发|立即发送/ });
    expect(buttons.filter(({ disabled }) => !disabled)).toEqual([]);
  },
);

it('a customer who has replied is taken over in a dialog', async () => {
  const { user, actions } = open(EXAMPLE_MEMBERS.answered);
  // That of the proposal; the card has one, too.
  await user.click(screen.getAllByRole('button', { name: '人工接管' })[0]!);
  expect(actions.onHumanTakeover).toHaveBeenCalledExactlyOnceWith(EXAMPLE_MEMBERS.answered);
});

it('only mails that await approval can be approved or cancelled', async () => {
  const { user } = open(EXAMPLE_MEMBERS.approval);
  await user.click(button(/展开全部/));
  expect(approveButtons()).toHaveLength(2);
  expect(screen.getAllByRole('button', { name: '取消' })).toHaveLength(2);
});

it('offers to send only approved mails at once, and to change only plans that are not completed', async () => {
  const { user, actions, poll } = open(EXAMPLE_MEMBERS.running);
  await user.click(button(/展开全部/));
  await user.click(button('立即发送'));
  expect(actions.onSendStepNow.mock.calls).toMatchObject([[{}, { step_key: 'pending' }]]);
  await user.click(button('暂停触达'));
  expect(actions.onPause).toHaveBeenCalledExactlyOnceWith(EXAMPLE_MEMBERS.running);
  expect(button('AI修改')).toBeTruthy();
  poll(EXAMPLE_MEMBERS.running, { actions: { ...actions, onAdjustPlan: undefined } });
  expect(screen.queryByRole('button', { name: 'AI修改' })).toBeNull();
  poll(EXAMPLE_MEMBERS.completed);
  expect(screen.queryByRole('button', { name: /AI修改|暂停触达/ })).toBeNull();
});

it('is read-only for users who may not operate the assistant', async () => {
  const { user, poll } = open(EXAMPLE_MEMBERS.running, { readOnly: true });
  await user.click(button(/展开全部/));
  expect(screen.queryByRole('checkbox')).toBeNull();
  expect(screen.queryByRole('button', { name: /立即|暂停|接管/ })).toBeNull();
  expect(screen.getAllByRole('button', { name: '发信记录' }).length).toBeGreaterThan(0);
  const halfApproved = withSteps([{ ...mails[0]!, status: 'PENDING' }, mails[1]!]);
  poll(halfApproved);
  expect(screen.queryByRole('button', { name: /立即/ })).toBeNull();
  poll(halfApproved, { readOnly: false });
  expect(button(/全部立即发送/)).toBeTruthy();
});

const review = exampleReview('outreach_pool_fill', {
  companies: [{ company_basic_id: 7, reason: '匹配' }],
});
const proposed = exampleMember('Acme', 'pending_approval', { company_basic_id: 7, reviews: [review] });
const respondWith = (body: object) =>
  service.faults.add({
    path: '/agents/21/reviews/:id/confirm',
    status: 200,
    body: { data: { review, ...body } },
    times: 1,
  });

const refuse = (status: number, error: string) =>
  service.faults.add({ path: '/agents/21/reviews/:id/confirm', status, body: { error }, times: 1 });

it('shows why a company was not added to the pool, and reloads the board', async () => {
  const { user, actions } = open(proposed);
  respondWith({ results: [{ company_basic_id: 7, ok: false, message: '名额已满' }] });
  await user.click(approveButtons()[0]!);
  expect(await within(screen.getByRole('article')).findByText('名额已满')).toBeTruthy();
  // The card may disappear with the next load.
  expect(Toast.getState().message).toMatchObject({ type: 'error', text1: '名额已满' });
  expect(actions.onResolved).toHaveBeenCalledOnce();
  respondWith({ results: [{ company_basic_id: 7, ok: true }] });
  await user.click(approveButtons()[0]!);
  await waitFor(() => expect(within(screen.getByRole('article')).queryByText('名额已满')).toBeNull());
  expect(actions.onResolved).toHaveBeenCalledTimes(2);
});

it.each([
  ['计划生成失败', '已处理待审批项；计划生成失败'],
  // Says nothing new about a company that was added.
  ['已入池，但部分公司启动任务失败', '已处理待审批项'],
])('after the success notice with the warning "%s", waits for the board', async (warning, notice) => {
  const { user, actions } = open(proposed);
  respondWith({ results: [{ company_basic_id: 7, ok: true }], warning });
  let showBoard: (() => void) | undefined;
  actions.onResolved.mockReturnValue(new Promise<void>((resolve) => (showBoard = resolve)));
  await user.click(approveButtons()[0]!);
  expect(await screen.findByText(notice)).toBeTruthy();
  expect(Toast.getState().message?.type).not.toBe('error');
  // Until then the card shows the proposal, which could be confirmed again.
  const reject = button('拒绝') as HTMLButtonElement;
  expect(reject.disabled).toBe(true);
  showBoard?.();
  await waitFor(() => expect(reject.disabled).toBe(false));
});

it('reloads the board, which may have been reopened, if the user has left it during a decision', async () => {
  const refreshed = vi.fn();
  const subscription = subscribeCrossPlatformEvent(OUTREACH_POOL_REFRESH_EVENT, refreshed);
  const { user, actions, poll } = open(proposed);
  respondWith({ results: [{ company_basic_id: 7, ok: true }] });
  const release = service.hold('POST /agents/:id/reviews/:review/confirm');
  await user.click(approveButtons()[0]!);
  poll(null);
  release();
  await waitFor(() => expect(refreshed).toHaveBeenCalledOnce());
  subscription.remove();
  expect(actions.onResolved).not.toHaveBeenCalled();
});

it('the approval of all proposals names failures, and adds a warning to its notice', async () => {
  const { user } = open({ ...proposed, reviews: [review, { ...review, id: 'second' }] });
  const accept = (warning = '') => respondWith({ results: [{ company_basic_id: 7, ok: true }], warning });
  const expectNotice = async (text: string) => {
    await user.click(approveButtons().at(-1)!);
    expect(await screen.findByText(text)).toBeTruthy();
  };
  respondWith({ results: [{ company_basic_id: 7, ok: false, message: '名额已满' }] });
  refuse(409, '助手已暂停');
  await expectNotice('2 项未入池（名额已满；助手已暂停）');
  accept();
  refuse(409, '助手已暂停');
  await expectNotice('1 成功 / 1 未入池（助手已暂停）');
  refuse(404, '待审批项不存在');
  accept();
  await expectNotice('1 成功 / 1 未入池（待审批项不存在）');
  accept('计划生成失败');
  accept();
  await expectNotice('已批准 2 项待审批内容；计划生成失败');
  for (const _ of [1, 2])
    respondWith({ results: [{ company_basic_id: 7, ok: true, action: 'abnormal_removed' }] });
  await expectNotice('数据异常，已帮你移除，请重新补池');
});

const isLocked = (field: Element) => field.closest('[inert]') !== null;
it('a mail cannot be edited while it is being approved', async () => {
  const { user, poll } = open(member);
  await openMails(user);
  poll(member, { busyKey: busyKeys.approveStep(plan, 'one') });
  expect(subjects().map(isLocked)).toEqual([true, false]);
  poll(member, { busyKey: busyKeys.approveCard(plan) });
  expect(subjects().map(isLocked)).toEqual([true, true]);
});

it.each([
  ['批准', 'confirm', '已处理待审批项'],
  ['拒绝', 'reject', '已拒绝待审批项'],
])('reports a failed request, after which the board need not reload: %s', async (label, action, done) => {
  vi.spyOn(console, 'error').mockReturnValue();
  const { user, actions } = open(proposed);
  const path = `/agents/21/reviews/:id/${action}`;
  service.faults.add({ path, status: 500, times: 1 });
  const press = () => user.click(screen.getAllByRole('button', { name: label })[0]!);
  await press();
  expect(await screen.findByText(/审核操作失败|服务/)).toBeTruthy();
  await act(async () => {});
  expect(actions.onResolved).not.toHaveBeenCalled();
  service.faults.add({ path, body: { data: { review } } });
  await press();
  expect(await screen.findByText(done)).toBeTruthy();
  expect(actions.onResolved).toHaveBeenCalledOnce();
});
