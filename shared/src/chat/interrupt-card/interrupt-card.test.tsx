import { act, fireEvent, render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { beforeEach, expect, test, vi } from 'vitest';
import { testService } from '../../../../service/testing';
import { Toast } from '@/platform/toast';
import type { ChatInterrupt, InterruptResumeValue } from '@/conversation/types';
import { openChat, openComposer, messageTexts, submit } from '../composer/testing/composer-page';
import { MessageSelections } from './MessageSelections';
import { answerLabelOf, getQuestionText } from './wording';

const service = testService({ as: 'complete' });
const notice = vi.spyOn(Toast, 'show');
beforeEach(() => {
  for (const level of ['error', 'info', 'warn'] as const) vi.spyOn(console, level).mockReturnValue();
  notice.mockClear();
});

/** Sends a message in a new chat and waits until the assistant asks a question. */
async function ask(text: string) {
  const page = await openComposer();
  submit(page, text);
  await waitFor(() => expect(messageTexts().length).toBe(2));
  await waitFor(() => expect(screen.getByLabelText(/^需要你/)).toBeTruthy());
  const chatId = page.stores.navigation.getState().selectedConversationId;
  const answers = () =>
    service
      .sent(`POST /chats/${chatId}/messages`)
      .flatMap((body) => (body as { resume_value?: InterruptResumeValue } | undefined)?.resume_value ?? []);
  return { ...page, chatId, answers };
}
type Asked = Awaited<ReturnType<typeof ask>>;
/** Waits until paid options accept presses. */
const waitUntilPressable = () => new Promise((resolve) => setTimeout(resolve, 400));
const press = async (name: RegExp) => {
  await waitUntilPressable();
  await userEvent.click(screen.getByRole('button', { name }));
};
const isAnswered = ({ answers }: Asked) =>
  waitFor(() => {
    expect(answers()).toHaveLength(1);
    expect(screen.queryByLabelText(/^需要你/)).toBeNull();
  });
const policy = (chatId: number, kind: string) => service.sent(`PUT /chats/${chatId}/${kind}-auto-policy`);

test('sends an approval once on a double click, and remembers it only for its kind of charge', async () => {
  const asked = await ask('帮我对 Muster GmbH 做背调');
  // A press right after the question appeared. The clock is fixed because a busy computer may have rendered
  // it long ago.
  const clock = vi.spyOn(performance, 'now').mockReturnValue(0);
  fireEvent.click(screen.getByRole('button', { name: /继续背调/ }));
  clock.mockRestore();
  await waitUntilPressable();
  expect(asked.answers()).toEqual([]);
  expect(screen.getByText(/不消耗小鱼干/)).toBeTruthy();
  expect(screen.getByRole('button', { name: /继续背调/ }).textContent).toBe('继续背调0');
  await userEvent.click(screen.getByRole('checkbox', { name: /今日不再提醒/ }));
  const yes = screen.getByRole('button', { name: /继续背调/ });
  fireEvent.click(yes);
  fireEvent.click(yes);
  fireEvent.click(screen.getByRole('button', { name: /暂不需要/ }));
  await isAnswered(asked);
  expect(asked.answers()).toMatchObject([
    { type: 'selection', value: 0, approval_id: expect.any(String) as string, remember_today: true },
  ]);
  expect(policy(asked.chatId, 'background-check')).toEqual([{ policy: 'approve' }]);
  expect(policy(asked.chatId, 'contacts')).toEqual([]);
  expect(asked.stores.navigation.getState().selectedConversation).toMatchObject({ id: asked.chatId });
  await userEvent.click(await screen.findByRole('button', { name: '关闭背调自动扣费，下次继续弹窗确认' }));
  await waitFor(() => expect(screen.queryByText(/自动扣费/)).toBeNull());
});

test('keeps the question locked while its answer is being sent, also after switching chats', async () => {
  const asked = await ask('帮我对 Muster GmbH 做背调');
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true });
  service.faults.add({
    path: '/chats/:id/background-check-auto-policy',
    method: 'PUT',
    slow: 20_000,
    times: 1,
  });
  await userEvent.click(screen.getByRole('checkbox'));
  await press(/继续背调/);
  await openChat(asked, 101);
  await openChat(asked, asked.chatId);
  const no = await screen.findByRole('button', { name: /暂不需要/ });
  await waitUntilPressable();
  fireEvent.click(no);
  await act(() => vi.advanceTimersByTimeAsync(20_000));
  vi.useRealTimers();
  await isAnswered(asked);
  expect(asked.answers()).toMatchObject([{ value: 0 }]);
});

