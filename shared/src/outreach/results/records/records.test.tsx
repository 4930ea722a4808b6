import { act, render, screen, waitFor, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, test, vi } from 'vitest';
import { Toast } from '@/platform/toast';
import { ClientStores } from '@/testing/client-stores';
import { mails } from '../../../../../service/outreach/mails/mails';
import { MAIL_FILTERS } from '../../../../../service/outreach/mails/status';
import { testService } from '../../../../../service/testing';
import type { RecordsEntry } from '../../workbench-url';
import { ReplySummary } from './detail/ReplySummary';
import { toFilter, NO_FILTER } from './filter';
import { formatSummary } from './labels';
import { OutreachEmailRecordsPanel } from './OutreachEmailRecordsPanel';

const service = testService({ as: 'complete' });
const NO_ENTRY: RecordsEntry = {
  companyId: null,
  recordId: null,
  status: '',
  period: '',
  start: '',
  end: '',
  q: '',
  sequenceNo: null,
};

async function open(entry: Partial<RecordsEntry> = {}, initialAgentIds: number[] = []) {
  const onUnread = vi.fn<(count: number) => void>();
  const panel = (requested: RecordsEntry, agentIds: number[]) => (
    <OutreachEmailRecordsPanel
      entry={requested}
      agentIds={agentIds}
      onAgentIdsChange={(ids) => rerender(panel(requested, ids))}
      onOpenProspectDetail={() => {}}
      onBackToWorkbench={() => {}}
      onUnreadReplyCountChange={onUnread}
    />
  );
  const { rerender } = render(panel({ ...NO_ENTRY, ...entry }, initialAgentIds), { wrapper: ClientStores });
  await screen.findByText(/共 \d+ 封开发信/);
  return {
    user: userEvent.setup(),
    onUnread,
    show: (next: RecordsEntry, agentIds: number[]) => rerender(panel(next, agentIds)),
    close: () => rerender(null),
  };
}
const rows = () => document.querySelectorAll<HTMLElement>('[data-record]');
const replyBlocks = () => [...document.querySelectorAll<HTMLElement>('li[data-kind=reply]')];
function returnToWindow(): void {
  const later = vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 60_000);
  window.dispatchEvent(new Event('focus'));
  later.mockRestore();
}
const selectedRow = () => [...rows()].findIndex((row) => row.getAttribute('aria-current'));
const tabText = (name: string) => screen.getByRole('tab', { name: new RegExp(`^${name}`) }).textContent;
const selectedTab = () => screen.getByRole('tab', { selected: true }).textContent;

test.each<[string, Partial<RecordsEntry>, object]>([
  [
    'with conditions keeps them',
    { status: 'OPENED', period: 'custom', start: '2025-03-01', end: '2025-03-02', sequenceNo: 2 },
    {
      status: 'opened',
      period: 'custom',
      start: '2025-03-01',
      end: '2025-03-02',
      sequenceNo: 2,
    },
  ],
  ['with unknown values ignores them', { status: 'lost', period: 'ever' }, {}],
  [
    'for one mail shows all mails to its company',
    { recordId: 7, companyId: 3, status: 'opened', q: 'a' },
    { companyBasicId: 3 },
  ],
])('an entry %s', (_, entry, filter) =>
  expect(toFilter({ ...NO_ENTRY, ...entry })).toEqual({ ...NO_FILTER, ...filter }),
);

test('the summary names each rate', () => {
  const summary = { sent: 1234, delivery_rate: 0.9, open_rate: 0.5, reply_rate: 0.125, bounce_rate: 0.1 };
  const lineOf = (sent: number) =>
    formatSummary(
      { items: [], total: 0, agents: [], companies: [], summary: { ...summary, sent } },
      NO_ENTRY,
    );
  expect(lineOf(1234)).toBe('共 1,234 封开发信 · 送达率 90% · 打开率 50% · 回复率 12.5% · 退信率 10%');
  expect(lineOf(0)).toMatch(/暂无发信记录/);
});

it('links to unread replies; opening one marks it as read everywhere', async () => {
  const { user, onUnread } = await open();
  await waitFor(() => expect(onUnread).toHaveBeenLastCalledWith(3));
  await user.click(screen.getByRole('button', { name: '查看3 条未读回复' }));
  await waitFor(() => expect(rows()).toHaveLength(3));
  await user.click(rows()[0]!);
  expect(tabText('未读')).toBe('未读2');
  const [sent] = service.sent('POST /outreach/email-records/mark-read') as { record_ids: number[] }[];
  // The id of the step that sent the mail, not of the mail.
  expect(sent?.record_ids).toEqual([Number(rows()[0]?.dataset['record']) - 500_000]);
  await waitFor(() => expect(onUnread).toHaveBeenLastCalledWith(2));
  expect(await screen.findByText('客户回复总结与后续建议')).toBeTruthy();
});

