import { act, fireEvent, render, screen, waitFor, within } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ACCOUNTS } from '../../../../service/account/seed';
import { requestAs } from '../../../../service/ask';
import { freeChecksUsed } from '../../../../service/background-check/quota';
import { checkTasks, sheetUploads } from '../../../../service/background-check/seed';
import { SECOND } from '../../../../service/core/clock';
import { companiesOf } from '../../../../service/prospects/seed';
import { testService } from '../../../../service/testing';
import { unansweredRequests } from '@/core/http/unanswered-requests';
import { Toast } from '@/platform/toast';
import { ClientStores } from '@/testing/client-stores';
import { startRouter } from '@/testing/start-router';
import { pressLabel as press, pressText, user } from '@/testing/user';
import { createBackgroundCheckTask } from '../api';
import { ALREADY_SUBMITTED } from '../state/check-requests';
import CustomerSearchPage from './CustomerSearchPage';

// Checks cost points: each company is charged once, and only if the user sees it selected when he confirms.

const service = testService({ as: 'complete' });
beforeEach(() => {
  vi.spyOn(console, 'error').mockReturnValue();
});
afterEach(() => vi.restoreAllMocks());

const PICTURES_READ_AFTER = 7 * SECOND;
const TASKS = '/background-check/tasks';
const UPLOAD = '/background-check/uploads/:id';
const field = () => screen.findByLabelText<HTMLTextAreaElement>(/^输入需要背调/);
const renderPage = async () => {
  startRouter('/bgcheck');
  const page = render(<CustomerSearchPage />, { wrapper: ClientStores });
  await screen.findByText(/^全部公司 · \d+ 家$/);
  return page;
};
/** Submits the typed companies. */
const startChecks = async () => {
  await press('开始背调');
  await press('确认并开始');
};
/** Waits until the typed companies were submitted, which removes them from the text box. */
const expectSubmitted = () => waitFor(async () => expect((await field()).value).toBe(''));
/** Opens a previously uploaded table. */
const openTable = async () => {
  await pressText('上传文件');
  await press('继续提交 去年询盘名单.csv');
  await screen.findAllByLabelText(/^编辑第/);
};
/** The client gives up after two attempts if the device is offline. */
const goOffline = () => vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
const openProspects = async () => {
  await pressText('从潜客选');
  await press('全选当前页');
};
const tableOf = (...names: string[]) =>
  new File([['公司名称', ...names].join('\n')], 'a.csv', { type: 'text/csv' });
/** Drops files into the open dialog. */
const drop = async (...files: File[]) =>
  fireEvent.drop(await screen.findByText(/^拖入图片或表格/), { dataTransfer: { files } });
/** The notice on show; a hidden one stays in the store. */
const notice = () => (Toast.getState().visible ? Toast.getState().message : undefined);
const expectError = () => waitFor(() => expect(notice()?.type).toBe('error'));
const noticeAction = () => notice()?.props?.action;
/** Kept, because a notice about the records can replace it at any moment. */
let offeredRetry: ReturnType<typeof noticeAction>;
/** Waits for the "重试" notice, which follows two failed attempts. */
const expectRetryNotice = () =>
  waitFor(() => {
    offeredRetry = noticeAction();
    expect(offeredRetry?.label).toBe('重试');
  });
const retry = () => act(async () => offeredRetry?.onPress());
/** Delays responses from matching addresses until the returned function is called. */
function holdResponses(address: RegExp): () => Promise<void> {
  const { fetch } = globalThis;
  let release: (() => void) | undefined;
  const released = new Promise<void>((resolve) => (release = resolve));
  globalThis.fetch = async (input, init) => {
    const response = await fetch(input, init);
    if (address.test(input as string)) await released;
    return response;
  };
  return async () => {
    release?.();
    await new Promise((done) => setTimeout(done, 100));
  };
}
/** The names of all charged companies. */
const charged = () =>
  service.world
    .get(checkTasks)
    .filter(({ client_token }) => client_token.startsWith('bg-'))
    .flatMap(({ items }) => items.map(({ company_name: name }) => name));

