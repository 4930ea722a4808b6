import { expect, test } from 'vitest';
import type { ChatInterrupt, ChatMessage } from '@/conversation/types';
import { correctClock, readThinkingClock, secondsAt } from './thinking-clock';

const at = (seconds: number): string =>
  Number.isNaN(seconds) ? 'soon' : new Date(Date.UTC(2025, 2, 1, 8, 0, seconds)).toISOString();
const open = (more: ChatInterrupt): ChatInterrupt => more;
const answered = (resumed: number, more: ChatInterrupt): ChatInterrupt =>
  ({ ...more, resume_value: { type: 'selection', resume_at: at(resumed) } }) as ChatInterrupt;

test.each<[string, Partial<ChatMessage>, number]>([
  ['running', {}, 60],
  ['running, with times without a zone', { created_at: '2025-03-01T08:00:10.123456' }, 49],
  ['running without a start time', { created_at: '' }, 0],
  ['finished', { thinking: false, thinking_seconds: 12 }, 12],
  ['waiting for the user', { interrupts: [open({ interrupted_at: at(20) })] }, 20],
  ['running again after the answer', { interrupts: [answered(50, { thinking_seconds: 7.9 })] }, 17],
  [
    'waiting a second time',
    { interrupts: [answered(30, { thinking_seconds: 7 }), null, open({ thinking_seconds: 15 })] },
    15,
  ],
  ['an unreadable answer time', { interrupts: [answered(Number.NaN, { thinking_seconds: 7 })] }, 60],
])('%s', (_, more, seconds) => {
  const interrupts = more.interrupts ?? [];
  const clock = readThinkingClock({ thinking: true, created_at: at(0), ...more, interrupts });
  expect(secondsAt(clock, Date.parse(at(60)))).toBe(seconds);
});

test.each([
  ['right', 0, 5],
  ['five hours ahead', 5 * 3600, 2],
  ['five hours behind', -5 * 3600, 2],
])('corrects a clock that is %s', (_, wrongBy, seconds) => {
  const now = (after: number) => Date.parse(at(after + wrongBy));
  const clock = correctClock(
    readThinkingClock({ thinking: true, created_at: at(0), interrupts: [] }),
    now(3),
  );
  expect(secondsAt(clock, now(5))).toBe(seconds);
});
