import { expect, test } from 'vitest';
import type { AgentWorkspaceSummary } from '@/agents/calls/runs';
import { computeAudienceBucketCounts } from './results';
import { FIRST_STATE, awaitingNewRun, isRunning, step, type RunEvent, type RunState } from './run-state';

const run = (id: number, finished_at: string | null = '2026-03-01T09:00:00Z') => ({
  id,
  chat_id: 9,
  found_count: 30,
  finished_at,
});
const summary = (latest_run: AgentWorkspaceSummary['latest_run'], is_running = false): RunEvent => ({
  type: 'summary',
  summary: {
    agent_id: 7,
    is_running,
    latest_run,
    target_lead_count: 10,
    schedule_chat_id: latest_run && 9,
    schedule_enabled: false,
    total_companies: 130,
  },
});
const start: RunEvent = { type: 'start', baselineFoundCount: 30 };
const started: RunEvent = { type: 'started', chatId: 9 };
const after = (...events: RunEvent[]): RunState => events.reduce(step, FIRST_STATE);
const told = (state: RunState) =>
  [isRunning(state) && 'runs', awaitingNewRun(state) && 'awaited', state.bucket, state.side.activeKey]
    .filter(Boolean)
    .join(' ');

test.each<[name: string, events: RunEvent[], expected: string]>([
  ['one that rests', [summary(run(41))], 'all'],
  ['a run that is found under way is shown', [summary(run(41, null), true)], 'runs current chat-9'],
  ['a later one leaves alone what is read', [summary(run(41)), summary(run(42, null), true)], 'runs all'],
  ['a start shows at once', [summary(run(41)), start], 'runs awaited current'],
  ['the first start', [summary(null), start, started, summary(null)], 'runs awaited current chat-9'],
  [
    'the service tells of it',
    [summary(run(41)), start, started, summary(run(42, null), true)],
    'runs current chat-9',
  ],
  ['it is over before anybody told', [summary(run(41)), start, started, summary(run(42))], 'current chat-9'],
  ['nobody ever tells', [summary(run(41)), start, started, { type: 'timeUp' }], 'current chat-9'],
  ['a refusal leads back', [summary(run(41)), start, { type: 'refused' }], 'all'],
  [
    'unless somebody has gone on',
    [summary(run(41)), start, { type: 'bucket', bucket: 'past' }, { type: 'refused' }],
    'past',
  ],
  ['a new audience is handed over', [{ type: 'handOver', chatId: 9 }, summary(null)], 'runs current chat-9'],
  ['its run is over', [{ type: 'handOver', chatId: 9 }, summary(run(42))], 'current chat-9'],
])('%s', (_, events, expected) => {
  expect(told(after(...events))).toBe(expected);
});

test('the run that gives way to a new one counts as past at once', () => {
  const totals = { current: 30, past: 100, all: 130 };
  const before = after(summary(run(41)));
  expect(computeAudienceBucketCounts(before, totals)).toEqual({ current: 30, past: 100, all: 130 });
  expect(computeAudienceBucketCounts(step(before, start), totals)).toEqual({
    current: 0,
    past: 130,
    all: 130,
  });
  expect(computeAudienceBucketCounts(before, {})).toEqual({ current: 30, past: 0, all: 30 });
});

test('a company stands beside the chat that is asked about it, once', () => {
  const open: RunEvent = { type: 'openCompany', company: { id: 5 } };
  const { side } = after(summary(run(41)), open, { type: 'openCompany', company: { id: 6 } }, open);
  expect(side.tabs.map(({ key }) => key)).toEqual(['chat-9', 'company-5', 'company-6']);
  expect(side.activeKey).toBe('company-5');
  const closed = step({ ...FIRST_STATE, side }, { type: 'close', key: 'company-5' });
  expect(closed.side.activeKey).toBe('chat-9');
});
