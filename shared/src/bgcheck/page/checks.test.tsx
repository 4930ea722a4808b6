import { act, fireEvent, screen, waitFor, within } from '@testing-library/react';
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { ACCOUNTS } from '../../../../service/account/seed';
import { freeChecksUsed } from '../../../../service/background-check/quota';
import { DAY, frozenClock, SECOND } from '../../../../service/core/clock';
import { testService } from '../../../../service/testing';
import { setUnauthorizedHandler } from '@/core/http';
import { unansweredRequests } from '@/core/http/unanswered-requests';
import { getGlobalAuthTokenStorage } from '@/core/session/global-token-store';
import { suspendAutoOpen } from '@/platform/auto-open';
import { Toast } from '@/platform/toast';
import { navigation } from '@/routing/navigation';
import { pressLabel as press, pressText, user } from '@/testing/user';
import { deleteBackgroundCheckCompany, listBackgroundCheckCompanies } from '../api';
import {
  check,
  checkElsewhere,
  field,
  findTab,
  renderPage,
  returnToWindow,
  sleepFor,
} from './testing/check-page';

// The text box, the queue and the records. `SourceDialog.test.tsx` tests files and prospects.

const clock = frozenClock({ hold: true });
const service = testService({ as: 'complete', clock });
beforeEach(() => {
  vi.spyOn(console, 'error').mockReturnValue();
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
});
afterEach(() => {
  vi.restoreAllMocks();
});

const TASKS = 'POST /background-check/tasks';
/** The service starts the next checks, but the client does not learn it from the first two responses. */
const loseTwoResponses = () =>
  service.faults.add({ path: '/background-check/tasks', method: 'POST', cutAfter: 0, times: 2 });
/** Advances the service's clock and then triggers the page's polling. */
const advance = (seconds: number) =>
  act(async () => {
    clock.advance(seconds * SECOND);
    await vi.advanceTimersByTimeAsync(5 * SECOND);
  });

test('creates and charges one task, and reports no failure, although two responses were lost', async () => {
  loseTwoResponses();
  renderPage();
  await check('Alpha GmbH{Enter}Beta GmbH');
  await findTab(/Alpha GmbH 等 2 家/);
  expect(service.sent(TASKS)).toHaveLength(3);
  expect(Toast.getState().message?.type).not.toBe('error');
  expect(screen.getByText(/^全部公司 · 47 家$/)).toBeTruthy();
  expect(screen.getByText(/^背调队列 2\/20 家/)).toBeTruthy();
});

test('does not offer used free checks again while the new quota is loading', async () => {
  const QUOTA = '/member/background-check-quota';
  renderPage();
  await check('Alpha GmbH{Enter}Beta GmbH');
  await findTab(/Alpha GmbH 等 2 家/);
  // At the start, with the confirmation, and after the charge.
  await waitFor(() => expect(service.sent(`GET ${QUOTA}`)).toHaveLength(3));
  service.faults.add({ path: QUOTA, slow: 60 * SECOND });
  await user.type(await field(), 'Gamma GmbH');
  await press('开始背调');
  await screen.findByText('正在读取剩余额度…');
});

test.each([
  ['does not promise free checks', 'complete', '暂时读不到剩余额度，提交后会由服务端再次校验'],
  ['tells enterprise users of no costs', 'quota', '确认后立即开始背调。'],
] as const)('%s if the quota cannot be refreshed', async (_, account, text) => {
  service.signIn(account);
  renderPage();
  await user.type(await field(), 'Alpha GmbH');
  await screen.findByText(/^全部公司 · \d+ 家$/);
  service.faults.add({ path: '/member/background-check-quota', offline: true });
  await press('开始背调');
  await screen.findByText(text);
});

test('updates the open confirmation when another device has used the free checks', async () => {
  renderPage();
  await user.type(await field(), 'Alpha GmbH');
  await press('开始背调');
  await screen.findByText('本次将消耗 1 次免费背调次数（剩余 2 次）');
  service.world.get(freeChecksUsed)['u-complete'] = 5;
  window.dispatchEvent(new Event('focus'));
  expect(await screen.findByText(/^免费次数已用完，本次消耗 10 小鱼干/)).toBeTruthy();
});

test('opens the chats of queued checks when they start, even after connection errors', async () => {
  renderPage();
  await check('Alpha GmbH');
  await findTab(/Alpha/);
  await check('Beta GmbH');
  await screen.findByLabelText('取消Beta GmbH');
  await check('Gamma GmbH');
  await screen.findByLabelText('取消Gamma GmbH');
  expect(screen.queryByText('Beta GmbH', { selector: '[role=tab] *' })).toBeNull();

  const mend = service.faults.add({ path: '/background-check/*', offline: true });
  await advance(30);
  await screen.findByText('未能更新，显示的是上次的内容');
  expect(screen.getByLabelText('取消Beta GmbH')).toBeTruthy();
  mend();
  await advance(1);
  await findTab(/Beta/);
  expect(screen.queryByText('未能更新，显示的是上次的内容')).toBeNull();
  expect(screen.getByLabelText('查看报告Alpha GmbH')).toBeTruthy();
});

