/*
 * Tests the points page as an administrator sees it, against a simulated service, together with
 * the functions that format its texts. Most page tests call `open` and then work through roles and
 * visible texts, using `rows` to count the entries shown. Failures and delays are queued in
 * `service.faults` under a path, and `times` limits how many requests they affect.
 */
import { render, screen, waitFor, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import { MIN_AWAY_MS } from '@/platform/on-return';
import { ToastComponent } from '@/platform/toast';
import { ClientStores } from '@/testing/client-stores';
import { startRouter } from '@/testing/start-router';
import { spendPoints } from '../../../../service/credit/ledger';
import { testService } from '../../../../service/testing';
import { formatPointsChange, getPointsDetailColumnText, getPointsDetailItemCount } from './entry-texts';
import OrgPointsDetailPage from './OrgPointsDetailPage';
import { formatAnalyticsMonthLabel, formatEstimatedAvailableDays } from './summary-texts';

const service = testService({ as: 'admin' });
const DETAILS = '/organization/:org/points/details';
const user = userEvent.setup();
/**
 * The first row is the header, so it is cut off.
 */
const rows = () => screen.getAllByRole('row').slice(1);
/**
 * The name is matched as a pattern because it also contains the chosen value once a filter is set,
 * as in "筛选操作类型：客户挖掘".
 */
const choose = async (picker: string, option: string) => {
  await user.click(screen.getByRole('combobox', { name: new RegExp(picker) }));
  await user.click(await screen.findByRole('option', { name: option }));
};
/**
 * Searches only the rows already on screen, so the caller has to wait for them first.
 */
const openChat = async (chat: string) => {
  const row = rows().find(({ textContent }) => textContent?.includes(chat))!;
  await user.click(within(row).getByRole('button', { name: '去原对话查看' }));
};
function open() {
  vi.spyOn(console, 'error').mockReturnValue();
  startRouter('/team/points');
  render(
    <>
      <OrgPointsDetailPage />
      <ToastComponent />
    </>,
    { wrapper: ClientStores },
  );
}

/**
 * The type is fixed at 1, since the text depends on the group, the title and the detail.
 */
const of = (title: string, biz_group: number | string, detail: object) =>
  getPointsDetailColumnText({ operation_type: { biz_type: 1, biz_group, title }, detail });
// The texts are computed while the table is built, before the first test runs; each case then only
// compares two values.
it.each([
  [of('邮件触达', '25', { title: '触达 Nordic Tools AB 消耗' }), '触达公司：Nordic Tools AB'],
  [of('邮件触达', 26, { title: '触达公司：Bosch' }), '触达公司：Bosch'],
  [of('邮件触达', 25, { title: '触达 消耗' }), '触达公司：--'],
  [of('批量导入潜客', 10, { remark: ' 批量导入 a.xlsx ' }), '批量导入 a.xlsx'],
  [of('客户挖掘', 10, { chat_name: ' ' }), '对话：--'],
  [formatPointsChange(1200), '+1,200'],
  [formatPointsChange(-350), '-350'],
  [formatPointsChange(-0.2), '0'],
  [getPointsDetailItemCount({ detail: { item_count: 3.6 } }), 4],
  [getPointsDetailItemCount({ detail: { item_count: -1 } }), undefined],
  [formatEstimatedAvailableDays(12.5), '~13 天'],
  [formatEstimatedAvailableDays(null), '--'],
  [formatAnalyticsMonthLabel('2025-01'), '1月'],
  [formatAnalyticsMonthLabel('2025-13'), '2025-13'],
])('formats a text as %s', (text, expected) => expect(text).toBe(expected));

it('keeps loaded pages after a failure, and continues from there on retry', async () => {
  // Two faults for the same path work in turn. The first merely delays the first page and is used
  // up by it, so the 500 hits the second page.
  service.faults.add({ path: DETAILS, slow: 1, times: 1 });
  service.faults.add({ path: DETAILS, status: 500, times: 1 });
  open();
  const retry = await screen.findByRole('button', { name: '重试' });
  // The 20 rows of the first page stay on screen beside the retry button, while the count already
  // gives the service's total of 70.
  expect(rows()).toHaveLength(20);
  screen.getByText('共 70 条');
  await user.click(retry);
  await waitFor(() => expect(rows()).toHaveLength(70));
  screen.getByText('已加载全部记录');
});

it('adds new entries above all loaded pages when the user returns', async () => {
  open();
  await waitFor(() => expect(rows()).toHaveLength(70));
  spendPoints(service.world, { user_id: 'u-quota', operation: '获取联系人', points: 7 });
  // Computed before `Date.now` is replaced. The clock then stands far enough ahead for the focus
  // event to count as a return.
  const now = Date.now() + MIN_AWAY_MS;
  vi.spyOn(Date, 'now').mockReturnValue(now);
  window.dispatchEvent(new Event('focus'));
  await screen.findByText('共 71 条');
  // All 71 rows must be present: the 70 that were loaded before and the new one at the top.
  await waitFor(() => expect(rows()).toHaveLength(71));
  expect(rows()[0]?.textContent).toContain('-7');
});

it('reads the ledger to its end before showing a filter as empty', async () => {
  open();
  await user.click(await screen.findByRole('radio', { name: '入账' }));
  // Six entries match in the whole ledger. The count beside the filter is that of the matching
  // rows, not the total of 70.
  await waitFor(() => expect(rows()).toHaveLength(6));
  screen.getByText('共 6 条');
  // This member has no income, so the empty notice may appear only after the last page has been
  // read.
  await choose('筛选成员', '程砚');
  await screen.findByText('暂无积分明细');
  await user.click(screen.getByRole('radio', { name: '全部' }));
  await choose('筛选成员', '许安然');
  await waitFor(() => expect(rows()).toHaveLength(2));
  await choose('筛选操作类型', '客户挖掘');
  await waitFor(() => expect(rows()).toHaveLength(1));
  // Both filters now apply together and leave nothing. The operation picker must still name its
  // choice and offer "邮件触达", although no loaded entry contains either.
  await choose('筛选成员', '孟书遥');
  await screen.findByText('暂无积分明细');
  screen.getByRole('combobox', { name: '筛选操作类型：客户挖掘' });
  await choose('筛选操作类型', '邮件触达');
});

it('saves the export under the name from the service, and shows an error if it fails', async () => {
  open();
  const saved: string[] = [];
  // A `function` instead of an arrow, because `this` has to be the clicked link, whose `download`
  // holds the file name.
  vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(function click(this: HTMLAnchorElement) {
    saved.push(this.download);
  });
  URL.createObjectURL = () => 'blob:x';
  URL.revokeObjectURL = () => undefined;
  await user.click(await screen.findByRole('button', { name: '导出明细' }));
  await waitFor(() => expect(saved).toEqual([expect.stringMatching(/^积分明细 .*\.xlsx$/)]));
  service.faults.add({ path: `${DETAILS}/export`, status: 400, error: '导出次数已用完', times: 1 });
  await user.click(await screen.findByRole('button', { name: '导出明细' }));
  await screen.findByText('导出次数已用完');
  // For a 401 the fallback text is expected instead of the service's own message.
  service.faults.add({ path: `${DETAILS}/export`, status: 401, error: 'Unauthorized', times: 1 });
  await user.click(await screen.findByRole('button', { name: '导出明细' }));
  await screen.findByText('导出失败，请稍后重试');
  // Neither failed export may have saved a file, so the one from the first click remains alone.
  expect(saved).toHaveLength(1);
});

// With `times: 1` only the first search for chats comes back empty, and a later one finds the
// chat. Without a limit each search is empty, which stands for a missing chat.
it.each([
  [
    'a chat that was started after the list was loaded',
    { times: 1 },
    () => window.location.hash.startsWith('#/chat/'),
  ],
  ['a missing chat', {}, () => screen.queryByText('未找到该会话') !== null],
])('opens the chat of an entry, or shows that it is missing: %s', async (_, fault, isDone) => {
  service.faults.add({ path: '/chats', body: { data: [], total: 0 }, ...fault });
  open();
  await waitFor(() => expect(rows().length).toBeGreaterThan(3));
  await openChat('法国园艺工具进口商');
  await waitFor(() => expect(isDone()).toBe(true));
});