test('a choice made while the next message is being sent does not end the answer to that', async () => {
  const asked = await ask('帮我对 Muster GmbH 做背调');
  await waitFor(() => expect(asked.composer.isBusy(asked.chatId)).toBe(false));
  const sendMessage = service.hold('POST /chats/:id/messages');
  submit(asked, '付款方式有哪些');
  await press(/继续背调/);
  await waitFor(() => expect(notice.mock.lastCall?.[0].text1).toMatch('选择没有提交'));
  sendMessage();
  await waitFor(() => expect(asked.composer.isBusy(asked.chatId)).toBe(false));
  const messages = asked.stores.chat.getState().getMessagesFromMemory(asked.chatId);
  expect(messages.at(-1)).toMatchObject({
    type: 'SYSTEM',
    message: expect.stringContaining('本地演示') as string,
  });
  expect(asked.answers()).toEqual([]);
});

test('shows the current price of a check when the question is older', async () => {
  const { stores } = await ask('帮我对 Muster GmbH 做背调');
  const { backgroundCheckQuota: quota } = stores.credit.getState();
  act(() => stores.credit.setState({ backgroundCheckQuota: { ...quota!, free_remaining: 0 } }));
  expect(screen.getByText(/本次将消耗 10 小鱼干/)).toBeTruthy();
  expect(screen.getByRole('button', { name: /继续背调/ }).textContent).toBe('继续背调0~10');
});

test('does not store a failed preference for another kind of charge', async () => {
  const asked = await ask('帮我对 Muster GmbH 做背调');
  service.faults.add({ path: '/chats/:id/background-check-auto-policy', status: 500 });
  await userEvent.click(screen.getByRole('checkbox'));
  await press(/暂不需要/);
  await isAnswered(asked);
  expect(asked.answers()).toMatchObject([{ value: 1 }]);
  expect(policy(asked.chatId, 'contacts')).toEqual([]);
  expect(notice).toHaveBeenCalledTimes(1);
});

test('shows a stored preference whose response was lost, and can turn it off', async () => {
  const asked = await ask('帮我对 Muster GmbH 做背调');
  service.faults.add({ path: '/chats/:id/background-check-auto-policy', cutAfter: 0, times: 2 });
  // The open chat may be missing from the list.
  act(() => asked.stores.navigation.getState().setConversations([]));
  await userEvent.click(screen.getByRole('checkbox'));
  await press(/继续背调/);
  await isAnswered(asked);
  expect(await screen.findByRole('button', { name: /^关闭背调自动扣费/ })).toBeTruthy();
  expect(notice).not.toHaveBeenCalled();
});

test('remembers for the day that checks are declined, not that they are approved', async () => {
  const asked = await ask('帮我对 Muster GmbH 做背调');
  await userEvent.click(screen.getByRole('checkbox', { name: /今日不再提醒/ }));
  await press(/暂不需要/);
  await isAnswered(asked);
  expect(policy(asked.chatId, 'background-check')).toEqual([{ policy: 'reject' }]);
});

test('contacts: does not send the answer if storing the preference failed; a retry works', async () => {
  const asked = await ask('帮我找 Muster GmbH 的联系人');
  service.faults.add({ path: '/chats/:id/contacts-auto-policy', status: 500, times: 1 });
  await userEvent.click(screen.getByRole('checkbox'));
  await press(/获取全部/);
  await waitFor(() => expect(notice.mock.lastCall?.[0].text1).toBe('保存自动审批偏好失败，请重试'));
  expect(asked.answers()).toEqual([]);
  await press(/获取全部/);
  await isAnswered(asked);
  expect(policy(asked.chatId, 'contacts').at(-1)).toEqual({ policy: 'approve' });
});

test('an approval needs no points if the account is unlimited', async () => {
  const asked = await ask('帮我找 Muster GmbH 的联系人');
  const { account } = asked.stores.credit.getState();
  act(() => asked.stores.credit.setState({ credit: 0, account: account && { ...account, member_type: 3 } }));
  await press(/获取全部/);
  await isAnswered(asked);
});

test.each([
  { can: 'still decline', isRaised: false, next: /暂不获取/ },
  { can: 'approve after an administrator has raised it', isRaised: true, next: /获取全部/ },
])('with the quota used up, the user can $can', async ({ isRaised, next }) => {
  const asked = await ask('帮我找 Muster GmbH 的联系人');
  const quota = { quota_enabled: true, quota_points: 10 };
  const raise = service.faults.add({
    path: '/users/:id/points',
    body: { data: { quota, month_used_points: 11 } },
  });
  await act(() => asked.stores.credit.getState().refreshCredit());
  await press(/获取全部/);
  await waitFor(() =>
    expect(notice.mock.lastCall?.[0].text1).toBe('小鱼干额度不足以支持该查询，请联系管理员提升额度后重试'),
  );
  expect(asked.answers()).toEqual([]);
  if (isRaised) raise();
  await press(next);
  await isAnswered(asked);
});

