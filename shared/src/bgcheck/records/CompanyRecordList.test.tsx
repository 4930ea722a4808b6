import { fireEvent, render, screen, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useEffect, useState } from 'react';
import { beforeEach, expect, it, vi } from 'vitest';
import { ToastComponent } from '@/platform/toast';
import { testService } from '../../../../service/testing';
import { createBackgroundCheckTask, listBackgroundCheckCompanies, retryBackgroundCheckTask } from '../api';
import type { BackgroundCheckRecord } from '../types';
import { CHECKED_SINCE, isCheckedSince } from './checked-since';
import { CompanyRecordFilters } from './CompanyRecordFilters';
import { CompanyRecordList } from './CompanyRecordList';
import { EMPTY_COMPANY_RECORD_FILTER } from './filter';

const service = testService();
const user = userEvent.setup();
const open = vi.fn<(...what: unknown[]) => void>();
beforeEach(() => void open.mockClear());

/** The first page of the user's records, reloaded after each change. */
function Records({ given }: { given?: BackgroundCheckRecord[] }) {
  const [records, setRecords] = useState(given ?? []);
  const read = async () => {
    const response = await listBackgroundCheckCompanies({ page: 1, page_size: 20 });
    if (response.error === undefined) setRecords(response.data.items);
  };
  useEffect(() => void (given ?? read()), [given]);
  return (
    <>
      <CompanyRecordList
        records={records}
        onOpenReport={(...what) => open('report', ...what)}
        onOpenProspect={(...what) => open('prospect', ...what)}
        onOpenChat={(...what) => open('chat', ...what)}
        onConfirmTask={(...what) => open('confirm', ...what)}
        onDeleteRecord={({ record_id }) => open('delete', record_id)}
        onCheckAgain={({ company_name }) => open('check', company_name)}
        onChanged={read}
      />
      <ToastComponent />
    </>
  );
}

/** The first row with this status. */
const rowWith = async (state: string) =>
  within((await screen.findAllByText(state))[0]!.closest<HTMLElement>('li')!);

it('cancels one company of a task, and does not retry it at once; a failed request leaves the row unchanged', async () => {
  service.signIn('password');
  render(<Records />);
  const row = await rowWith('排队中');
  service.faults.add({ path: '/background-check/tasks/:id/items/:seq/cancel', times: 1 });
  await user.click(row.getByRole('button', { name: /^取消/ }));
  await screen.findByText('服务暂时不可用，请稍后重试');
  expect(row.getByText('排队中')).toBeDefined();
  const started = { error: '这家公司已经开始背调，不能取消' };
  service.faults.add({
    path: '/background-check/tasks/:id/items/:seq/cancel',
    status: 409,
    body: started,
    times: 1,
  });
  await user.click(row.getByRole('button', { name: /^取消/ }));
  await screen.findByText(started.error);
  await user.click(row.getByRole('button', { name: /^取消/ }));
  await row.findByText('已取消');
  expect(screen.queryByText(/^操作失败/)).toBeNull();
  const retry = row.getByRole('button', { name: /^重试/ });
  expect(retry.ariaDisabled).toBe('true');
  await user.pointer({ keys: '[TouchA]', target: retry });
  expect(retry.ariaDisabled).toBe('true');
  await user.unhover(retry);
  expect(retry.ariaDisabled).toBe('false');
});

it('retries a failed task; checks the company separately if other companies of the task would start too', async () => {
  service.signIn('complete');
  render(<Records />);
  await rowWith('失败');
  const [ofMany, single] = screen.getAllByText('失败').map((state) => within(state.closest('li')!));
  await user.click(ofMany!.getByRole('button', { name: /^重试/ }));
  await vi.waitFor(() => expect(open.mock.calls).toEqual([['check', expect.any(String)]]));
  open.mockClear();
  await user.click(single!.getByRole('button', { name: /^重试/ }));
  await single!.findByText('进行中');
});

it.each([
  ['one of two companies with the same name and no position', ['Alpha', 'Alpha']],
  ['a company that its task does not list', ['Beta']],
  ['a company whose task lists none', []],
  ['a company whose task was deleted', undefined],
])('checks %s in a new task', async (_, names) => {
  service.signIn('complete');
  const items = names?.map((company_name) => ({ company_name }));
  service.faults.add({
    path: '/background-check/tasks/:id',
    ...(items ? { body: { data: { task: { id: 999, status: 'failed' }, items } } } : { status: 404 }),
  });
  const row = {
    origin: 'task',
    source: 'info',
    created_at: '',
    task_id: 999,
    task_status: 'failed',
  } as const;
  render(<Records given={[{ ...row, record_id: 1, company_name: 'Alpha', status: 'failed' }]} />);
  await user.click(screen.getByRole('button', { name: '重试Alpha' }));
  await vi.waitFor(() => expect(open.mock.calls).toEqual([['check', 'Alpha']]));
});

