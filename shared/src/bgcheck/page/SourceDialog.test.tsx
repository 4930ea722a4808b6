import { act, fireEvent, screen, waitFor } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ACCOUNTS } from '../../../../service/account/seed';
import { checkTasks, sheetUploads } from '../../../../service/background-check/seed';
import { DAY, frozenClock, SECOND } from '../../../../service/core/clock';
import { companiesOf } from '../../../../service/prospects/seed';
import { testService } from '../../../../service/testing';
import { pause } from '@/platform/pause';
import { Toast } from '@/platform/toast';
import { startRouter } from '@/testing/start-router';
import { pressLabel as press, pressText, user } from '@/testing/user';
import { confirmBackgroundCheckTask } from '../api';
import { CARDS_CONFIRMED_ELSEWHERE } from '../state/card-flow';
import { ALREADY_SUBMITTED } from '../state/check-requests';
import {
  check,
  checkElsewhere,
  field,
  findTab,
  renderPage,
  returnToWindow,
  sleepFor,
} from './testing/check-page';

const clock = frozenClock({ hold: true });
const service = testService({ as: 'complete', clock });
beforeEach(() => {
  URL.createObjectURL = () => 'blob:1';
  URL.revokeObjectURL = () => {};
  vi.spyOn(console, 'error').mockReturnValue();
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
});
afterEach(() => {
  vi.restoreAllMocks();
});

const TASKS = 'POST /background-check/tasks';
const noticeAction = () => Toast.getState().message?.props?.action;
/** Opens the confirmation of a card task from its record. */
async function openCardConfirmation() {
  const [confirmRecord] = await screen.findAllByLabelText(/^确认(?!并开始)/);
  await user.click(confirmRecord!);
}

test('sends the note only with uploaded files', async () => {
  renderPage();
  await pressText('上传文件');
  await user.type(await screen.findByLabelText('补充说明'), '看付款记录');
  await press('关闭弹窗');
  await check('Alpha GmbH');
  await findTab(/Alpha/);
  await pressText('上传文件');
  await press('继续提交 去年询盘名单.csv');
  await press('提交并生成背调报告');
  await press('确认并开始');
  await waitFor(() => expect(service.sent(TASKS)).toHaveLength(2));
  expect(service.sent(TASKS).map((task) => (task as { extra_note?: string }).extra_note)).toEqual([
    undefined,
    '看付款记录',
  ]);
  await pressText('上传文件');
  await waitFor(() => expect(screen.getByLabelText<HTMLInputElement>('补充说明').value).toBe(''));
});

test('confirms companies read from images; another card task does not remove the images', async () => {
  renderPage();
  await pressText('上传文件');
  const files = [new File(['x'], '名片.png', { type: 'image/png' }), new File(['x'], '名片.pdf')];
  fireEvent.drop(await screen.findByText(/^拖入图片或表格/), { dataTransfer: { files } });
  await screen.findByText('1 张图片已就绪 · 识别预计 10 秒');
  expect(Toast.getState().message?.text1).toBe('仅支持 JPG / PNG');
  await user.type(screen.getByLabelText('补充说明'), '看付款记录');
  await press('关闭弹窗');

  await openCardConfirmation();
  await press('确认并开始');
  await findTab(/ 等 2 家/);

  await pressText('上传文件');
  await screen.findByDisplayValue('看付款记录');
  await press('提交并生成背调报告');
  await screen.findByText('正在识别图片里的公司信息，请稍候…');
  // The computer was asleep for an hour and is offline at first; the images must not be read again.
  sleepFor(3600);
  service.faults.add({ path: '/background-check/tasks/:id', method: 'GET', offline: true, times: 1 });
  clock.advance(7 * SECOND);
  await screen.findByText('确认识别结果');
  await press('确认并开始');
  await waitFor(() => expect(screen.queryByText('确认识别结果')).toBeNull());
  await pressText('上传文件');
  await screen.findByText('0 张图片已就绪 · 识别预计 10 秒');
});

