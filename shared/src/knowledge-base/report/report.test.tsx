/*
 * Runs the report page against a test service, with real routing and client stores. The tests look
 * up reports in the file library first, open them by address, and check both what is on screen and
 * what the service was sent. Faults are added for one request each, so a repeated action succeeds.
 * The last test covers the order of the storage addresses without rendering.
 */
import { act, cleanup, render, screen, waitFor } from '@testing-library/react';
import { beforeEach, expect, test } from 'vitest';
import { testService } from '../../../../service/testing';
import { getFileLibrary } from '@/conversation/library/file-library';
import { sendChange } from '@/core/http';
import { navigation } from '@/routing/navigation';
import { NAVIGATION_ROUTES } from '@/routing/paths';
import { ClientStores } from '@/testing/client-stores';
import { startRouter } from '@/testing/start-router';
import { press } from '@/testing/user';
import KbReportReaderPage from './KbReportReaderPage';
import { readMeta, reportAddresses } from './read-report-file';

const service = testService({ as: 'complete' });
const addressOf = (id: number | undefined) => `${NAVIGATION_ROUTES.KNOWLEDGE_BASE_REPORT}/${id}`;
let reports: { id: number; name: string }[] = [];
// Ids come from the service instead of being fixed here. If the list can't be read, reports is
// empty and the tests open an address ending in "undefined".
beforeEach(async () => {
  const response = await getFileLibrary({ source: 'report' });
  const items = (response.error === undefined ? response.data.items : []) as {
    name: string;
    file: { fileId: number };
  }[];
  reports = items.map(({ name, file }) => ({ id: file.fileId, name }));
});
const open = (id: number | undefined) => {
  startRouter(addressOf(id));
  render(<KbReportReaderPage />, { wrapper: ClientStores });
};

test('stores favourite and rating for each report', async () => {
  const [first, second] = reports;
  open(first?.id);
  await screen.findByLabelText(`当前报告 ${first?.name}`);
  await press('收藏');
  await screen.findByRole('button', { name: '已收藏' });
  // Only the first rating fails. The second press shows that the bar came back usable.
  service.faults.add({ path: '/feedbacks/file', status: 500, times: 1 });
  await press('赞');
  await screen.findByText('反馈提交失败，请稍后再试');
  await press('踩');
  await waitFor(() => expect(screen.queryByRole('group', { name: '评价报告' })).toBeNull());

  // Navigates without unmounting, so the page itself has to switch to the other report's state.
  act(() => navigation.navigate(addressOf(second?.id)));
  await screen.findByLabelText(`当前报告 ${second?.name}`);
  await press('收藏');
  expect(service.sent('POST /favorite/files')).toEqual([
    { file_ids: [first?.id] },
    { file_ids: [second?.id] },
  ]);
  // The second report still asks for a rating, so the first one's answer has not leaked into it.
  await screen.findByRole('group', { name: '评价报告' });

  // Mounting again proves that the values outlive the component's state.
  cleanup();
  open(first?.id);
  await screen.findByRole('button', { name: '已收藏' });
  expect(screen.queryByRole('group', { name: '评价报告' })).toBeNull();
});

test('reverts a refused favourite and reports a deleted file', async () => {
  service.faults.add({ path: '/favorite/files', status: 500, times: 1 });
  open(reports[0]?.id);
  await press('收藏');
  // The button has the same name before the press and after the revert, so the request is awaited
  // first.
  await waitFor(() => expect(service.sent('POST /favorite/files')).toHaveLength(1));
  await waitFor(() => expect(screen.getByRole('button', { name: '收藏' })).toHaveProperty('disabled', false));
  act(() => navigation.navigate(addressOf(999_999)));
  await screen.findByText('报告不存在或已删除');

  act(() => navigation.navigate(addressOf(reports[1]?.id)));
  await screen.findByLabelText(`当前报告 ${reports[1]?.name}`);
  // On another device.
  await sendChange('DELETE', `/files/${reports[0]?.id}`, null, 'repeatable');
  // The first report was loaded earlier in this test. Its old text must give way to the message
  // once the service answers 404.
  act(() => navigation.navigate(addressOf(reports[0]?.id)));
  await screen.findByText('报告不存在或已删除');
});

const addresses = (url: string) =>
  reportAddresses({ key: 'a/报告 #2.md', url }).map((one) => Object.values(one));

test('tries the addresses in order and sends the token only to our own storage', () => {
  const base = 'http://service.test';
  // A blank file name makes the name fall back to the key's last segment.
  const meta = readMeta({ data: { id: 7, key: 'a/报告 #2.md', meta: { file_name: ' ' } } });
  expect(meta).toMatchObject({ name: '报告 #2.md', chatId: null, feedbackType: null, isFavorite: false });
  const path = `files/a/${encodeURIComponent('报告 #2.md')}`;
  const own = (kind: string) => `${base}/w/test/storage/v1/object/${kind}/${path}`;
  const [shared, authenticated] = [own('public'), own('authenticated')];
  // Four candidates shrink to two, because the sent address equals our own public one and their
  // authenticated forms are equal too.
  expect(addresses(shared)).toEqual([[authenticated, true], [shared, false]]); // prettier-ignore
  const foreign = 'https://cdn.example/object/public/x.md';
  // The foreign address also has an authenticated form, but it lies outside our storage and is
  // dropped, leaving three.
  expect(addresses(foreign)).toEqual([[authenticated, true], [foreign, false], [shared, false]]); // prettier-ignore
});