it('marks the tab of unread replies while another status is selected', async () => {
  await open({ status: 'bounced' });
  const { textContent, ariaLabel, dataset } = screen.getByRole('tab', { name: /^未读/ });
  expect([textContent, ariaLabel, dataset['dot']]).toEqual(['未读3', '未读', 'true']);
});

it("links from one assistant's mails to the unread replies of all", async () => {
  const { user } = await open({}, [23]);
  await user.click(await screen.findByRole('button', { name: /^当前筛选外还有 ?3 条未读回复/ }));
  await waitFor(() => expect(rows()).toHaveLength(3));
});

it('a reply stays read when the list reloads before the request has finished', async () => {
  const { user } = await open({ status: 'replied' });
  await waitFor(() => expect(tabText('未读')).toBe('未读3'));
  const finishMarking = service.hold('POST /outreach/email-records/mark-read');
  await user.click(document.querySelector('[data-record][data-unread]')!);
  returnToWindow();
  await waitFor(() => expect(tabText('未读')).toBe('未读3'));
  finishMarking();
  await waitFor(() => expect(tabText('未读')).toBe('未读2'));
  expect(document.querySelectorAll('[data-record][data-unread]')).toHaveLength(2);
});

it('replies read here or elsewhere leave the other unread mails complete and in order', async () => {
  const sent = service.world.get(mails);
  const reply = sent.find((mail) => MAIL_FILTERS.unread(mail))!;
  for (let n = 0; n < 42; n += 1) {
    const replies = reply.replies.map((one) => ({ ...one, event_id: 700_000 + n }));
    sent.push({ ...reply, id: 900_000 + n, step_id: 800_000 + n, replies });
  }
  const { user } = await open();
  await user.click(await screen.findByRole('button', { name: '查看45 条未读回复' }));
  const seen = new Set<string | undefined>();
  const pages = [
    { length: 20, readCount: 20 },
    { length: 20, readCount: 1 },
    { length: 5, readCount: 0 },
  ];
  for (const { length, readCount } of pages) {
    await waitFor(() => expect(rows()).toHaveLength(length));
    for (const row of rows()) seen.add(row.dataset['record']);
    for (const row of [...rows()].slice(0, readCount)) await user.click(row);
    if (length === 20) await user.click(screen.getByRole('button', { name: '下一页' }));
  }
  expect(seen.size).toBe(45);

  // All but four are read elsewhere.
  sent.splice(0, sent.length - 4);
  returnToWindow();
  const inOrder = sent.map(({ id }) => String(id));
  await waitFor(() => expect([...rows()].map((row) => row.dataset['record'])).toEqual(inOrder));
});

const noticeAction = () => Toast.getState().message?.props?.action;
it('does not mark replies as read that arrived after the last count', async () => {
  const response = { data: { unread_count: 2 } };
  service.faults.add({ path: '/outreach/email-records/unread-count', status: 200, times: 1, body: response });
  const { user, onUnread } = await open();
  const confirm = async (count: number) => {
    await user.click(await screen.findByRole('button', { name: new RegExp(`^全部标为已读.*${count}`) }));
    await user.click(within(screen.getByRole('dialog')).getByRole('button', { name: '全部已读' }));
  };
  await confirm(2);
  await waitFor(() => expect(onUnread).toHaveBeenLastCalledWith(3));
  const mend = service.faults.add({ path: '/outreach/email-records/unread-count', status: 400 });
  await confirm(3);
  await waitFor(() => expect(noticeAction()?.label).toBe('重试'));
  expect(service.sent('POST /outreach/email-records/mark-read')).toEqual([]);
  mend();
  act(() => noticeAction()?.onPress());
  await waitFor(() => expect(onUnread).toHaveBeenLastCalledWith(0));
});

it('does not mark replies as read that the filter hides, also before their number is known', async () => {
  const sendCounts = service.hold('GET /outreach/email-records/unread-count');
  const { company_basic_id: companyId } = service.world.get(mails).find(MAIL_FILTERS.unread)!;
  const { user } = await open({ companyId });
  await user.click(await screen.findByRole('button', { name: '全部标为已读，1 条未读回复' }));
  await user.click(within(screen.getByRole('dialog')).getByRole('button', { name: '全部已读' }));
  sendCounts();
  await screen.findByRole('button', { name: '全部标为已读，3 条未读回复' });
  await act(() => new Promise((done) => setTimeout(done, 20)));
  expect(service.sent('POST /outreach/email-records/mark-read')).toEqual([]);
});

it('restores the unread replies when marking all as read fails', async () => {
  service.faults.add({ path: '/outreach/email-records/mark-read', status: 500 });
  const { user, onUnread } = await open();
  await user.click(await screen.findByRole('button', { name: /^全部标为已读/ }));
  await user.click(within(screen.getByRole('dialog')).getByRole('button', { name: '全部已读' }));
  await waitFor(() => expect(onUnread.mock.calls.map(([count]) => count)).toEqual([3, 0, 3]));
  expect(tabText('未读')).toBe('未读3');
});