test('shows the report of a check that ends under the pointer although the filter no longer matches', async () => {
  renderPage();
  await check('Alpha GmbH');
  await findTab(/Alpha/);
  await press('筛选');
  await user.click(await screen.findByRole('radio', { name: '进行中' }));
  await pressText('应用');
  await screen.findByText(/^筛选结果/);
  await user.hover(await screen.findByText('Alpha GmbH', { selector: 'li *' }));
  await advance(30);
  await screen.findByLabelText('查看报告Alpha GmbH');
});

test('keeps records under the pointer that new checks have moved to the next page', async () => {
  renderPage();
  await press('查看全部背调记录');
  await waitFor(() => expect(screen.getByLabelText('背调记录').children).toHaveLength(20));
  await user.hover(screen.getByLabelText('背调记录').firstElementChild!);
  await checkElsewhere('Alpha GmbH', 'Beta GmbH');
  window.dispatchEvent(new Event('online'));
  await advance(1);
  await advance(1);
  await screen.findByText('Beta GmbH');
  expect(screen.queryAllByText('已不在列表中')).toHaveLength(0);
});

test('"重试" checks only the company of its row, not the whole task', async () => {
  renderPage();
  await check('Alpha GmbH{Enter}info@beta.example{Enter}Gamma GmbH');
  for (const name of ['beta.example', 'Gamma GmbH']) {
    await press(`取消${name}`);
    await screen.findByLabelText(`重试${name}`);
  }
  await user.type(await field(), 'Delta GmbH');
  await press('重试beta.example');
  await press('确认并开始');
  await waitFor(() => expect(service.sent(TASKS)).toHaveLength(2));
  expect(service.sent(TASKS)[1]).toMatchObject({
    companies: [{ company_name: 'beta.example', email: 'info@beta.example' }],
  });
  expect((await field()).value).toBe('Delta GmbH');
  await screen.findByLabelText('重试Gamma GmbH');
});

test('shows an error instead of an empty list when loading fails', async () => {
  service.faults.add({ path: '/background-check/companies', status: 500, times: 1 });
  renderPage();
  await screen.findByText('背调记录加载失败');
  expect(screen.queryByText('还没有背调记录')).toBeNull();
  await pressText('重试');
  await screen.findByText(/^全部公司 · 45 家$/);
});

test('shows no records of another filter while those of the chosen one cannot be loaded', async () => {
  renderPage();
  await screen.findByText(/^全部公司 · 45 家$/);
  service.faults.add({ path: '/background-check/companies', status: 500, times: 1 });
  await press('筛选');
  await user.click(await screen.findByRole('radio', { name: '已完成' }));
  const answer = service.hold('GET /background-check/companies');
  await pressText('应用');
  expect(screen.getByText('全部公司 · 45 家')).toBeTruthy();
  answer();
  await user.hover(await screen.findByText('背调记录加载失败', { selector: '[aria-label=最近背调] *' }));
  expect(screen.queryByLabelText('背调记录')).toBeNull();
  expect(screen.queryByText(/^共 45 条/)).toBeNull();
  await advance(1);
  await screen.findByLabelText('背调记录');
  await user.type(screen.getByLabelText('搜索背调记录'), 'no such company{Enter}');
  await press('清空背调记录搜索和筛选');
  await screen.findByText('全部公司 · 45 家');
});

const rows = () => screen.getByLabelText('背调记录').children;
const confirmDeletion = async () =>
  user.click(await screen.findByText('删除', { selector: '[role=dialog] *' }));
test('removes a deleted record even if the list cannot be reloaded; keeps it if the deletion fails', async () => {
  renderPage();
  await screen.findByText(/^全部公司 · 45 家$/);
  const menus = await within(screen.getByLabelText('最近背调')).findAllByLabelText('更多操作');
  await user.click(menus.at(-1)!);
  await pressText('删除');
  service.faults.add({ path: '/background-check/companies/delete', status: 500, times: 1 });
  await confirmDeletion();
  await waitFor(() => expect(Toast.getState().message?.type).toBe('error'));
  expect(screen.getByText(/^全部公司 · 45 家$/)).toBeTruthy();
  service.faults.add({ path: '/background-check/companies', status: 500 });
  await confirmDeletion();
  await screen.findByText(/^全部公司 · 44 家$/);
  expect(service.sent('POST /background-check/companies/delete')).toHaveLength(2);
  expect(menus.map(({ isConnected }) => isConnected)).toEqual([true, true, true, true, false]);
  await press('刷新背调记录');
  await waitFor(() => expect(screen.getByLabelText<HTMLButtonElement>('刷新背调记录').disabled).toBe(false));
  expect(Toast.getState().message?.type).toBe('error');
});

