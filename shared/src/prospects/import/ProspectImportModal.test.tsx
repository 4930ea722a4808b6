import { act, fireEvent, render, screen, waitFor, within } from '@testing-library/react';
import { beforeEach, expect, test, vi } from 'vitest';
import { useCreditContext } from '@/credit/store';
import { pause } from '@/platform/pause';
import { ClientStores } from '@/testing/client-stores';
import { press, user } from '@/testing/user';
import { ACCOUNTS } from '../../../../service/account/seed';
import { balanceOf, bookPoints } from '../../../../service/credit/ledger';
import { testService } from '../../../../service/testing';
import { useCustomerContext } from '../store/store';
import { ProspectImportModal } from './ProspectImportModal';

const service = testService({ as: 'complete' });
beforeEach(() => void vi.spyOn(console, 'error').mockReturnValue());

const points = () => balanceOf(service.world, ACCOUNTS.complete.user_id);
const Balance = () => <output>{useCreditContext(({ credit }) => credit)}</output>;
const Prospects = () => (
  <output aria-label="潜客">{useCustomerContext(({ companies }) => companies.length)}</output>
);
const prospects = () => Number(screen.getByRole('status', { name: '潜客' }).textContent);

function open() {
  const onClose = vi.fn<() => void>();
  render(
    <>
      <Balance />
      <Prospects />
      <ProspectImportModal onClose={onClose} onImported={() => {}} />
    </>,
    { wrapper: ClientStores },
  );
  return { onClose };
}

const COMMIT = '/prospect/companies/import/commit';

test('imports an upload in two parts; sends it again after a lost response without charging twice', async () => {
  open();
  const before = points();
  await waitFor(() => expect(screen.getByText(String(before))).toBeTruthy());
  await press('去导入 广交会名片.xlsx');
  await user.click((await screen.findAllByRole('checkbox', { name: /^选择/ }))[0]!);
  await press('导入 17 条潜客');
  service.faults.add({ path: COMMIT, cutAfter: 0, times: 1 });
  await press('确认导入');
  await screen.findByText('本次导入完成');
  expect(points()).toBe(before - 17);
  // The service recognizes the import by its id.
  const [first, again] = service.sent('POST /prospect/companies/import/commit');
  expect(again).toEqual(first);

  await press('继续导入剩余 1 家');
  expect(await screen.findByText('已处理 17 / 共 18 · 已选 1 家')).toBeTruthy();
  await press('导入 1 条潜客');
  await press('确认导入');
  expect(await screen.findByText('这个任务的公司已经全部导入，可以随时回来查看。')).toBeTruthy();
  expect(points()).toBe(before - 18);
});

test('shows companies that were imported in spite of an error, and imports one that was selected after it', async () => {
  open();
  const before = points();
  await waitFor(() => expect(prospects()).toBeGreaterThan(0));
  const known = prospects();
  await press('去导入 广交会名片.xlsx');
  const [first] = await screen.findAllByRole('checkbox', { name: /^选择/ });
  await user.click(first!);
  await press('导入 17 条潜客');
  service.faults.add({ path: COMMIT, afterwards: true, times: 1 });
  await press('确认导入');
  await screen.findByRole('alert');
  await waitFor(() => expect(prospects()).toBe(known + 17));
  await user.click(first!);
  await press('导入 18 条潜客');
  await press('确认导入');
  await screen.findByText(/^新增 1 /);
  expect(points()).toBe(before - 18);
});

test('updates the price if the selection changes while it is loading', async () => {
  open();
  await press('去导入 广交会名片.xlsx');
  const [first] = await screen.findAllByRole('checkbox', { name: /^选择/ });
  const release = service.hold('POST /prospect/companies/import/commit/preview');
  await press('导入 18 条潜客');
  await user.click(first!);
  release();
  await screen.findByText('本批选中 17 家');
});

test('updates the open confirmation when points are bought on the phone', async () => {
  const user_id = ACCOUNTS.complete.user_id;
  bookPoints(service.world, { user_id, operation: '客户挖掘', points: 5 - points() });
  open();
  await press('去导入 广交会名片.xlsx');
  await press('导入 18 条潜客');
  await screen.findByText('余额不够，还差 13 小鱼干；先充值或减少选择。');
  bookPoints(service.world, { user_id, operation: '充值', points: 500 });
  window.dispatchEvent(new Event('focus'));
  await screen.findByText('当前余额 505 小鱼干，结算后约 487');
  await press('确认导入');
  await screen.findByText('本次导入完成');
});