async function dropImage(name: string) {
  const files = [new File([name], name, { type: 'image/png' })];
  fireEvent.drop(await screen.findByText(/^拖入图片或表格/), { dataTransfer: { files } });
}
test('keeps an image that was added while others were uploaded', async () => {
  URL.createObjectURL = () => `blob:${Math.random()}`;
  renderPage();
  await pressText('上传文件');
  await dropImage('a.png');
  const finishUpload = service.hold(TASKS);
  // A second press sends nothing.
  for (const _press of [1, 2]) await press('提交并生成背调报告');
  await dropImage('b.png');
  finishUpload();
  await screen.findByText('正在识别图片里的公司信息，请稍候…');
  clock.advance(7 * SECOND);
  await press('确认并开始');
  await waitFor(() => expect(screen.queryByText('确认识别结果')).toBeNull());
  await pressText('上传文件');
  await screen.findByText('1 张图片已就绪 · 识别预计 10 秒');
  expect(screen.getByTitle('b.png')).toBeTruthy();
  expect(service.sent(TASKS)).toHaveLength(1);
});

test.each([
  ['during the upload', 'POST /storage/*', 1],
  // Which companies were on it is unknown.
  ['later', TASKS, 0],
])('charges no company on an image that was removed %s', async (_, request, confirmations) => {
  URL.createObjectURL = () => `blob:${Math.random()}`;
  renderPage();
  await pressText('上传文件');
  for (const name of ['a.png', 'b.png']) await dropImage(name);
  const release = service.hold(request);
  await press('提交并生成背调报告');
  await user.click(screen.getAllByLabelText('移除这张图片')[0]!);
  release();
  await screen.findByText('正在识别图片里的公司信息，请稍候…');
  clock.advance(7 * SECOND);
  await waitFor(() => expect(screen.queryByText('正在识别图片里的公司信息，请稍候…')).toBeNull());
  expect(screen.queryAllByText('确认识别结果')).toHaveLength(confirmations);
  const task = service.world.get(checkTasks).at(-1)!;
  expect(task.card_files).toHaveLength(2 - confirmations);
  await waitFor(() => expect(service.sent(`${TASKS}/${task.id}/cancel`)).toHaveLength(1 - confirmations));
});

test('asks to confirm the companies on a chosen image once the user has closed another confirmation', async () => {
  renderPage();
  await pressText('上传文件');
  await user.click(await screen.findByText(/^拖入图片或表格/));
  const files = [new File(['x'], 'a.png', { type: 'image/png' })];
  fireEvent.change(document.querySelector('input[type=file]')!, { target: { files } });
  await screen.findByText('1 张图片已就绪 · 识别预计 10 秒');
  const finishUpload = service.hold('POST /storage/*');
  await press('提交并生成背调报告');
  await press('关闭弹窗');
  await user.type(await field(), 'Alpha GmbH');
  await press('开始背调');
  await screen.findByLabelText('确认并开始');
  finishUpload();
  await screen.findByText('正在识别图片里的公司信息，请稍候…');
  clock.advance(7 * SECOND);
  await waitFor(() => expect(screen.queryByText('正在识别图片里的公司信息，请稍候…')).toBeNull());
  expect(screen.queryByText('确认识别结果')).toBeNull();
  await pressText('取消');
  await screen.findByText('确认识别结果');
});

test.each([
  [{ error_code: 'card_recognition_failed' }, [{ company_name: 'Alpha GmbH' }]],
  [{}, []],
  // On another device.
  [{ status: 'canceled' }, [{ company_name: 'Alpha GmbH' }]],
])('keeps images after the failure %j with the companies %j', async (error, items) => {
  renderPage();
  await pressText('上传文件');
  await dropImage('a.png');
  const task = { id: 1, status: 'failed', ...error };
  service.faults.add({ path: '/background-check/tasks/:id', body: { data: { task, items } } });
  await press('提交并生成背调报告');
  await waitFor(() => expect(Toast.getState().message?.text1).toMatch(/^名片识别(失败|未完成)/));
  await screen.findByText('1 张图片已就绪 · 识别预计 10 秒');
  // Another attempt reads them again, in a new task.
  await press('提交并生成背调报告');
  await waitFor(() => expect(service.sent(TASKS)).toHaveLength(2));
  const [first, second] = service.sent(TASKS) as { client_token: string }[];
  expect(second?.client_token).not.toBe(first?.client_token);
});