it('keeps all replies read when only the response to marking them is lost', async () => {
  service.faults.add({ path: '/outreach/email-records/mark-read', cutAfter: 0, times: 1 });
  const { user, onUnread } = await open();
  await user.click(await screen.findByRole('button', { name: /^全部标为已读/ }));
  await user.click(within(screen.getByRole('dialog')).getByRole('button', { name: '全部已读' }));
  await waitFor(() => expect(tabText('未读')).toBe('未读0'));
  expect(onUnread.mock.calls.map(([count]) => count)).toEqual([3, 0]);
});

it('shows each reply in both languages and blocks remote images', async () => {
  const { user } = await open({ status: 'replied' });
  await user.click(rows()[0]!);
  await waitFor(() => expect(replyBlocks()).toHaveLength(3));
  const [last, , first] = replyBlocks();
  expect(first?.textContent).toContain('I am forwarding this to our buyer');
  await user.click(within(last!).getByRole('radio', { name: '译文' }));
  await waitFor(() => expect(first?.textContent).toContain('谢谢，我把这封邮件转给我们的采购。'));
  expect(last?.textContent).toContain('谢谢你的来信');
  await user.click(rows()[1]!);
  expect(await screen.findByText('为保护隐私，没有加载外部图片')).toBeTruthy();
});

it('changing the filter returns to the first page; a shorter list moves to an existing page; a failed load shows no old mails', async () => {
  const { user } = await open();
  const first = rows()[0]?.dataset['record'];
  await user.click(screen.getByRole('button', { name: '下一页' }));
  await waitFor(() => expect(rows()[0]?.dataset['record']).not.toBe(first));
  await user.click(screen.getByRole('tab', { name: /^送达/ }));
  await waitFor(() => expect(rows()[0]?.dataset['record']).toBe(first));

  await user.click(screen.getByRole('button', { name: '下一页' }));
  await waitFor(() => expect(rows()[0]?.dataset['record']).not.toBe(first));
  service.world.get(mails).splice(10);
  returnToWindow();
  await waitFor(() => expect(rows().length).toBeGreaterThan(0));
  expect(rows().length).toBeLessThan(11);

  vi.spyOn(console, 'error').mockReturnValue();
  service.faults.add({ path: '/outreach/email-records', status: 500 });
  await user.click(screen.getByRole('tab', { name: /^全部/ }));
  expect(await screen.findByRole('button', { name: '重试' })).toBeTruthy();
  expect(rows()).toHaveLength(0);
});

it('selects mails with the arrow keys unless another control uses them', async () => {
  const { user } = await open();
  await user.keyboard('{ArrowDown}{ArrowDown}');
  expect(selectedRow()).toBe(1);
  screen.getByRole('textbox', { name: '搜索发信记录' }).focus();
  await user.keyboard('{ArrowDown}');
  screen.getByRole('tab', { name: '全部' }).focus();
  await user.keyboard('{ArrowDown}');
  expect(selectedRow()).toBe(1);
  expect(service.sent('POST /outreach/email-records/mark-read')).toEqual([]);
});

it("keeps the timeline's order for the next mail", async () => {
  const { user } = await open();
  await user.click(rows()[0]!);
  await user.click(await screen.findByRole('radio', { name: /^最早在前/ }));
  await user.click(rows()[1]!);
  expect(await screen.findByRole('radio', { name: /^最早在前/, checked: true })).toBeTruthy();
});

const summaryOf = (record_id: number, requirements: string[]) => (
  <ReplySummary
    record={{ record_id, agent_id: 1, company_basic_id: 1, reply_insight: { requirements } }}
    onOpenCompany={() => {}}
  />
);
it('shows no requirement of the previous reply, even if that named one twice', () => {
  const { rerender } = render(summaryOf(1, ['样品', '样品', '报价']));
  rerender(summaryOf(2, ['报价', '交期']));
  expect(screen.getAllByRole('listitem').map((item) => item.textContent)).toEqual(['报价', '交期']);
});

it("keeps the filter when the assistant changes, and applies a dashboard link's filter", async () => {
  const { show } = await open({ status: 'bounced' });
  const countOfAllAgents = tabText('全部');
  show({ ...NO_ENTRY }, [22]);
  // "—" is displayed while the counts load.
  await waitFor(() => expect(['全部—', countOfAllAgents]).not.toContain(tabText('全部')));
  expect(selectedTab()).toMatch(/^退信/);
  show({ ...NO_ENTRY, status: 'replied' }, [22]);
  await waitFor(() => expect(selectedTab()).toMatch(/^回复\d/));
});

it('reports no failure while the filter still has the mailboxes of an earlier visit', async () => {
  const { show, close } = await open();
  close();
  service.faults.add({ path: '/email-imap/accounts', status: 500 });
  show(NO_ENTRY, []);
  await waitFor(() => expect(service.sent('GET /email-imap/accounts')).toHaveLength(2));
  await act(() => new Promise((done) => setTimeout(done, 20)));
  expect(screen.queryByText(/发信邮箱加载失败/)).toBeNull();
});