test('after a lost response does not charge companies again when another one is added, even with a filtered list', async () => {
  await renderPage();
  await user.type(screen.getByLabelText('搜索背调记录'), 'Nordwind');
  await screen.findByText(/^筛选结果/);
  goOffline();
  service.faults.add({ path: TASKS, method: 'POST', afterwards: true, offline: true, times: 2 });
  await user.type(await field(), 'Alpha GmbH{Enter}Beta GmbH');
  await startChecks();
  await expectError();
  // The records cannot be loaded either when the confirmation is closed.
  const mend = service.faults.add({ path: '/background-check/companies', status: 503 });
  await pressText('取消');
  await user.type(await field(), '{Enter}Gamma GmbH');
  await press('开始背调');
  Toast.hide();
  await press('确认并开始');
  await expectRetryNotice();
  expect(charged()).toEqual(['Alpha GmbH', 'Beta GmbH']);
  mend();
  await retry();
  await expectSubmitted();
  expect(charged()).toEqual(['Alpha GmbH', 'Beta GmbH', 'Gamma GmbH']);
});

test('a lost submission is still recognized by a confirmation that opens while its checks are looked for', async () => {
  await renderPage();
  goOffline();
  service.faults.add({ path: TASKS, method: 'POST', afterwards: true, offline: true, times: 2 });
  await user.type(await field(), 'Alpha GmbH');
  await startChecks();
  await expectError();
  const release = service.hold('GET /background-check/companies');
  await pressText('取消');
  await pressText('上传文件');
  await drop(tableOf('Alpha GmbH', 'Beta GmbH'));
  await press('提交并生成背调报告');
  const confirmButton = await screen.findByLabelText('确认并开始');
  await act(async () => release());
  await user.click(confirmButton);
  await waitFor(() => expect(charged()).toContain('Beta GmbH'));
  expect(charged()).toEqual(['Alpha GmbH', 'Beta GmbH']);
});

test('forgets a failed submission once its company was submitted with others, so that it can be checked again', async () => {
  // An older check of it is not mistaken for the failed one.
  const companies = [{ company_name: 'Alpha GmbH' }];
  await createBackgroundCheckTask({ client_token: 'bg-old', source: 'info', confirmed: true, companies });
  await renderPage();
  goOffline();
  service.faults.add({ path: TASKS, method: 'POST', offline: true, times: 2 });
  await user.type(await field(), 'Alpha GmbH');
  await startChecks();
  await expectError();
  await pressText('取消');
  await user.type(await field(), '{Enter}Beta GmbH');
  await startChecks();
  await expectSubmitted();
  expect(charged()).toEqual(['Alpha GmbH', 'Alpha GmbH', 'Beta GmbH']);
  expect(unansweredRequests.of(`checks ${ACCOUNTS.complete.user_id}`)).toEqual([]);
});

test('recognizes a submission without a response that an older version has stored', async () => {
  const companies = [{ company_name: 'Alpha GmbH' }];
  await createBackgroundCheckTask({ client_token: 'bg-old', source: 'info', confirmed: true, companies });
  const work = JSON.stringify([ACCOUNTS.complete.user_id, ['info', null, companies, null]]);
  localStorage.setItem('sw.checks.handed_in', JSON.stringify([{ work, token: 'bg-old', at: 1, since: 1 }]));
  await renderPage();
  await user.type(await field(), 'Alpha GmbH');
  await startChecks();
  await expectSubmitted();
  expect(charged()).toEqual(['Alpha GmbH']);
});

test('continues after a lost response although the second attempt is rejected with 429', async () => {
  await renderPage();
  service.faults.add({ path: TASKS, method: 'POST', afterwards: true, offline: true, times: 1 });
  service.faults.add({ path: TASKS, method: 'POST', status: 429, times: 1 });
  await user.type(await field(), 'Alpha GmbH');
  await startChecks();
  await waitFor(() => expect(screen.queryByLabelText('确认并开始')).toBeNull());
  expect(charged()).toEqual(['Alpha GmbH']);
});

test.each([
  ['the second attempt is refused with 403', 1, { status: 403 }],
  ['the next press is refused with 403', 2, { status: 403 }],
  ['the next press is refused', 2, { status: 200, body: { success: false, error: '额度不足' } }],
])('keeps the token after a lost response when %s', async (_, lost, refusal) => {
  await renderPage();
  goOffline();
  service.faults.add({ path: TASKS, method: 'POST', afterwards: true, offline: true, times: lost });
  service.faults.add({ path: TASKS, method: 'POST', ...refusal, times: 1 });
  await user.type(await field(), 'Alpha GmbH');
  await press('开始背调');
  // A press sends two attempts.
  for (let presses = 0; presses < lost; presses += 1) {
    Toast.hide();
    await press('确认并开始');
    await expectError();
  }
  expect(Toast.getState().message?.text1).not.toContain('队列已满');
  await press('确认并开始');
  await waitFor(() => expect(screen.queryByLabelText('确认并开始')).toBeNull());
  expect(charged()).toEqual(['Alpha GmbH']);
});

