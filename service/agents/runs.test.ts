import { expect, test } from 'vitest';
import { frozenClock, MINUTE, SECOND } from '../core/clock';
import { createService, type Service } from '../core/service';
import { spendablePoints } from '../credit/ledger';
import { requestAs } from '../ask';
import { wasDue } from './run-schedule';

/** Parses a time in China. */
const at = (time: string) => Date.parse(`${time}+08:00`);

function watch(service: Service, id: number) {
  const ask = requestAs(service, 'complete');
  const json = async (path: string) => (await (await ask('GET', path)).json()).data;
  return {
    ask,
    async state() {
      const summary = await json(`/agents/${id}/workspace-summary`);
      const { audience_card: card } = await json(`/agents/${id}`);
      const { total } = await json(`/agents/${id}/results?bucket=current`);
      expect([card.is_running, card.customer_count]).toEqual([summary.is_running, summary.total_companies]);
      return { isRunning: summary.is_running, found: total };
    },
  };
}

test('companies of a run arrive one by one; a stopped run charges only for those found', async () => {
  const service = createService({ clock: frozenClock({ hold: true }) });
  const { ask, state } = watch(service, 7);
  const before = spendablePoints(service.world, 'u-complete');
  const body = { message: '找 10 家', execution_source: 'agent_manual', contacts_choice: 'self' };
  await ask('POST', '/chats/103/messages?check=false', body);
  expect(await state()).toEqual({ isRunning: true, found: 0 });
  service.clock.advance(10 * SECOND);
  expect(await state()).toEqual({ isRunning: true, found: 3 });
  await ask('POST', '/chats/103/stop');
  service.clock.advance(MINUTE);
  expect(await state()).toEqual({ isRunning: false, found: 3 });
  expect(spendablePoints(service.world, 'u-complete')).toBe(before - 60);
});

test('a run finds only what the audience wants; contacts for LinkedIn alone cost nothing', async () => {
  const service = createService({ clock: frozenClock({ hold: true }) });
  const { ask } = watch(service, 7);
  const contact_policy = { accepted_channels: ['linkedin'] };
  await ask('PUT', '/agents/7', {
    prompt_slots: { icp: { headcount_ranges: ['501-1000'] }, contact_policy },
  });
  const before = spendablePoints(service.world, 'u-complete');
  const body = { message: '找 4 家', execution_source: 'agent_manual' };
  await ask('POST', '/chats/103/messages?check=false', body);
  service.clock.advance(MINUTE);
  const { data } = await (await ask('GET', '/agents/7/results?bucket=current')).json();
  const sizes = data.items.map((company: { employees: string }) => company.employees);
  expect(sizes).toEqual(Array(4).fill('501-1000'));
  expect(JSON.stringify(data.items)).toMatch(/"email":"".*"linkedin":"http/);
  expect(spendablePoints(service.world, 'u-complete')).toBe(before - 80);
});

test("other questions in the agent's chat start no run", async () => {
  const service = createService();
  const { ask, state } = watch(service, 7);
  await ask('POST', '/chats/103/messages?check=false', { message: '谢谢' });
  expect(await state()).toMatchObject({ isRunning: false });
});

test('an audience starts its search at the scheduled time, for as many companies as the membership allows', async () => {
  const service = createService({ clock: frozenClock({ at: at('2026-03-02T08:59') }) });
  const { state } = watch(service, 7);
  expect(await state()).toMatchObject({ isRunning: false });
  service.clock.advance(MINUTE);
  expect(await state()).toEqual({ isRunning: true, found: 0 });
  service.clock.advance(10 * MINUTE);
  expect(await state()).toEqual({ isRunning: false, found: 10 });
});

test.each([
  ['0 9 * * *', '2026-03-02T08:59', '2026-03-02T09:00', true],
  ['0 9 * * *', '2026-03-02T09:00', '2026-03-02T23:00', false],
  ['0 9 * * *', '2026-03-02T23:30', '2026-03-03T10:00', true],
  ['0 9 * * 1-5', '2026-03-07T00:00', '2026-03-08T23:00', false],
  ['0 9 15 * *', '2026-03-01T00:00', '2026-03-20T00:00', true],
  ['*/10 * * * *', '2026-03-01T00:00', '2026-03-20T00:00', false],
])('the schedule "%s" from %s to %s: %s', (cron, from, to, isDue) => {
  expect(wasDue(cron, at(from), at(to))).toBe(isDue);
});