test('after the only record of the last page is deleted, shows the page before, even if it cannot be read at first', async () => {
  const last = await listBackgroundCheckCompanies({ page: 3, page_size: 20 });
  if (last.error !== undefined) throw new Error(last.error);
  for (const { record_id } of last.data.items.slice(1)) await deleteBackgroundCheckCompany(record_id);
  const DELETE = 'POST /background-check/companies/delete';
  const before = service.sent(DELETE).length;
  Element.prototype.scrollTo = () => {};
  renderPage();
  await press('查看全部背调记录');
  await press('第 3 页');
  await waitFor(() => expect(rows()).toHaveLength(1));
  await press('更多操作');
  await pressText('删除');
  const finishDeleting = service.hold(DELETE);
  await confirmDeletion();
  // Neither a second press nor Escape has an effect meanwhile.
  await pressText('删除中...');
  await user.keyboard('{Escape}');
  screen.getByText('删除中...');
  service.faults.add({ path: '/background-check/companies', status: 500, times: 1 });
  finishDeleting();
  await screen.findByText('背调记录加载失败');
  screen.getByText(/^共 40 条，第 2 \/ 2 页$/);
  await pressText('重试');
  await waitFor(() => expect(rows()).toHaveLength(20));
  expect(service.sent(DELETE)).toHaveLength(before + 1);
});

test('asks a guest only once to sign in', async () => {
  localStorage.clear();
  const askToSignIn = vi.fn();
  setUnauthorizedHandler(askToSignIn);
  renderPage();
  await screen.findByText('登录后查看你的背调记录');
  await waitFor(() => expect(askToSignIn).toHaveBeenCalled());
  askToSignIn.mockClear();
  await advance(0);
  await act(async () => returnToWindow());
  expect(askToSignIn).not.toHaveBeenCalled();
});

test('polling does not open the sign-in dialog again after the session was lost', async () => {
  await checkElsewhere('Alpha GmbH');
  renderPage();
  await screen.findByText('Alpha GmbH');
  const tokens = getGlobalAuthTokenStorage();
  const token = await tokens.getAccessToken();
  await act(() => tokens.endLostSession(token));
  const askToSignIn = vi.fn();
  setUnauthorizedHandler(askToSignIn);
  for (let polls = 0; polls < 3; polls += 1) await advance(0);
  expect(askToSignIn).not.toHaveBeenCalled();
});

const queueText = async () => (await screen.findByText(/^背调队列/)).textContent;
test('updates the queue even if responses take longer than the polling interval', async () => {
  renderPage();
  const before = await queueText();
  await checkElsewhere('Alpha GmbH');
  service.faults.add({ path: '/background-check/queue', slow: 200 });
  const later = async () => {
    await advance(0);
    return queueText();
  };
  await expect.poll(later, { interval: 30 }).not.toBe(before);
});

test('shows checks started elsewhere when the user returns to the window', async () => {
  renderPage();
  await screen.findByText(/^全部公司 · 45 家$/);
  await checkElsewhere('Alpha GmbH');
  returnToWindow();
  await screen.findByText(/^全部公司 · 46 家$/);
  await screen.findByText(/^背调队列 1\/20 家/);
});

test('asks for running checks only while the window is visible', async () => {
  renderPage();
  await check('Alpha GmbH');
  await screen.findByText(/^背调队列 1\/20 家/);
  const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true);
  await advance(0);
  const { length } = service.requests;
  await advance(30);
  await advance(30);
  expect(service.requests).toHaveLength(length);
  hidden.mockReturnValue(false);
  document.dispatchEvent(new Event('visibilitychange'));
  await screen.findByText(/^背调队列 0\/20 家/);
});

test('shows the numbers of a full queue and keeps the typed text', async () => {
  renderPage();
  const details = { limit: 20, used: 19, requested: 1, remaining: 0 };
  service.faults.add({ path: '/background-check/tasks', method: 'POST', status: 409, details });
  await check('Alpha GmbH');
  await waitFor(() => expect(Toast.getState().message?.text1).toMatch(/^队列已满：上限 20 家/));
  await pressText('取消');
  expect((await field()).value).toBe('Alpha GmbH');
});