test.each([
  ['running', 0],
  ['done', 60 * SECOND],
])('does not ask for cards again whose checks, confirmed on another device, are %s', async (_, later) => {
  renderPage();
  await pressText('上传文件');
  await dropImage('a.png');
  await user.type(screen.getByLabelText('补充说明'), '看付款记录');
  await press('提交并生成背调报告');
  await screen.findByText('正在识别图片里的公司信息，请稍候…');
  clock.advance(7 * SECOND);
  const { id } = service.world.get(checkTasks).at(-1)!;
  await confirmBackgroundCheckTask(id, [{ company_name: 'Alpha GmbH' }]);
  clock.advance(later);
  await waitFor(() => expect(Toast.getState().message?.text1).toBe(CARDS_CONFIRMED_ELSEWHERE));
  await screen.findByText('0 张图片已就绪 · 识别预计 10 秒');
  // The next images can be read, without the note for these.
  expect(screen.getByLabelText<HTMLTextAreaElement>('补充说明').value).toBe('');
  await dropImage('b.png');
  await press('提交并生成背调报告');
  await waitFor(() => expect(service.sent(TASKS)).toHaveLength(2));
});

test('cancels the card task when its confirmation is cancelled; reports failures', async () => {
  renderPage();
  const task = { path: '/background-check/tasks/:id', status: 503 };
  service.faults.add({ ...task, times: 1 });
  await openCardConfirmation();
  await waitFor(() => expect(Toast.getState().message?.type).toBe('error'));
  await openCardConfirmation();
  await screen.findByText('确认识别结果');
  const mend = service.faults.add(task);
  await pressText('取消');
  await expect.poll(() => noticeAction()?.label).toBe('重试');
  mend();
  const retry = noticeAction()?.onPress;
  Toast.hide();
  await act(async () => retry?.());
  const cancelled = /^\/background-check\/tasks\/\d+\/cancel$/;
  await waitFor(() => expect(service.requests.filter(({ path }) => cancelled.test(path))).toHaveLength(1));
  await waitFor(() => expect(screen.queryByLabelText(/^确认/)).toBeNull());
  expect(Toast.getState().visible).toBe(false);
});

test('ignores cards on which no company, or the same one, was found', async () => {
  renderPage();
  const items = ['Acme', 'ACME ', '（名片识别中）', ' '].map((company_name) => ({ company_name }));
  service.faults.add({
    path: '/background-check/tasks/:id',
    body: { data: { task: { id: 1, status: 'awaiting_confirm' }, items } },
  });
  await openCardConfirmation();
  await screen.findByText('对谁背调（1 家）');
});

test('keeps cards in the records when their confirmation is closed because the queue is full', async () => {
  renderPage();
  await pressText('上传文件');
  await user.type(await screen.findByLabelText('补充说明'), '看付款记录');
  await press('关闭弹窗');
  await openCardConfirmation();
  const confirmButton = await screen.findByLabelText<HTMLButtonElement>('确认并开始');
  await checkElsewhere(...Array.from({ length: 19 }, (_, index) => `Alpha ${index}`));
  returnToWindow();
  await waitFor(() => expect(confirmButton.disabled).toBe(true));
  await pressText('取消');
  await waitFor(() => expect(Toast.getState().message?.text1).toBe('名片已识别，等你确认后开始背调'));
  expect(service.requests.filter(({ path }) => path.endsWith('/cancel'))).toEqual([]);
  // The note is for other files.
  await pressText('上传文件');
  await screen.findByDisplayValue('看付款记录');
});

