import { act, render, screen, waitFor, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { beforeEach, expect, test, vi } from 'vitest';
import { ACCOUNTS } from '../../../../service/account/seed';
import { checkTasks } from '../../../../service/background-check/seed';
import { companiesOf } from '../../../../service/prospects/seed';
import { testService } from '../../../../service/testing';
import { Toast } from '@/platform/toast';
import { ClientStores } from '@/testing/client-stores';
import { startRouter } from '@/testing/start-router';
import { ALREADY_SUBMITTED } from '../state/asking';
import { handedIn } from '../state/handed-in';
import CustomerSearchPage from './CustomerSearchPage';

const service = testService({ as: 'complete' });
const user = userEvent.setup();
beforeEach(() => {
  vi.spyOn(console, 'error').mockReturnValue();
  Toast.hide();
});

const TASKS = '/background-check/tasks';
const UPLOAD = '/background-check/uploads/:id';
const press = async (label: string | RegExp) => user.click(await screen.findByLabelText(label));
const pressText = async (text: string) => user.click(await screen.findByText(text));
const field = () => screen.findByLabelText<HTMLTextAreaElement>(/^输入需要背调/);
const show = async () => {
  startRouter('/bgcheck');
  const page = render(<CustomerSearchPage />, { wrapper: ClientStores });
  await screen.findByText(/^全部公司 · \d+ 家$/);
  return page;
};
/** Opens a table that was uploaded before. */
const openTable = async () => {
  await pressText('上传文件');
  await press('继续提交 去年询盘名单.csv');
  await screen.findAllByLabelText(/^编辑第/);
};
const actionOf = () => Toast.getState().message?.props?.action;
/** The newest state could not be read, which is tried twice. */
const isUnread = () => waitFor(() => expect(actionOf()?.label).toBe('重试'), { timeout: 5000 });
const retry = () => act(async () => actionOf()?.onPress());
/** Companies that were typed and are checked. */
const charged = () =>
  service.world
    .get(checkTasks)
    .filter(({ client_token }) => client_token.startsWith('bg-'))
    .flatMap(({ items }) => items.map(({ company_name: name }) => name));

test('companies whose answer was lost are not charged again with another one, whatever the list is searched for', async () => {
  await show();
  await user.type(screen.getByLabelText('搜索背调记录'), 'Nordwind');
  await screen.findByText(/^筛选结果/);
  service.faults.add({ path: TASKS, method: 'POST', afterwards: true, offline: true, times: 2 });
  await user.type(await field(), 'Alpha GmbH{Enter}Beta GmbH');
  await press('开始背调');
  await press('确认并开始');
  await waitFor(() => expect(Toast.getState().message?.type).toBe('error'));
  // The records cannot be read either, when the question is closed.
  const mend = service.faults.add({ path: '/background-check/companies', status: 503 });
  await pressText('取消');
  await user.type(await field(), '{Enter}Gamma GmbH');
  await press('开始背调');
  Toast.hide();
  await press('确认并开始');
  await isUnread();
  expect(charged()).toEqual(['Alpha GmbH', 'Beta GmbH']);
  mend();
  await retry();
  await waitFor(async () => expect((await field()).value).toBe('Gamma GmbH'));
  await press('开始背调');
  await press('确认并开始');
  await waitFor(() => expect(charged()).toEqual(['Alpha GmbH', 'Beta GmbH', 'Gamma GmbH']));
});

test('a lost submission is forgotten once its company was submitted with others, or the next check of it would be refused', async () => {
  await show();
  service.faults.add({ path: TASKS, method: 'POST', offline: true, times: 2 });
  await user.type(await field(), 'Alpha GmbH');
  await press('开始背调');
  await press('确认并开始');
  await waitFor(() => expect(Toast.getState().message?.type).toBe('error'));
  await pressText('取消');
  await user.type(await field(), '{Enter}Beta GmbH');
  await press('开始背调');
  await press('确认并开始');
  await waitFor(async () => expect((await field()).value).toBe(''));
  expect(handedIn.withAnyOf(['Alpha GmbH'])).toEqual([]);
});

test('a submission whose answer was lost keeps its token when the service is too busy for the second attempt', async () => {
  await show();
  service.faults.add({ path: TASKS, method: 'POST', afterwards: true, offline: true, times: 1 });
  service.faults.add({ path: TASKS, method: 'POST', status: 429, times: 1 });
  await user.type(await field(), 'Alpha GmbH');
  await press('开始背调');
  await press('确认并开始');
  await waitFor(() => expect(Toast.getState().message?.type).toBe('error'));
  await press('确认并开始');
  await waitFor(() => expect(screen.queryByLabelText('确认并开始')).toBeNull());
  expect(charged()).toEqual(['Alpha GmbH']);
});

/** Answers from there wait until the returned function is called. */
function holdAnswers(address: RegExp): () => Promise<void> {
  const { fetch } = globalThis;
  let arrive: (() => void) | undefined;
  const line = new Promise<void>((resolve) => (arrive = resolve));
  globalThis.fetch = async (input, init) => {
    const answer = await fetch(input, init);
    if (address.test(input as string)) await line;
    return answer;
  };
  return async () => {
    arrive?.();
    await new Promise((done) => setTimeout(done, 100));
  };
}
test.each([
  {
    late: 'of a table',
    async begin() {
      await openTable();
      const arrive = holdAnswers(/\/uploads\/[^/]+$/);
      await press('提交并生成背调报告');
      await press('关闭弹窗');
      return arrive;
    },
  },
  {
    late: 'to try again',
    async begin() {
      const arrive = holdAnswers(/\/tasks\/\d+$/);
      await user.click((await screen.findAllByLabelText(/^重试/))[0]!);
      return arrive;
    },
  },
])('a late question $late does not replace the open one', async ({ begin }) => {
  await show();
  await pressText('查看全部背调记录');
  await user.type(await field(), 'Alpha GmbH');
  const arrive = await begin();
  await press('开始背调');
  await act(arrive);
  await press('确认并开始');
  await waitFor(() => expect(charged()).toEqual(['Alpha GmbH']));
});

const rows = () => screen.getAllByLabelText(/^编辑第/).map(({ ariaLabel }) => ariaLabel);
test('removed rows stay away, and a table without a chosen row stays so', async () => {
  const page = await show();
  await openTable();
  const all = rows();
  await user.click(screen.getAllByLabelText(/^移除第/)[0]!);
  await press('清空已选行');
  const isAsLeft = async () => {
    await screen.findAllByLabelText(/^编辑第/);
    expect(rows()).toEqual(all.slice(1));
    expect(screen.queryAllByLabelText(/^取消选择第/)).toEqual([]);
  };
  await press('移除已上传文件');
  await press('继续提交 去年询盘名单.csv');
  await isAsLeft();
  page.unmount();
  await show();
  await openTable();
  await isAsLeft();
});

test('companies that are typed in another window leave those here alone', async () => {
  startRouter('/bgcheck');
  const fields: HTMLTextAreaElement[] = [];
  for (const _ of ['one window', 'another one']) {
    const { container } = render(<CustomerSearchPage />, { wrapper: ClientStores });
    fields.push(await within(container).findByLabelText<HTMLTextAreaElement>(/^输入需要背调/));
  }
  for (const [at, name] of ['Alpha GmbH', 'Beta GmbH'].entries()) {
    await user.type(fields[at]!, name);
    await act(async () => {
      window.dispatchEvent(new Event('pagehide'));
      await new Promise((done) => setTimeout(done, 50));
    });
  }
  expect(fields.map(({ value }) => value)).toEqual(['Alpha GmbH', 'Beta GmbH']);
});

test('the question about typed companies closes when another window submits them', async () => {
  await show();
  await user.type(await field(), 'Alpha GmbH');
  await press('开始背调');
  await screen.findByLabelText('确认并开始');
  act(() => {
    const key = `sw.draft.checks_${ACCOUNTS.complete.user_id}_home`;
    const oldValue = JSON.stringify({ value: { text: 'Alpha GmbH', note: '' } });
    window.dispatchEvent(new StorageEvent('storage', { key, oldValue, newValue: null }));
  });
  await waitFor(() => expect(screen.queryByLabelText('确认并开始')).toBeNull());
});

test.each([
  { what: 'a table', path: UPLOAD, open: openTable },
  {
    what: 'prospects',
    path: '/prospect/companies/:id',
    async open() {
      await pressText('从潜客选');
      await press('全选当前页');
    },
  },
])('$what whose newest state cannot be read is neither offered nor submitted', async ({ path, open }) => {
  await show();
  await open();
  let mend = service.faults.add({ path, method: 'GET', status: 503 });
  await press('提交并生成背调报告');
  await isUnread();
  expect(screen.queryByLabelText('确认并开始')).toBeNull();
  mend();
  await retry();
  const yes = await screen.findByLabelText('确认并开始');
  mend = service.faults.add({ path, method: 'GET', status: 503 });
  Toast.hide();
  await user.click(yes);
  await isUnread();
  expect(service.sent(`POST ${TASKS}`)).toEqual([]);
  mend();
  await retry();
  await waitFor(() => expect(service.sent(`POST ${TASKS}`)).toHaveLength(1));
});

test('prospects that another window submits under the open question are named as submitted', async () => {
  await show();
  await pressText('从潜客选');
  await press('全选当前页');
  await press('提交并生成背调报告');
  const yes = await screen.findByLabelText('确认并开始');
  for (const company of companiesOf(service.world, ACCOUNTS.complete.user_id))
    company.background_check_in_progress = true;
  await user.click(yes);
  await waitFor(() => expect(Toast.getState().message?.text1).toBe(ALREADY_SUBMITTED));
  expect(service.sent(`POST ${TASKS}`)).toEqual([]);
});

test('a failed check is not tried again while it is unknown whether another window has done so', async () => {
  await show();
  await pressText('查看全部背调记录');
  service.faults.add({ path: `${TASKS}/:id`, method: 'GET', status: 503 });
  await user.click((await screen.findAllByLabelText(/^重试/))[0]!);
  await isUnread();
  expect(screen.queryByLabelText('确认并开始')).toBeNull();
});