test('a submission is neither sent twice nor cancelled while it is under way', async () => {
  await renderPage();
  const answer = service.hold(`POST ${TASKS}`);
  await user.type(await field(), 'Alpha GmbH');
  await startChecks();
  await pressText('取消');
  await press('确认并开始');
  await act(async () => answer());
  await expectSubmitted();
  expect(service.sent(`POST ${TASKS}`)).toHaveLength(1);
});

test('companies typed while the previous submission ends are confirmed at once, and only once', async () => {
  await renderPage();
  await user.type(await field(), 'Alpha GmbH');
  await press('开始背调');
  const endSubmission = service.hold('GET /background-check/queue');
  await press('确认并开始');
  await expectSubmitted();
  await user.type(await field(), 'Beta GmbH');
  await press('开始背调');
  await press('开始背调');
  await screen.findByLabelText('确认并开始');
  await act(async () => endSubmission());
  await pressText('取消');
  await waitFor(() => expect(screen.queryByLabelText('确认并开始')).toBeNull());
});

test('charges a row that looks like headings only if the user includes it', async () => {
  await renderPage();
  for (const isIncluded of [false, true]) {
    fireEvent.change(await field(), { target: { value: '潜在客户\t国家\nAlpha GmbH\t德国' } });
    await press('开始背调');
    await screen.findByText('疑似表头，未计入：潜在客户 | 国家');
    if (isIncluded) await pressText('是公司，一起背调');
    // It cannot be included twice.
    if (isIncluded) expect(screen.queryByText('是公司，一起背调')).toBeNull();
    await press('确认并开始');
    await expectSubmitted();
  }
  expect(charged()).toEqual(['Alpha GmbH', '潜在客户', 'Alpha GmbH']);
});

test.each([
  {
    source: 'a table',
    async open() {
      await openTable();
      const release = holdResponses(/\/uploads\/[^/]+$/);
      await press('提交并生成背调报告');
      await press('关闭弹窗');
      return release;
    },
  },
  {
    source: 'a retry',
    async open() {
      const release = holdResponses(/\/tasks\/\d+$/);
      await user.click((await screen.findAllByLabelText(/^重试/))[0]!);
      return release;
    },
  },
])('a late confirmation of $source does not replace the open one', async ({ open }) => {
  await renderPage();
  await pressText('查看全部背调记录');
  await user.type(await field(), 'Alpha GmbH');
  const release = await open();
  await press('开始背调');
  await act(release);
  await press('确认并开始');
  await waitFor(() => expect(charged()).toEqual(['Alpha GmbH']));
});

test.each([
  ['a table', openTable, /\/uploads\/[^/]+$/],
  ['prospects', openProspects, /\/companies\/\d+$/],
])('opens no late confirmation of %s after the user has closed the dialog', async (_, open, address) => {
  await renderPage();
  await open();
  const release = holdResponses(address);
  await press('提交并生成背调报告');
  await press('关闭弹窗');
  await act(release);
  expect(screen.queryByLabelText('确认并开始')).toBeNull();
});

test('asks to confirm only the prospects that are still selected', async () => {
  await renderPage();
  await openProspects();
  const submit = screen.getByLabelText('提交并生成背调报告');
  const count = Number(/\d+/.exec(submit.textContent)![0]);
  const release = service.hold('GET /prospect/companies/:id');
  await user.click(submit);
  const boxes = screen.getAllByLabelText<HTMLInputElement>(/^选择 /);
  await user.click(boxes.find(({ checked }) => checked)!);
  release();
  await screen.findByText(`对谁背调（${count - 1} 家）`);
});

test('"重试" on a second record is confirmed after the first', async () => {
  await renderPage();
  await pressText('查看全部背调记录');
  const buttons = (await screen.findAllByLabelText(/^重试/)).slice(0, 2);
  const names = buttons.map(({ ariaLabel }) => ariaLabel!.slice('重试'.length));
  const release = service.hold(`GET ${TASKS}/:id`);
  for (const button of buttons) await user.click(button);
  release();
  for (const name of names) {
    await screen.findByText(new RegExp(`^${name}（`));
    await press('确认并开始');
    await waitFor(() => expect(charged()).toContain(name));
  }
  expect(charged()).toHaveLength(2);
});