test('notifies the user on another screen when the cards are read', async () => {
  const notice = vi.spyOn(Toast, 'show');
  const page = renderPage();
  await pressText('上传文件');
  const files = [new File(['x'], '名片.png', { type: 'image/png' })];
  fireEvent.drop(await screen.findByText(/^拖入图片或表格/), { dataTransfer: { files } });
  await press('提交并生成背调报告');
  await screen.findByText('正在识别图片里的公司信息，请稍候…');
  page.unmount();
  startRouter('/customer');
  // Without its page, nothing changes in the document, on which `waitFor` relies here.
  await expect.poll(() => service.sent(TASKS)).toHaveLength(1);
  clock.advance(7 * SECOND);
  await expect.poll(() => notice.mock.lastCall?.[0].text1).toBe('名片已识别，等你确认后开始背调');
});

test('a late card confirmation does not replace the open one', async () => {
  const release = service.hold('GET /background-check/tasks/:id');
  renderPage();
  await user.type(await field(), 'Alpha GmbH');
  await openCardConfirmation();
  await press('开始背调');
  await act(async () => {
    release();
    await new Promise((resolve) => setTimeout(resolve, 100));
  });
  const showQueue = service.hold('GET /background-check/queue');
  await press('确认并开始');
  await waitFor(() => expect(screen.queryByText('确认消耗')).toBeNull());
  // It does not open while the first one is still being submitted.
  await pause(400);
  expect(screen.queryByText('确认识别结果')).toBeNull();
  showQueue();
  await findTab(/Alpha/);
  expect(service.sent(TASKS)).toMatchObject([{ companies: [{ company_name: 'Alpha GmbH' }] }]);
  await screen.findByText('确认识别结果');
});

/** Opens the page with a previously uploaded table. */
const openTable = async (name = '去年询盘名单.csv') => {
  const page = renderPage();
  await pressText('上传文件');
  await press(`继续提交 ${name}`);
  return page;
};
test('restores the edits and selection of a table after another screen was open', async () => {
  const first = await openTable();
  const [edit] = await screen.findAllByLabelText(/^编辑第/);
  await user.click(edit!);
  await user.keyboard(' Borealis{Enter}');
  await screen.findByText(/ Borealis$/);
  const all = (await screen.findAllByLabelText(/^取消选择第/)).map(({ ariaLabel }) => ariaLabel);
  await press(all[0]!);
  await press(all[1]!);
  await press(all[1]!.replace('取消', ''));
  await user.type(screen.getByLabelText('补充说明'), '看付款记录');
  first.unmount();
  await openTable();
  await screen.findByText(/ Borealis$/);
  expect(screen.getAllByLabelText(/^取消选择第/).map(({ ariaLabel }) => ariaLabel)).toEqual(all.slice(1));
  await screen.findByDisplayValue('看付款记录');
});

test('selects at most as many rows of a table as one task allows', async () => {
  await openTable('法兰克福展会客户.xlsx');
  await press('清空已选行');
  await press('全选有效行');
  await press('提交并生成背调报告');
  await screen.findByText('对谁背调（20 家）');
});

const selected = () => screen.getAllByLabelText(/^取消选择第/).map(({ ariaLabel }) => ariaLabel);
test('selects at most as many rows for the next batch as one task allows', async () => {
  const queue = {
    queue_limit: 20,
    used_companies: 0,
    remaining_companies: 20,
    task_company_limit: 4,
    active_task_count: 1,
    tasks: [],
  };
  service.faults.add({ path: '/background-check/queue', body: { data: queue } });
  // The batch must wait for it, but the notice about the rest of the table stays.
  await checkElsewhere('Alpha GmbH');
  await openTable('法兰克福展会客户.xlsx');
  await screen.findAllByLabelText(/^取消选择第/);
  const submitted = selected();
  await press('提交并生成背调报告');
  await screen.findByText('对谁背调（4 家）');
  await press('确认并开始');
  await pressText('上传文件');
  await waitFor(() => expect(selected()).toHaveLength(4));
  expect(selected().filter((row) => submitted.includes(row))).toEqual([]);
  expect(Toast.getState().message?.text1).toMatch(/^本批已提交，剩余 \d+ 家可继续提交$/);
});

