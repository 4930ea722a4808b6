import { expect, test } from 'vitest';
import { askAs } from '../ask';
import { createService } from '../core/service';

const ask = askAs(createService(), 'complete');
const read = async (path: string) => (await (await ask('GET', path)).json()).data;

interface Figure {
  key: string;
  value?: number;
  count?: number;
  delta_kind?: string;
  subtitle?: string;
  drill: Record<string, string>;
}

test('every number that can be pressed is the length of the list that it opens', async () => {
  for (const period of ['all', 'last_7_days', 'yesterday']) {
    const { kpis, actions, sequence, period: named } = await read(`/outreach/dashboard?period=${period}`);
    const total = async (drill: object) => {
      const { tab, ...query } = { tab: 'email_records', ...drill } as Record<string, string>;
      const path = tab === 'email_records' ? '/outreach/email-records' : '/outreach/workbench';
      return (await read(`${path}?${new URLSearchParams(query)}`)).total;
    };
    for (const { key, count, value, delta_kind, subtitle, drill } of [...kpis, ...actions] as Figure[]) {
      const shown = count ?? (delta_kind === 'rate' ? Number.parseInt(subtitle ?? '', 10) : value);
      expect(await total(drill), `${period} ${key}`).toBe(shown);
    }
    const days = named.start ? { period: 'custom', start: named.start, end: named.end } : { period: 'all' };
    for (const { sequence_no, sent } of sequence.rows)
      expect(await total({ ...days, sequence_no }), `${period} ${sequence_no}`).toBe(sent);
  }
});

test('tabs, badges and the sections of the day count what they show', async () => {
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