test('a refusal in one window does not end the submission that another one has sent again', async () => {
  startRouter('/bgcheck');
  const confirm: (() => void)[] = [];
  for (const _ of ['one window', 'another one']) {
    const page = within(render(<CustomerSearchPage />, { wrapper: ClientStores }).container);
    fireEvent.change(await page.findByLabelText(/^输入需要背调/), { target: { value: 'Alpha GmbH' } });
    await user.click(await page.findByLabelText('开始背调'));
    const button = (await screen.findAllByLabelText('确认并开始')).at(-1)!;
    confirm.push(() => fireEvent.click(button));
  }
  const sent = (count: number) => waitFor(() => expect(service.sent(`POST ${TASKS}`)).toHaveLength(count));
  goOffline();
  service.faults.add({ path: TASKS, method: 'POST', status: 403, times: 1 });
  const release = holdResponses(/\/tasks$/);
  confirm[0]!();
  await sent(1);
  // Before the first window learns of its refusal, the other one starts the check, but both responses are lost.
  service.faults.add({ path: TASKS, method: 'POST', afterwards: true, offline: true, times: 2 });
  confirm[1]!();
  await sent(3);
  await act(release);
  confirm[1]!();
  await sent(4);
  expect(charged()).toEqual(['Alpha GmbH']);
});

const rows = () => screen.getAllByLabelText(/^编辑第/).map(({ ariaLabel }) => ariaLabel);
test('restores removed rows and an empty selection when a table is opened again', async () => {
  const page = await renderPage();
  await openTable();
  const all = rows();
  await user.click(screen.getAllByLabelText(/^移除第/)[0]!);
  await press('清空已选行');
  const expectRestored = async () => {
    await screen.findAllByLabelText(/^编辑第/);
    expect(rows()).toEqual(all.slice(1));
    expect(screen.queryAllByLabelText(/^取消选择第/)).toEqual([]);
  };
  await press('移除已上传文件');
  await press('继续提交 去年询盘名单.csv');
  await expectRestored();
  page.unmount();
  await renderPage();
  await openTable();
  await expectRestored();
});

test('a late list of uploads does not select deselected rows of a new table again', async () => {
  await renderPage();
  const { fetch } = globalThis;
  const release = holdResponses(/\/uploads$/);
  await pressText('上传文件');
  globalThis.fetch = fetch;
  await drop(tableOf('Alpha GmbH', 'Beta GmbH'));
  await user.click((await screen.findAllByLabelText(/^取消选择第/))[0]!);
  await press('移除已上传文件');
  // This list lacks the new table.
  await act(release);
  await press('继续提交 a.csv');
  await waitFor(() => expect(screen.getAllByLabelText(/^取消选择第/)).toHaveLength(1));
});

test('pays once for a picture dropped twice, and for a company on several cards', async () => {
  await renderPage();
  URL.createObjectURL = () => `blob:${Math.random()}`;
  await pressText('上传文件');
  const files = ['front', 'back', 'front'].map(
    (name) => new File([name], `${name}.png`, { type: 'image/png', lastModified: 1 }),
  );
  await drop(...files);
  await screen.findByText('2 张图片已就绪 · 识别预计 10 秒');
  await user.type(screen.getByLabelText('补充说明'), '看付款记录');
  const { length } = service.world.get(checkTasks);
  service.faults.add({ path: TASKS, method: 'POST', afterwards: true, offline: true, times: 1 });
  await press('提交并生成背调报告');
  await expectError();
  await press('提交并生成背调报告');
  await waitFor(() => expect(service.sent(`POST ${TASKS}`)).toHaveLength(2));
  expect(service.world.get(checkTasks)).toHaveLength(length + 1);
  expect(service.world.get(checkTasks).at(-1)).toMatchObject({ extra_note: '看付款记录' });
  expect(service.world.get(checkTasks).at(-1)?.card_files).toHaveLength(2);
  const task = service.world.get(checkTasks).at(-1)!;
  const [front, back] = task.items;
  Object.assign(back!, { domain: front!.domain, email: 'ann@back.example' });
  front!.email = null;
  service.clock.advance(PICTURES_READ_AFTER);
  await screen.findByText('对谁背调（1 家）');
  service.faults.add({ path: `${TASKS}/:id/confirm`, status: 409, times: 1 });
  Toast.hide();
  await press('确认并开始');
  await expectError();
  await press('确认并开始');
  await waitFor(() => expect(screen.queryByLabelText('确认并开始')).toBeNull());
  expect(service.sent(`POST ${TASKS}/${task.id}/confirm`).at(-1)).toMatchObject({
    accepted: true,
    companies: [{ company_name: front!.company_name, email: 'ann@back.example' }],
  });
  // It was meant for these pictures.
  await pressText('上传文件');
  await screen.findByText('0 张图片已就绪 · 识别预计 10 秒');
  expect(screen.getByLabelText<HTMLTextAreaElement>('补充说明').value).toBe('');
});