test('tells why a failed check cannot be retried, or headings not be included, when the queue has no room', async () => {
  const queue = {
    queue_limit: 20,
    used_companies: 19,
    remaining_companies: 1,
    task_company_limit: 1,
    active_task_count: 1,
    tasks: [],
  };
  const endFault = service.faults.add({ path: '/background-check/queue', body: { data: queue } });
  renderPage();
  await screen.findByText(/^背调队列 19\/20 家/);
  fireEvent.change(await field(), { target: { value: '潜在客户\t国家\nAlpha GmbH\t德国' } });
  await press('开始背调');
  await pressText('是公司，一起背调');
  expect(Toast.getState().message?.text1).toBe('单次最多 1 家公司');
  await pressText('取消');
  endFault();
  const full = { ...queue, used_companies: 20, remaining_companies: 0 };
  service.faults.add({ path: '/background-check/queue', body: { data: full } });
  await advance(1);
  await screen.findByText(/^背调队列 20\/20 家|^队列已满/);
  await press('查看全部背调记录');
  await user.click((await screen.findAllByLabelText(/^重试/))[0]!);
  await waitFor(() => expect(Toast.getState().message?.text1).toMatch(/^队列已满 20\/20 家/));
  expect(screen.queryByLabelText('确认并开始')).toBeNull();
});

test('keeps typed companies while another screen is open, until they are submitted', async () => {
  const first = renderPage();
  await user.type(await field(), 'Alpha GmbH');
  first.unmount();
  const second = renderPage();
  await waitFor(async () => expect((await field()).value).toBe('Alpha GmbH'));
  await press('开始背调');
  await press('确认并开始');
  await findTab(/Alpha GmbH/);
  second.unmount();
  renderPage();
  await screen.findByText(/^全部公司 · 46 家$/);
  expect((await field()).value).toBe('');
});

test('adds the company named in the address to the typed text, once', async () => {
  const first = renderPage();
  await user.type(await field(), 'Alpha GmbH{Enter}Beta GmbH');
  first.unmount();
  for (let visit = 0; visit < 2; visit += 1) {
    const page = renderPage('/bgcheck?company=Gamma%20GmbH');
    await waitFor(async () => expect((await field()).value).toBe('Alpha GmbH\nBeta GmbH\nGamma GmbH'));
    page.unmount();
  }
  // The user goes back to the page after removing the company.
  const { hash } = window.location;
  const page = renderPage(hash);
  await waitFor(async () => expect((await field()).value).toMatch(/Gamma/));
  await user.clear(await field());
  await user.type(await field(), 'Delta GmbH');
  page.unmount();
  renderPage(hash);
  await waitFor(async () => expect((await field()).value).toBe('Delta GmbH'));
  // Another link is pressed while the page is open.
  act(() => navigation.navigate('/bgcheck?domain=epsilon.example'));
  expect((await field()).value).toBe('Delta GmbH\nepsilon.example');
});

test('restores the text of a guest after signing in', async () => {
  // The sign-in dialog opens for guests after a moment and would take the focus from the field.
  onTestFinished(suspendAutoOpen());
  const session = Object.entries(localStorage);
  localStorage.clear();
  setUnauthorizedHandler(() => undefined);
  const guest = renderPage();
  await user.type(await field(), 'Alpha GmbH');
  guest.unmount();
  for (const entry of session) localStorage.setItem(...entry);
  renderPage();
  await screen.findByText(/^全部公司 · 45 家$/);
  expect((await field()).value).toBe('Alpha GmbH');
});

test('removes typed companies that were submitted while the page was closed', async () => {
  const first = renderPage();
  await screen.findByText(/^全部公司 · 45 家$/);
  const finishStarting = service.hold('POST /background-check/tasks');
  await check('Alpha GmbH');
  first.unmount();
  renderPage();
  await waitFor(async () => expect((await field()).value).toBe('Alpha GmbH'));
  finishStarting();
  await waitFor(async () => expect((await field()).value).toBe(''));
  await screen.findByText(/^全部公司 · 46 家$/);
});

test('removes typed companies whose checks ended while the client was closed', async () => {
  const first = renderPage();
  await screen.findByText(/^全部公司 · 45 家$/);
  loseTwoResponses();
  // Offline, the client gives up after two attempts.
  vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
  await check('Alpha GmbH');
  await waitFor(() => expect(Toast.getState().message?.type).toBe('error'));
  expect(service.sent(TASKS)).toHaveLength(2);
  first.unmount();
  clock.advance(3 * DAY);
  sleepFor((3 * DAY) / SECOND);
  renderPage();
  await screen.findByText(/^全部公司 · 4\d 家$/);
  await waitFor(async () => expect((await field()).value).toBe(''));
  // It can be checked again.
  expect(unansweredRequests.of(`checks ${ACCOUNTS.complete.user_id}`)).toEqual([]);
});
