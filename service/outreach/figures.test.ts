import { expect, test } from 'vitest';
import { accounts, ACCOUNTS } from '../account/seed';
import { requestAs } from '../ask';
import { frozenClock } from '../core/clock';
import { createService } from '../core/service';
import { mails } from './mails/mails';

const service = createService();
const ask = requestAs(service, 'complete');
const read = async (path: string) => (await (await ask('GET', path)).json()).data;

interface Figure {
  key: string;
  value?: number;
  count?: number;
  delta_kind?: string;
  subtitle?: string;
  drill: Record<string, string>;
}

interface CountedRow {
  sequence_no?: number;
  company_basic_id?: number;
  sent: number;
  opened: number;
  replied: number;
  bounced: number;
}

test.each(['', '&agent_ids=21', '&agent_ids=22,23'])(
  'every linked figure equals the length of the list that it opens%s',
  async (scope) => {
    for (const period of ['all', 'last_7_days', 'yesterday']) {
      const asked = `/outreach/dashboard?period=${period}${scope}`;
      const { kpis, actions, sequence, companies, export: file, period: named } = await read(asked);
      const total = async ({ tab = 'email_records', ...query }: Record<string, string | number>) => {
        const search = new URLSearchParams(Object.entries(query).map(([name, value]) => [name, `${value}`]));
        if (tab === 'dashboard') return (await read(`${asked}&${search}`)).companies.total;
        const path = tab === 'email_records' ? '/outreach/email-records' : '/outreach/workbench';
        return (await read(`${path}?${search}${scope}`)).total;
      };
      for (const { key, count, value, delta_kind, subtitle, drill } of [...kpis, ...actions] as Figure[]) {
        const shown = count ?? (delta_kind === 'rate' ? Number.parseInt(subtitle ?? '', 10) : value);
        expect(await total(drill), `${period} ${key}`).toBe(shown);
      }
      const days: Record<string, string> = named.start
        ? { period: 'custom', start: named.start, end: named.end }
        : { period: 'all' };
      for (const row of [...sequence.rows, ...companies.items] as CountedRow[]) {
        const { sequence_no, company_basic_id } = row;
        const what: Record<string, number> = sequence_no
          ? { sequence_no }
          : { company_basic_id: company_basic_id ?? 0 };
        expect(await total({ ...days, ...what }), `${period} ${Object.values(what)[0]}`).toBe(row.sent);
        for (const status of ['opened', 'replied', 'bounced'] as const)
          expect(await total({ ...days, ...what, status }), `${period} ${status}`).toBe(row[status]);
      }
      expect(await total(days)).toBe(file.email_count);
    }
  },
);

test('tabs, badges and sections of the daily plan show the right counts', async () => {
  const { agents, status_counts, unread_reply_count } = await read('/outreach/workbench');
  for (const [status, count] of Object.entries(status_counts))
    expect((await read(`/outreach/workbench?pool_status=${status}`)).total, status).toBe(count);
  expect(
    agents.reduce((sum: number, agent: { pending_approval: number }) => sum + agent.pending_approval, 0),
  ).toBe(status_counts.pending_approval);
  expect((await read('/outreach/email-records/unread-count')).unread_count).toBe(unread_reply_count);
  const records = await read('/outreach/email-records');
  for (const [status, count] of Object.entries(records.status_counts))
    expect((await read(`/outreach/email-records?status=${status}`)).total, status).toBe(count);
  const { sections } = await read('/outreach/workbench/today-plan');
  expect(sections.length).toBeGreaterThan(2);
  for (const { key, count } of sections)
    expect((await read(`/outreach/workbench?advice_states=${key}`)).total, key).toBe(count);
});

test('a reply read by an administrator stays unread for the owner of the assistant', async () => {
  const team = createService();
  const member = team.world.get(accounts).find(({ user_id }) => user_id === ACCOUNTS.complete.user_id)!;
  Object.assign(member, { org_id: 501, org_status: 'active', org_role: 'member' });
  const [lead, owner] = [requestAs(team, 'admin'), requestAs(team, 'complete')];
  const unread = async (by: typeof lead) =>
    (await (await by('GET', '/outreach/email-records/unread-count')).json()).data.unread_count;
  const all = await unread(owner);
  expect([await unread(lead), all > 0]).toEqual([all, true]);
  await lead('POST', '/outreach/email-records/mark-read', { mark_all: true });
  expect([await unread(lead), await unread(owner)]).toEqual([0, all]);
  await owner('POST', '/outreach/email-records/mark-read', { mark_all: true });
  expect(await unread(owner)).toBe(0);
});

test('the export contains all counted mails with whole replies, and escapes formulas in customer texts', async () => {
  const answered = service.world.get(mails).find(({ replies }) => replies.length);
  if (answered?.replies[0])
    answered.replies.at(-1)!.text = `=HYPERLINK("https://a.example")${' more'.repeat(20)}`;
  const { export: file } = await read('/outreach/dashboard');
  const { content, filename } = await read('/outreach/dashboard/export?kind=emails');
  const text = Buffer.from(content, 'base64').toString();
  expect(filename).toMatch(/\.csv$/);
  expect(text.startsWith('\uFEFF"公司"')).toBe(true);
  expect(text.split('\r\n')).toHaveLength(file.email_count + 1);
  expect(text).toContain(`"'=HYPERLINK(""https://a.example"")${' more'.repeat(20)}"`);
});

test('the summary on a Monday covers all days since Friday', async () => {
  const monday = Date.parse('2026-03-09T10:00:00+08:00');
  const askOn = requestAs(createService({ clock: frozenClock({ at: monday }) }), 'complete');
  const readOn = async (path: string) => (await (await askOn('GET', path)).json()).data;
  const { yesterday_metrics } = await readOn('/agents/21/outreach-digest');
  const days = 'period=custom&start=2026-03-06&end=2026-03-08';
  const { total } = await readOn(`/outreach/email-records?agent_ids=21&${days}`);
  expect(yesterday_metrics.email.sent).toBe(total);
  expect(total).toBeGreaterThan(0);
});