/** Writes what was typed to the device, from where other windows read it. */
const storeInput = () =>
  act(async () => {
    window.dispatchEvent(new Event('pagehide'));
    await new Promise((done) => setTimeout(done, 50));
  });
test('text typed in another window does not change the text here, but a list cleared there is cleared here', async () => {
  startRouter('/bgcheck');
  const fields: HTMLTextAreaElement[] = [];
  const openWindow = async () => {
    const { container } = render(<CustomerSearchPage />, { wrapper: ClientStores });
    fields.push(await within(container).findByLabelText<HTMLTextAreaElement>(/^输入需要背调/));
  };
  for (const _ of ['one window', 'another one']) await openWindow();
  for (const [at, name] of ['Alpha GmbH', 'Beta GmbH'].entries()) {
    await user.type(fields[at]!, name);
    await storeInput();
  }
  expect(fields.map(({ value }) => value)).toEqual(['Alpha GmbH', 'Beta GmbH']);
  await openWindow();
  await waitFor(() => expect(fields[2]!.value).toBe('Alpha GmbH\nBeta GmbH'));
  await user.clear(fields[2]!);
  await storeInput();
  await waitFor(() => expect(fields.map(({ value }) => value)).toEqual(['', '', '']));
});

test('does not select rows of a table that were deselected in another window', async () => {
  await renderPage();
  render(<CustomerSearchPage />, { wrapper: ClientStores });
  for (const window of [0, 1]) {
    await waitFor(() => expect(screen.getAllByText('上传文件')).toHaveLength(2));
    await user.click(screen.getAllByText('上传文件')[window]!);
    await press('继续提交 去年询盘名单.csv');
    await screen.findAllByLabelText(/^取消选择第/);
    if (window === 1) break;
    await press('取消选择第 13 行');
    await storeInput();
    await press('关闭弹窗');
  }
  await screen.findByLabelText('选择第 13 行');
});

/** Another window announces that it has started this check. */
const startInOtherWindow = (name: string) =>
  act(() => {
    const newValue = JSON.stringify([name]);
    window.dispatchEvent(new StorageEvent('storage', { key: 'sw.checks.started', newValue }));
  });
test('a failed submission cannot be confirmed again if another window has started its check meanwhile', async () => {
  await renderPage();
  const answer = service.hold(`POST ${TASKS}`);
  service.faults.add({ path: TASKS, method: 'POST', status: 403, times: 1 });
  await user.type(await field(), 'Alpha GmbH');
  await startChecks();
  startInOtherWindow('Alpha GmbH');
  await expectSubmitted();
  answer();
  await expectError();
  expect(screen.queryByLabelText('确认并开始')).toBeNull();
});

test('removes only companies that another window has submitted, and closes a confirmation that contains them', async () => {
  await renderPage();
  await user.type(await field(), 'Alpha GmbH{Enter}Beta GmbH');
  await press('开始背调');
  await screen.findByLabelText('确认并开始');
  startInOtherWindow('Alpha GmbH');
  await waitFor(() => expect(screen.queryByLabelText('确认并开始')).toBeNull());
  expect((await field()).value).toBe('Beta GmbH');
  expect(notice()?.text1).toBe(ALREADY_SUBMITTED);
});

test('a table that was opened meanwhile does not lose the submitted rows of the previous one', async () => {
  await renderPage();
  await openTable();
  const release = holdResponses(/\/uploads\/up-2$/);
  await press('提交并生成背调报告');
  await press('移除已上传文件');
  await press('继续提交 法兰克福展会客户.xlsx');
  await screen.findAllByLabelText(/^编辑第/);
  const all = rows();
  await act(release);
  expect(rows()).toEqual(all);
  expect(screen.queryByLabelText('确认并开始')).toBeNull();
});

/** The companies from which the user chooses, as they are to be sent. */
const rowsOfTables = () =>
  service.world
    .get(sheetUploads)
    .flatMap((upload) => upload.rows)
    .map(({ row_no: source_row, company_name, domain, email, extra, raw_row }) => ({
      company_name,
      domain,
      email,
      source_row,
      extra,
      raw_row,
    }));