test.each([
  { meanwhile: 'the chat can be read', unread: 0 },
  { meanwhile: 'the chat cannot be read either', unread: 2 },
])(
  'out of points, $meanwhile: the question opens again and can be approved after recharging',
  async (given) => {
    const asked = await ask('帮我对 Muster GmbH 做背调');
    if (given.unread)
      service.faults.add({ path: '/chats/:id/messages', method: 'GET', status: 503, times: given.unread });
    const error = '小鱼干不足，请充值';
    service.faults.add({
      path: '/chats/:id/messages',
      method: 'POST',
      status: 402,
      code: 40_001,
      error,
      times: 1,
    });
    await press(/继续背调/);
    await waitFor(() => expect(notice.mock.lastCall?.[0].text1).toBe(error));
    await waitFor(() => expect(asked.composer.isBusy(asked.chatId)).toBe(false));
    await press(/继续背调/);
    await isAnswered(asked);
    await waitFor(() => expect(screen.getByText(/背景调查已完成/)).toBeTruthy());
  },
);

/** After questions about a search, the search itself is offered with its price. */
const hasNextQuestion = () => screen.findByRole('button', { name: /^开始/ });

test('sends the answers to several questions together, selected and typed', async () => {
  const asked = await ask('请先问我几个问题');
  await userEvent.click(screen.getByRole('radio', { name: /德国/ }));
  await userEvent.click(screen.getByRole('radio', { name: /法国/ }));
  await userEvent.click(screen.getByRole('checkbox', { name: '批发商' }));
  await userEvent.click(screen.getByRole('checkbox', { name: '工程公司' }));
  await userEvent.type(screen.getByRole('textbox', { name: /哪些类型/ }), '设计师');
  await userEvent.click(screen.getByRole('radio', { name: /100 件/ }));
  await userEvent.type(screen.getByRole('textbox', { name: /最小起订量/ }), '看情况');
  await press(/提交回答/);
  await hasNextQuestion();
  const [answer] = asked.answers();
  expect(answer?.type).toBe('ask_user_batch');
  expect(JSON.parse(String(answer?.value))).toEqual({
    answers: [
      { id: 'market', selected: ['法国'] },
      { id: 'customer', selected: ['批发商', '工程公司'], custom: '设计师' },
      { id: 'volume', selected: [], custom: '看情况' },
    ],
  });
});

test('accepts a typed answer to a single question', async () => {
  const asked = await ask('想进入新市场');
  await userEvent.type(screen.getByRole('textbox', { name: '输入其他内容' }), ' 荷兰 ');
  await press(/^确认$/);
  await hasNextQuestion();
  expect(asked.answers()).toMatchObject([{ type: 'text_input', value: '荷兰' }]);
});

const CHECK = { approval_scope: 'paid_tools_batch', charge_details: [{ label: 'company_background_check' }] };
test.each<[ChatInterrupt, string]>([
  [
    { ...CHECK, free_remaining: 2.7 },
    '本次背调将使用免费额度（剩余 2 次），不消耗小鱼干。\n是否继续执行本轮背调？',
  ],
  [
    { ...CHECK, free_remaining: -3, point_price: 0 },
    '免费背调次数已用完，本次将消耗 10 小鱼干。\n是否继续执行本轮背调？',
  ],
  [{ ...CHECK, message: '继续吗' }, '继续吗'],
  [{ free_remaining: 2, message: '继续吗' }, '继续吗'],
])('%j asks "%s"', (interrupt, prompt) => expect(getQuestionText(interrupt)).toBe(prompt));

const given = (type: InterruptResumeValue['type'], value: InterruptResumeValue['value']) => ({
  options: [{ label: '继续', value: 0 }],
  resume_value: { type, value, approval_id: null, remember_today: false, resume_at: '' },
});
test.each<[ChatInterrupt, string]>([
  [given('selection', '0'), '继续'],
  [given('selection', 9), '9'],
  [given('reject', null), '已选择换一批'],
  [
    given('ask_user_batch', '{"answers":[{"id":1,"selected":["德国"," "],"custom":" 荷兰 "},null]}'),
    '德国、荷兰',
  ],
  [given('ask_user_batch', 'nonsense'), '已提交回答'],
])('%j reads "%s"', (interrupt, label) => expect(answerLabelOf(interrupt)).toBe(label));

test('can answer a single question whose options are only in the question itself', () => {
  const questions = [{ id: 'a', question: '先做哪个市场？', options: [{ label: '德国' }] }];
  const payload = { approval_scope: 'ask_user_question', questions };
  const card = { chat_id: 1, message_id: 2, index: 0, payload, setMessages: vi.fn() };
  render(<MessageSelections {...card} variant="composer" />);
  expect(screen.getByRole('radio', { name: '德国' })).toBeTruthy();
});

test('shows an old question read-only, also without stores', () => {
  const options = [{ label: '甲', value: 1 }];
  const payload = { message: '选择一项', options, questions: null, allow_reject: true };
  const card = { chat_id: 1, message_id: 2, index: 0, payload, setMessages: vi.fn() };
  const { rerender } = render(<MessageSelections {...card} variant="disabled" />);
  expect(screen.getByRole('button', { name: '甲' }).getAttribute('aria-disabled')).toBe('true');
  expect(screen.queryByText('换一批')).toBeNull();
  rerender(<MessageSelections {...card} />);
  fireEvent.click(screen.getByText('换一批'));
  expect(card.setMessages).not.toHaveBeenCalled();
});