test('keeps the note for the next batch of a table', async () => {
  await openTable('法兰克福展会客户.xlsx');
  await user.type(await screen.findByLabelText('补充说明'), '看付款记录');
  await press('提交并生成背调报告');
  await press('确认并开始');
  await findTab(/ 等 20 家/);
  await pressText('上传文件');
  await screen.findByDisplayValue('看付款记录');
});

test('does not select a deselected row for the next batch, nor any in another table', async () => {
  const page = await openTable('法兰克福展会客户.xlsx');
  await press('清空已选行');
  await press('移除已上传文件');
  await press('继续提交 去年询盘名单.csv');
  await press('取消选择第 13 行');
  await press('提交并生成背调报告');
  await press('确认并开始');
  await screen.findByText(/^背调队列 13\/20 家/);
  await pressText('上传文件');
  await screen.findByLabelText('选择第 13 行');
  page.unmount();
  await openTable();
  await screen.findByLabelText('选择第 13 行');
  await press('移除已上传文件');
  await press('继续提交 法兰克福展会客户.xlsx');
  await screen.findAllByLabelText(/^选择第/);
  expect(screen.queryAllByLabelText(/^取消选择第/)).toEqual([]);
});

test('does not charge rows again that another window has submitted', async () => {
  await openTable();
  await screen.findAllByLabelText(/^编辑第/);
  const upload = service.world.get(sheetUploads).find(({ id }) => id === 'up-2')!;
  upload.submitted = [...upload.submitted, 12, 13];
  const [chosen] = (await screen.findByText(/^背调 \d+ 家$/)).textContent.match(/\d+/)!;
  await press('提交并生成背调报告');
  await screen.findByText(`背调 ${Number(chosen) - 2} 家`);
  expect(screen.queryByLabelText('确认并开始')).toBeNull();
  expect(Toast.getState().message?.text1).toBe(ALREADY_SUBMITTED);
  await press('提交并生成背调报告');
  await screen.findByLabelText('确认并开始');
});

test('offers no retry for a table that has expired', async () => {
  await openTable();
  await screen.findAllByLabelText(/^编辑第/);
  clock.advance(DAY);
  await press('提交并生成背调报告');
  await waitFor(() => expect(Toast.getState().message?.text1).toBe('这份表格已过期，请重新上传'));
  expect(noticeAction()).toBeUndefined();
});

test.each([
  { before: [], last: '提交并生成背调报告' },
  { before: ['提交并生成背调报告'], last: '确认并开始' },
])(
  'does not charge prospects again that another window has submitted before $last',
  async ({ before, last }) => {
    renderPage();
    await pressText('从潜客选');
    await press('全选当前页');
    await screen.findByText(/^生成 [1-9]\d* 份报告$/);
    for (const name of before) await press(name);
    await screen.findByLabelText(last);
    for (const company of companiesOf(service.world, ACCOUNTS.complete.user_id))
      company.background_check_in_progress = true;
    await press(last);
    await screen.findByText('生成 0 份报告');
    expect(screen.queryByLabelText('确认并开始')).toBeNull();
    expect(service.sent(TASKS)).toEqual([]);
  },
);

test('"全选" does not select companies that have a report', async () => {
  renderPage();
  await pressText('从潜客选');
  await press(/^已有报告 [1-9]\d* 家$/);
  await press('全选当前页');
  expect(screen.getByText('生成 0 份报告')).toBeTruthy();
});

test('offers administrators only their own companies', async () => {
  service.signIn('admin');
  const own = companiesOf(service.world, ACCOUNTS.admin.user_id).filter(({ deleted_at }) => !deleted_at);
  renderPage();
  await pressText('从潜客选');
  await screen.findByLabelText(`全部 ${own.length} 家`);
});