const prospects = () =>
  companiesOf(service.world, ACCOUNTS.complete.user_id).map(({ id, display_name, domain }) => ({
    company_name: display_name,
    domain,
    prospect_company_basic_id: id,
  }));
test.each([
  { source: 'a table', path: UPLOAD, offered: rowsOfTables, open: openTable },
  {
    source: 'prospects',
    path: '/prospect/companies/:id',
    offered: prospects,
    open: openProspects,
  },
])(
  'neither confirms nor submits $source while its current state cannot be loaded',
  async ({ path, offered, open }) => {
    await renderPage();
    await open();
    let mend = service.faults.add({ path, method: 'GET', status: 503 });
    await press('提交并生成背调报告');
    await expectRetryNotice();
    expect(screen.queryByLabelText('确认并开始')).toBeNull();
    mend();
    await retry();
    const confirmButton = await screen.findByLabelText('确认并开始');
    mend = service.faults.add({ path, method: 'GET', status: 503 });
    Toast.hide();
    await user.click(confirmButton);
    await expectRetryNotice();
    expect(service.sent(`POST ${TASKS}`)).toEqual([]);
    mend();
    await retry();
    await waitFor(() => expect(service.sent(`POST ${TASKS}`)).toHaveLength(1));
    const [{ companies }] = service.sent(`POST ${TASKS}`) as [{ companies: { company_name: string }[] }];
    const [first] = companies;
    expect(first).toMatchObject(offered().find((company) => company.company_name === first?.company_name)!);
  },
);

test('a retry that was offered for one confirmation does not submit the next one', async () => {
  await renderPage();
  await openTable();
  await press('提交并生成背调报告');
  const confirmButton = await screen.findByLabelText('确认并开始');
  const mend = service.faults.add({ path: UPLOAD, method: 'GET', status: 503 });
  await user.click(confirmButton);
  await expectRetryNotice();
  const retryFirst = offeredRetry!.onPress;
  mend();
  await pressText('取消');
  await press('提交并生成背调报告');
  await screen.findByLabelText('确认并开始');
  await act(async () => {
    retryFirst();
    await new Promise((done) => setTimeout(done, 50));
  });
  expect(service.sent(`POST ${TASKS}`)).toEqual([]);
});

test('deselects prospects that another window has submitted; reports those submitted during the confirmation', async () => {
  await renderPage();
  await openProspects();
  const companies = companiesOf(service.world, ACCOUNTS.complete.user_id);
  companies.forEach((company, index) => (company.background_check_in_progress ||= index % 2 === 0));
  await press('提交并生成背调报告');
  await waitFor(() => expect(notice()?.text1).toBe(ALREADY_SUBMITTED));
  Toast.hide();
  await press('提交并生成背调报告');
  const confirmButton = await screen.findByLabelText('确认并开始');
  for (const company of companies) company.background_check_in_progress = true;
  await user.click(confirmButton);
  await waitFor(() => expect(Toast.getState().message?.text1).toBe(ALREADY_SUBMITTED));
  expect(service.sent(`POST ${TASKS}`)).toEqual([]);
});

test.each(['/background-check/companies', `${TASKS}/:id`])(
  'does not retry a failed check while "%s" cannot tell whether another window has done so',
  async (path) => {
    await renderPage();
    await pressText('查看全部背调记录');
    const [retryButton] = await screen.findAllByLabelText(/^重试/);
    const mend = service.faults.add({ path, method: 'GET', status: 503 });
    await user.click(retryButton!);
    await expectRetryNotice();
    expect(screen.queryByLabelText('确认并开始')).toBeNull();
    mend();
    await retry();
    await screen.findByLabelText('确认并开始');
  },
);

test('members of an organisation pay nothing for a check in a chat either', async () => {
  service.world.get(freeChecksUsed)[ACCOUNTS.quota.user_id] = 99;
  const ask = requestAs(service, 'quota');
  const { data: chat } = await (await ask('POST', '/chats', { name: '背调' })).json();
  const path = `/chats/${chat.id}`;
  await ask('PUT', `${path}/background-check-auto-policy`, { policy: 'approve' });
  await (await ask('POST', `${path}/messages?check=false`, { message: '对 Muster GmbH 做背调' })).text();
  const { data: messages } = await (await ask('GET', `${path}/messages`)).json();
  expect(messages.at(-1)).toMatchObject({ total_points: '0' });
});