test('does not show uploads that failed to load as an empty list; confirms before closing', async () => {
  service.faults.add({ path: '/prospect/companies/import/jobs', status: 500, times: 1 });
  const { onClose } = open();
  await screen.findByText('导入记录加载失败');
  await press('重试');
  await press('去导入 老客户.csv');
  await screen.findByText('已处理 6 / 共 10 · 已选 4 家');
  const release = service.hold('POST /prospect/companies/import/commit/preview');
  await press('导入 4 条潜客');
  await press('关闭导入潜客弹窗');
  release();
  await act(() => pause(100));
  expect(screen.queryByText('确认导入这批潜客？')).toBeNull();
  await press('继续编辑');
  expect(onClose).not.toHaveBeenCalled();
  await user.click(
    within(await screen.findByRole('dialog', { name: '确认导入这批潜客？' })).getByText('取消'),
  );
  await press('关闭导入潜客弹窗');
  await press('退出导入');
  expect(onClose).toHaveBeenCalledOnce();
});

test('shows 0 for missing counts of an earlier import', async () => {
  const job = { job_id: 'old', state: 'committed', files: ['名单.csv'], imported_count: 2 };
  const summary = { created: null, filled: 2, skipped: null, charged: null };
  service.faults.add({ path: '/prospect/companies/import/jobs', body: { data: { jobs: [job] } } });
  const body = { data: { state: 'committed', summary } };
  service.faults.add({ path: '/prospect/companies/import/preview/:job', body });
  open();
  await user.click(await screen.findByRole('button', { name: /名单\.csv/ }));
  expect(await screen.findByText('新增 0 · 更新 2 · 跳过 0')).toBeTruthy();
});

test('adds dropped files to the selection and names the formats if one is not supported', async () => {
  open();
  const zone = (await screen.findByText('点击选择文件')).parentElement!;
  const drop = (...names: string[]) =>
    fireEvent.drop(zone, { dataTransfer: { files: names.map((name) => new File(['名称'], name)) } });
  // An unhandled drop makes the browser open the file in place of the page.
  expect(fireEvent.dragOver(zone)).toBe(false);
  expect(drop('展会.csv')).toBe(false);
  await screen.findByRole('button', { name: '移除 展会.csv' });
  drop('老客户.xlsx', '照片.png');
  await screen.findByText('已选择 2 个文件');
  expect(screen.getByText(/^已忽略不支持的文件/)).toBeTruthy();
  await press('移除 老客户.xlsx');
  expect(screen.getByRole('button', { name: '移除 展会.csv' })).toBeTruthy();
});

async function chooseFile(file: File) {
  const choose = vi.spyOn(HTMLInputElement.prototype, 'click').mockImplementation(function (
    this: HTMLInputElement,
  ) {
    Object.defineProperty(this, 'files', { value: [file] });
    this.dispatchEvent(new Event('change'));
  });
  await press('选择文件');
  choose.mockRestore();
}

test('does not offer the companies of a new file again after importing them', async () => {
  open();
  await chooseFile(new File(['公司名称\nNordlicht GmbH\nVela Srl'], '名单.csv'));
  // The file is parsed although the response to the upload is lost.
  service.faults.add({ path: '/prospect/companies/import/preview', method: 'POST', cutAfter: 0, times: 1 });
  await press('开始解析');
  await screen.findByText('已提交，等待解析');
  service.clock.advance(10_000);
  await user.click(await screen.findByRole('button', { name: '导入 2 条潜客' }));
  // Not every response has the number of remaining companies.
  const body = { data: { created: 2, filled: 0, skipped: 0, charged: 2 } };
  service.faults.add({ path: '/prospect/companies/import/commit', body });
  await press('确认导入');
  await screen.findByText(/^跳过可能包含重复/);
  await screen.findByRole('button', { name: '继续导入' });
});

test('parses files and reports an invalid one', async () => {
  open();
  await chooseFile(new File(['PK, but no zip'], '名单.xlsx'));
  await screen.findByText('已选择 1 个文件');
  // A failed poll does not end parsing.
  service.faults.add({ path: '/prospect/companies/import/preview/:job', status: 502, times: 1 });
  await press('开始解析');
  await screen.findByText('已提交，等待解析');
  service.clock.advance(10_000);
  await screen.findByText('解析失败，请检查文件内容后重新上传');
  await press('重新选择文件');
  expect(screen.getByRole('button', { name: '移除 名单.xlsx' })).toBeTruthy();
  // A refusal ends it immediately.
  service.faults.add({ path: '/prospect/companies/import/preview/:job', status: 404, error: '任务不存在' });
  await press('开始解析');
  await screen.findByText('任务不存在');
});

const refuse = (fault: object) =>
  service.faults.add({ path: '/prospect/companies/import/commit', times: 1, ...fault });
test('reports a refused import, which can be retried with the same selection', async () => {
  open();
  await press('去导入 老客户.csv');
  await press('导入 4 条潜客');
  refuse({ status: 500, body: { error: 'Internal Server Error' } });
  await press('确认导入');
  await screen.findByText('导入失败，请稍后重试');
  await press('导入 4 条潜客');
  refuse({ status: 422, body: { error: '单次最多导入 200 家' } });
  await press('确认导入');
  await screen.findByText('单次最多导入 200 家');
  await press('导入 4 条潜客');
  await press('确认导入');
  await screen.findByText('本次导入完成');
});