it('does not retry a check that another device has already retried', async () => {
  service.signIn('complete');
  render(<Records />);
  await rowWith('失败');
  const { data } = await listBackgroundCheckCompanies({ page: 1, page_size: 20, status: 'failed' });
  const { task_id: task, company_name } = (data as { items: BackgroundCheckRecord[] }).items[0]!;
  await retryBackgroundCheckTask(task!);
  const retryLabel = `重试${company_name}`;
  await user.click(screen.getByRole('button', { name: retryLabel }));
  await vi.waitFor(() => expect(screen.queryByRole('button', { name: retryLabel })).toBeNull());
  expect(service.sent(`POST /background-check/tasks/${task}/retry`)).toHaveLength(1);
});

const checkElsewhere = (name: string) =>
  createBackgroundCheckTask({
    client_token: name,
    source: 'info',
    confirmed: true,
    companies: [{ company_name: name }],
  });
it('does not retry a check whose company was checked in another task since', async () => {
  service.signIn('complete');
  render(<Records />);
  await rowWith('失败');
  const { data } = await listBackgroundCheckCompanies({ page: 1, page_size: 20, status: 'failed' });
  const [failed] = (data as { items: BackgroundCheckRecord[] }).items;
  const { company_name } = failed!;
  await checkElsewhere(`${company_name} Retail`);
  expect(await isCheckedSince(failed!)).toMatchObject({ data: false });
  await checkElsewhere(company_name);
  const { length } = service.requests;
  await user.click(screen.getByRole('button', { name: `重试${company_name}` }));
  await screen.findByText(CHECKED_SINCE);
  expect(service.requests.slice(length).filter(({ method }) => method === 'POST')).toEqual([]);
});

const isBusy = (name: string) => screen.getByRole('button', { name }).ariaDisabled === 'true';

it('cancels a card task for all of its rows; opens the chat, report and deletion of a row', async () => {
  service.signIn('complete');
  const fields = { origin: 'task', source: 'card', created_at: '', seq: 0 } as const;
  const reading = { ...fields, task_id: 999, task_status: 'recognizing', status: 'pending' } as const;
  const read = { ...reading, task_id: 998, task_status: 'awaiting_confirm' } as const;
  const given = [
    { ...reading, record_id: 1, company_name: 'Alpha' },
    { ...reading, record_id: 2, company_name: 'Beta' },
    { ...fields, record_id: 3, company_name: 'Gamma', status: 'succeeded', report_key: 'r', chat_id: 12 },
    { ...read, record_id: 4, company_name: 'Delta' },
    { ...read, record_id: 5, company_name: 'Epsilon' },
  ];
  render(<Records given={given} />);
  await user.click(screen.getByRole('button', { name: '打开Gamma的原对话' }));
  await user.click(screen.getByRole('button', { name: '查看报告Gamma' }));
  await user.click(screen.getAllByRole('button', { name: '更多操作' })[2]!);
  await user.click(await screen.findByRole('menuitem', { name: '删除' }));
  expect(open.mock.calls).toEqual([
    ['chat', 12, 'Gamma', 'r'],
    ['report', 'r', 'Gamma', 12],
    ['delete', 3],
  ]);

  fireEvent.click(screen.getByRole('button', { name: '取消Alpha' }));
  expect(isBusy('取消Beta')).toBe(true);
  expect(isBusy('查看报告Gamma')).toBe(false);
  await vi.waitFor(() => expect(isBusy('取消Beta')).toBe(false));
  await user.click(screen.getAllByRole('button', { name: '更多操作' })[3]!);
  fireEvent.click(await screen.findByRole('menuitem', { name: '取消' }));
  expect(isBusy('确认Epsilon')).toBe(true);
});

function Filters() {
  const [value, setValue] = useState(EMPTY_COMPANY_RECORD_FILTER);
  return <CompanyRecordFilters value={value} onChange={setValue} />;
}

it('applies the filter only after "应用"', async () => {
  render(<Filters />);
  await user.click(screen.getByRole('button', { name: '筛选' }));
  await user.click(await screen.findByRole('radio', { name: '上传名片' }));
  await user.keyboard('{Escape}');
  await vi.waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
  await user.click(screen.getByRole('button', { name: '筛选' }));
  expect((await screen.findByRole('radio', { name: '全部来源' })).ariaChecked).toBe('true');
  await user.click(screen.getByRole('radio', { name: '上传名片' }));
  await user.click(screen.getByRole('button', { name: '应用' }));
  expect(screen.getByRole('button', { name: '筛选，已启用 1 项' })).toBeDefined();
});
