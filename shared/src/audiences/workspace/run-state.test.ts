/*
 * Checks the run reducer and the values derived from its state by replaying events, without a
 * service or a rendered component. `after` folds events into a state, and `summarize` condenses
 * that state into the short text which the table compares. The later tests look at bucket counts,
 * side tabs, a deleted chat and the points left. The fixtures share chat 9 and a target of 10
 * companies.
 */
import { expect, test } from 'vitest';
import type { AgentWorkspaceSummary } from '@/agents/calls/runs';
import { computeAudienceBucketCounts } from './results';
import {
  INITIAL_STATE,
  awaitingNewRun,
  hasRunOutOfPoints,
  isRunning,
  reduceRunState,
  runChatOf,
  type RunEvent,
  type RunState,
} from './run-state';

/**
 * Finished by default. For an active run, pass null here and also set `is_running` in `summary`,
 * since the two are independent.
 */
const run = (id: number, finished_at: string | null = '2026-03-01T09:00:00Z') => ({
  id,
  chat_id: 9,
  found_count: 30,
  finished_at,
});
/**
 * Without a latest run, `schedule_chat_id` is null too, so an audience before its first run has no
 * chat.
 */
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
const after = (...events: RunEvent[]): RunState => events.reduce(reduceRunState, INITIAL_STATE);
/**
 * False and null parts are dropped: a plain "all" means not running, not pending and no active
 * tab.
 */
const summarize = (state: RunState) =>
  [isRunning(state) && 'running', awaitingNewRun(state) && 'pending', state.bucket, state.side.activeKey]
    .filter(Boolean)
    .join(' ');

// Run 41 is known before the start and 42 is the new one. A summary with 42 ends the pending state
// whether that run is active or already finished; `startExpired` ends it without any summary.
test.each<[name: string, events: RunEvent[], expected: string]>([
  ['no run is active', [summary(run(41))], 'all'],
  ['an already active run opens', [summary(run(41, null), true)], 'running current chat-9'],
  [
    'a run that starts later does not change the view',
    [summary(run(41)), summary(run(42, null), true)],
    'running all',
  ],
  ['a start is visible immediately', [summary(run(41)), start], 'running pending current'],
  ['the first start', [summary(null), start, started, summary(null)], 'running pending current chat-9'],
  [
    'the service reports the run',
    [summary(run(41)), start, started, summary(run(42, null), true)],
    'running current chat-9',
  ],
  [
    'the run ends before it was reported as active',
    [summary(run(41)), start, started, summary(run(42))],
    'current chat-9',
  ],
  [
    'the service never reports the run',
    [summary(run(41)), start, started, { type: 'startExpired' }],
    'current chat-9',
  ],
  ['a failed start restores the previous bucket', [summary(run(41)), start, { type: 'startFailed' }], 'all'],
  [
    'a failed start keeps the bucket that the user has selected since',
    [summary(run(41)), start, { type: 'bucket', bucket: 'past' }, { type: 'startFailed' }],
    'past',
  ],
  [
    'a new audience opens with its first run',
    [{ type: 'firstRun', chatId: 9 }, summary(null)],
    'running current chat-9',
  ],
  ['the first run ends', [{ type: 'firstRun', chatId: 9 }, summary(run(42))], 'current chat-9'],
])('%s', (_, events, expected) => {
  expect(summarize(after(...events))).toBe(expected);
});

test('the previous run counts as past as soon as a new one starts', () => {
  const totals = { current: 30, past: 100, all: 130 };
  const before = after(summary(run(41)));
  expect(computeAudienceBucketCounts(before, totals)).toEqual({ current: 30, past: 100, all: 130 });
  // The 30 companies of the previous run move over: current becomes 0 and past 100 + 30 = 130,
  // while the total stays 130.
  expect(computeAudienceBucketCounts(reduceRunState(before, start), totals)).toEqual({
    current: 0,
    past: 130,
    all: 130,
  });
  // Without totals, current comes from the summary's `found_count` of 30, past is 0, and all is
  // their sum.
  expect(computeAudienceBucketCounts(before, {})).toEqual({ current: 30, past: 0, all: 30 });
});

test('opens each company once, together with the chat of the runs', () => {
  const open: RunEvent = { type: 'openCompany', company: { id: 5 } };
  // The last event repeats company 5, which activates its existing tab instead of adding another.
  const { side } = after(summary(run(41)), open, { type: 'openCompany', company: { id: 6 } }, open);
  expect(side.tabs.map(({ key }) => key)).toEqual(['chat-9', 'company-5', 'company-6']);
  expect(side.activeKey).toBe('company-5');
  // Closing the active tab activates the chat before it, not company 6 after it.
  const closed = reduceRunState({ ...INITIAL_STATE, side }, { type: 'close', key: 'company-5' });
  expect(closed.side.activeKey).toBe('chat-9');
});

test('after its chat was deleted, an audience has the chat of its next run', () => {
  // The summary still names chat 9 for run 41, yet the deletion has to win over it.
  const deleted = after(summary(run(41)), { type: 'chatDeleted', chatId: 9 });
  expect(runChatOf(deleted)).toBeNull();
  const restarted = [start, { type: 'started', chatId: 12 } as const].reduce(reduceRunState, deleted);
  expect(runChatOf(restarted)).toBe(12);
});

const POINTS_PER_COMPANY = 50;
test.each([
  [3, 10, true],
  [3, 80, false],
  [10, 10, false],
])(
  'a run that found %i of 10 with %i points left has run out of points: %s',
  (found_count, points, hasRunOut) => {
    // Replaces the fixture's 30 found companies, which would exceed the target of 10. With 3
    // found, 10 points do not pay for one more company at 50, but 80 do.
    const state = after(summary({ ...run(41), found_count }));
    expect(hasRunOutOfPoints(state, points, POINTS_PER_COMPANY)).toBe(hasRunOut);
  },
);
